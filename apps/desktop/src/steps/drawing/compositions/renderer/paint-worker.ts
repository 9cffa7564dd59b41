import { parentPort, workerData } from 'node:worker_threads'
import { type Canvas, createCanvas, ImageData } from '@napi-rs/canvas'
import { openFilm } from '../composition.ts'
import { canvasStage, contextOf } from './canvas-stage.ts'
import type { PaintAsk, PaintThreadData } from './paint-thread.ts'

const order: PaintThreadData = workerData
const film = openFilm((await import(order.compositionsModule)).COMPOSITIONS, order.composition, order.props)
const painter = film.prepare(await canvasStage(film, order))

const { width, height } = film.size
const canvas = createCanvas(width, height)
const context = contextOf(canvas)
const pixels = new Uint8Array(order.pixels)
let footage: { readonly canvas: Canvas; readonly image: ImageData } | undefined

// A message for each frame also turns the event loop, without which the canvas frees no copy of its pixels.
parentPort?.on('message', ({ frame, hasFootage }: PaintAsk) => {
  context.clearRect(0, 0, width, height)
  context.save()
  painter.paint(context, frame, hasFootage ? decodedFootage() : undefined)
  context.restore()
  pixels.set(canvas.data())
  parentPort?.postMessage(frame)
})

function decodedFootage() {
  // An ImageData cannot lie on shared memory, so the frame is copied into one.
  footage ??= { canvas: createCanvas(width, height), image: new ImageData(width, height) }
  footage.image.data.set(new Uint8ClampedArray(order.footage))
  footage.canvas.getContext('2d').putImageData(footage.image, 0, 0)
  return footage.canvas
}
