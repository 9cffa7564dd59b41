/** A drawn baker who really speaks. Only her face has the colour of skin, which is how the stand-in finds it. */
import { execFile } from 'node:child_process'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'
import { inScratchFolder } from '../../src/files/work-folders.ts'
import { argv } from '../../src/runner/programs/argv.ts'
import { spokenSamples } from '../stand-ins/engines/speaking.ts'

const SIZE = { width: 720, height: 1280 }
const HEAD = { x: 360, y: 505 }
const RATE = 16_000
const PAUSE_SECONDS = 0.7
/** The mouth is open for each tenth of a second that is louder than this. */
const MOUTH = { seconds: 0.1, level: 0.05 }
const SWAY = "x='7*sin(t*1.3)':y='4*sin(t*2.1)'"
const DARK = '#2b2433'

/** An upright MP4, as a phone's front camera gives it, with a pause before each take. */
export function presenterClip(takes: readonly string[]): Promise<Uint8Array> {
  return inScratchFolder('vellora-presenter-', async cwd => {
    const pause = new Float32Array(PAUSE_SECONDS * RATE)
    const spoken = await Promise.all(takes.map(take => spokenSamples(take, 1, RATE)))
    const voice = Float32Array.from([...spoken.flatMap(samples => [...pause, ...samples]), ...pause])
    await writeFile(join(cwd, 'voice.f32'), voice)
    const layers = { 'room.png': drawRoom, 'head.png': drawHead, 'mouth.png': drawOpenMouth }
    for (const [name, draw] of Object.entries(layers)) await writeFile(join(cwd, name), painted(draw))

    const graph = `[0]format=yuv420p,loop=-1:1,setpts=N/30/TB,fps=30[room];[room][1]overlay=${SWAY}[head];[head][2]overlay=${SWAY}:enable='${whileLoud(voice)}'[v]`
    const args = argv`-v error -i room.png -i head.png -i mouth.png -f f32le -ar ${RATE} -i voice.f32
      -filter_complex ${graph} -map [v] -map 3 -t ${voice.length / RATE} -preset ultrafast -ar 48000 clip.mp4`
    await promisify(execFile)('ffmpeg', args, { cwd })
    return readFile(join(cwd, 'clip.mp4'))
  })
}

/** An FFmpeg expression of the time. */
function whileLoud(voice: Float32Array): string {
  const size = MOUTH.seconds * RATE
  const isLoud = Array.from({ length: voice.length / size }, (_, at) => {
    const power = voice.subarray(at * size, (at + 1) * size).reduce((sum, sample) => sum + sample ** 2, 0)
    return Math.sqrt(power / size) > MOUTH.level ? 'o' : '-'
  })
  const spans = Array.from(isLoud.join('').matchAll(/o+/g), ({ index, 0: run }) =>
    [index, index + run.length].map(at => (at * MOUTH.seconds).toFixed(1)),
  )
  return spans.map(span => `between(t,${span.join(',')})`).join('+')
}

function painted(draw: (context: SKRSContext2D) => void): Buffer {
  const canvas = createCanvas(SIZE.width, SIZE.height)
  draw(canvas.getContext('2d'))
  return canvas.toBuffer('image/png')
}

function drawRoom(context: SKRSContext2D): void {
  box(context, '#a9c7c9', 0, 0, SIZE.width, SIZE.height)
  for (let row = 0; row < 9; row++) {
    for (let x = -60 * (row % 2); x < SIZE.width; x += 120)
      box(context, '#bcd6d6', x, 700 + row * 66, 114, 60, 6)
  }
  box(context, '#4d5a6b', 0, 676, SIZE.width, 18)
  box(context, '#eef4f6', 28, 566, 76, 110, 14)
  box(context, '#6f8fb3', 24, 552, 84, 22, 8)
  for (const x of [612, 646, 680]) oval(context, '#4f8f6a', x, 576 - 20 * Number(x === 646), 22, 52)
  box(context, '#eef4f6', 608, 606, 76, 70, 10)
  box(context, '#2f4f7a', 96, 720, 528, 700, 170)
  box(context, '#274368', 302, 620, 116, 140, 30)
  for (const x of [226, 468]) box(context, '#3f7d70', x, 724, 26, 180)
  box(context, '#3f7d70', 210, 880, 300, 440, 24)
}

function drawHead(context: SKRSContext2D): void {
  const { x, y } = HEAD
  oval(context, DARK, x, y, 140, 140)
  oval(context, '#e0ac87', x, y + 6, 112, 140)
  oval(context, DARK, x - 30, y - 100, 96, 38)
  oval(context, DARK, x + 62, y - 92, 56, 36)
  for (const side of [-1, 1]) {
    oval(context, '#ffffff', x + side * 44, y - 6, 20, 14)
    oval(context, DARK, x + side * 44, y - 6, 10, 11)
    box(context, DARK, x + side * 44 - 22, y - 40, 44, 7, 4)
  }
  oval(context, '#cf9670', x, y + 34, 13, 10)
  oval(context, '#a8434f', x, y + 80, 34, 11)
  oval(context, '#e0ac87', x, y + 72, 36, 8)
}

function drawOpenMouth(context: SKRSContext2D): void {
  oval(context, '#5a1f2e', HEAD.x, HEAD.y + 84, 30, 19)
  box(context, '#ffffff', HEAD.x - 18, HEAD.y + 68, 36, 9, 4)
}

function box(
  context: SKRSContext2D,
  colour: string,
  ...shape: [number, number, number, number, number?]
): void {
  context.fillStyle = colour
  context.beginPath()
  context.roundRect(shape[0], shape[1], shape[2], shape[3], shape[4] ?? 0)
  context.fill()
}

function oval(context: SKRSContext2D, colour: string, ...shape: [number, number, number, number]): void {
  context.fillStyle = colour
  context.beginPath()
  context.ellipse(...shape, 0, 0, 2 * Math.PI)
  context.fill()
}
