import { parentPort, workerData } from 'node:worker_threads'
import { createCanvas, ImageData } from '@napi-rs/canvas'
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
const footageCanvas = film.footageAt && createCanvas(width, height)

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
  const decoded = new ImageData(new Uint8ClampedArray(order.footage), width, height)
  footageCanvas?.getContext('2d').putImageData(decoded, 0, 0)
  return footageCanvas
}
