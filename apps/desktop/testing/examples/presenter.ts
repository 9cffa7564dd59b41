/** A drawn baker who really speaks. Only her face has the colour of skin, which is how the stand-in finds it. */
import { execFile } from 'node:child_process'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'
import { inScratchFolder } from '../../src/files/work-folders.ts'
import { argv } from '../../src/programs/argv.ts'
import { spokenSamples } from '../stand-ins/engines/speaking.ts'

const SIZE = { width: 720, height: 1280 }
/**
 * The middle of the face. Head, mouth and eyes are all drawn around it, each on a canvas of the
 * full size, so they fit when laid over each other without an offset.
 */
const HEAD = { x: 360, y: 560 }
const RATE = 16_000
const PAUSE_SECONDS = 0.7
/** The mouth is open for each tenth of a second that is louder than this. */
const MOUTH = { seconds: 0.1, level: 0.05 }
/**
 * Up to 7 pixels sideways and 4 up or down. The two speeds differ, so the path doesn't look like a
 * plain swing.
 */
const SWAY = "x='7*sin(t*1.3)':y='4*sin(t*2.1)'"
/**
 * The middle of each loaf. Those near y 445 stand on the shelf at 470, the others on the one at
 * 690.
 */
const LOAVES = [
  [52, 442],
  [168, 448],
  [576, 448],
  [684, 440],
  [46, 664],
  [662, 662],
] as const
/**
 * The eyes close for 0.13 seconds, about four frames, first at 2.4 seconds and then every 3.4
 * seconds.
 */
const BLINKS = 'lt(mod(t+1,3.4),0.13)'
const HAIR = '#3a2430'

/** An upright MP4, as a phone's front camera gives it, with a pause before each take. */
export function presenterClip(takes: readonly string[]): Promise<Uint8Array> {
  return inScratchFolder('vellora-presenter-', async cwd => {
    const pause = new Float32Array(PAUSE_SECONDS * RATE)
    const spoken = await Promise.all(takes.map(take => spokenSamples(take, 1, RATE)))
    // Two takes of 2 seconds give 0.7 + 2 + 0.7 + 2 + 0.7 = 6.1 seconds: there is a pause at the
    // end too.
    const voice = Float32Array.from([...spoken.flatMap(samples => [...pause, ...samples]), ...pause])
    // Raw samples without a header, which is why FFmpeg is told their format and rate below.
    await writeFile(join(cwd, 'voice.f32'), voice)
    const layers = {
      'room.png': drawRoom,
      'head.png': drawHead,
      'mouth.png': drawOpenMouth,
      'eyes.png': drawClosedEyes,
    }
    for (const [name, draw] of Object.entries(layers)) await writeFile(join(cwd, name), painted(draw))

    // The room is one picture repeated without end at 30 frames a second; the layers go over it in
    // the order head, mouth, eyes. All three use the same SWAY, or the mouth and the eyelids would
    // slide across the face.
    const graph = `[0]format=yuv420p,loop=-1:1,setpts=N/30/TB,fps=30[room];[room][1]overlay=${SWAY}[head];[head][2]overlay=${SWAY}:enable='${whileLoud(voice)}'[talks];[talks][3]overlay=${SWAY}:enable='${BLINKS}'[v]`
    // The inputs count from 0 in this order, so the sound is 4. The length has to be given because
    // the looped room never ends.
    const args = argv`-v error -i room.png -i head.png -i mouth.png -i eyes.png -f f32le -ar ${RATE} -i voice.f32
      -filter_complex ${graph} -map [v] -map 4 -t ${voice.length / RATE} -preset ultrafast -ar 48000 clip.mp4`
    await promisify(execFile)('ffmpeg', args, { cwd })
    return readFile(join(cwd, 'clip.mp4'))
  })
}

/** An FFmpeg expression of the time. */
function whileLoud(voice: Float32Array): string {
  const size = MOUTH.seconds * RATE
  // One sign for each full tenth of a second, 1600 samples: "o" for loud, "-" for quiet. The level
  // is the root of the mean square. A shorter rest at the end is left out.
  const isLoud = Array.from({ length: voice.length / size }, (_, at) => {
    const power = voice.subarray(at * size, (at + 1) * size).reduce((sum, sample) => sum + sample ** 2, 0)
    return Math.sqrt(power / size) > MOUTH.level ? 'o' : '-'
  })
  // "--ooo-o" gives 0.2 to 0.5 and 0.6 to 0.7. Rounding to one decimal removes the noise of
  // multiplying by 0.1.
  const spans = Array.from(isLoud.join('').matchAll(/o+/g), ({ index, 0: run }) =>
    [index, index + run.length].map(at => (at * MOUTH.seconds).toFixed(1)),
  )
  // FFmpeg takes a sum other than 0 as true, so the plus signs work as "or".
  return spans.map(span => `between(t,${span.join(',')})`).join('+')
}

/**
 * What a drawing leaves unpainted stays transparent, so the layers below show through.
 */
function painted(draw: (context: SKRSContext2D) => void): Buffer {
  const canvas = createCanvas(SIZE.width, SIZE.height)
  draw(canvas.getContext('2d'))
  return canvas.toBuffer('image/png')
}

/**
 * Painted from back to front: wall, lamps, shelves, loaves, then her body. Body and apron run past
 * the lower edge, which hides their bottom corners.
 */
function drawRoom(context: SKRSContext2D): void {
  box(context, shaded(context, 0, SIZE.height, '#3d8378', '#1d4a47'), 0, 0, SIZE.width, SIZE.height)
  glow(context, '#f4ffe6', 360, 480, 560)
  for (const x of [128, 592]) {
    box(context, '#163d3b', x - 2, 0, 4, 60)
    glow(context, '#f4ffe6', x, 110, 190)
    box(context, '#f2efe6', x - 46, 56, 92, 52, 26)
  }
  for (const y of [470, 690]) {
    box(context, '#163d3b', 0, y + 14, SIZE.width, 10)
    box(context, '#f2efe6', 0, y, SIZE.width, 16)
  }
  for (const [x, y] of LOAVES) loaf(context, x, y)
  box(context, shaded(context, 770, SIZE.height, '#2f4f86', '#1a2c50'), 86, 778, 548, 700, 190)
  // The neck belongs to the room and stays still. It begins 40 pixels above the chin, so the
  // swaying head opens no gap.
  box(context, '#d9845a', 306, 666, 108, 150, 40)
  line(context, '#1a2c50', 16, [282, 792], [360, 856], [438, 792])
  for (const x of [226, 468]) box(context, '#ff6a45', x, 784, 26, 200)
  box(context, shaded(context, 940, SIZE.height, '#ff6a45', '#d8411f'), 206, 940, 308, 440, 34)
  box(context, '#d8411f', 270, 1070, 180, 8, 4)
}

/** Its golden rim never mixes with the wall into the colour of skin. */
function loaf(context: SKRSContext2D, x: number, y: number): void {
  oval(context, '#ffb52e', x, y, 58, 34)
  oval(context, shaded(context, y - 30, y + 30, '#e8892c', '#a04a10'), x, y, 54, 30)
  for (const at of [-24, 0, 24])
    line(context, '#ffc55a', 6, [x + at - 5, y - 16], [x + at, y - 8], [x + at + 5, y + 2])
}

/**
 * Order matters here as well: the back of the hair comes before the ears and face, the fringe and
 * the headband after them.
 */
function drawHead(context: SKRSContext2D): void {
  const { x, y } = HEAD
  const skin = shaded(context, y - 130, y + 150, '#e9bb96', '#dba57e')
  oval(context, HAIR, x, y - 14, 136, 142)
  for (const side of [-1, 1]) oval(context, skin, x + side * 112, y + 16, 18, 28)
  oval(context, skin, x, y + 6, 112, 140)
  for (const side of [-1, 1]) {
    oval(context, '#e39a7c', x + side * 66, y + 46, 24, 16)
    oval(context, '#ffffff', x + side * 44, y - 6, 21, 19)
    oval(context, '#4a2c22', x + side * 42, y - 4, 13, 15)
    // Moved to the right in both eyes, not mirrored, so the light seems to come from one side.
    oval(context, '#ffffff', x + side * 42 + 5, y - 10, 4, 4)
    line(context, HAIR, 8, [x + side * 24, y - 40], [x + side * 46, y - 56], [x + side * 68, y - 38])
  }
  line(context, '#c98963', 7, [x - 12, y + 34], [x, y + 44], [x + 12, y + 34])
  line(context, '#a8434f', 8, [x - 36, y + 72], [x, y + 104], [x + 36, y + 72])
  oval(context, HAIR, x - 42, y - 108, 88, 42, -0.28)
  oval(context, HAIR, x + 56, y - 104, 66, 38, 0.42)
  line(context, '#ff6a45', 22, [x - 120, y - 80], [x, y - 176], [x + 120, y - 80])
}

function drawOpenMouth(context: SKRSContext2D): void {
  const { x, y } = HEAD
  // A patch of skin first, large enough to hide the closed smile that drawHead painted underneath.
  oval(context, '#deaa84', x, y + 82, 50, 26)
  oval(context, '#6a1f2e', x, y + 86, 32, 22)
  box(context, '#ffffff', x - 20, y + 67, 40, 11, 5)
  oval(context, '#d8596a', x, y + 101, 18, 7)
}

function drawClosedEyes(context: SKRSContext2D): void {
  for (const side of [-1, 1]) {
    const x = HEAD.x + side * 44
    // Slightly larger than the white of the eye, so nothing of the open eye shows around the lid.
    oval(context, '#e3b18b', x, HEAD.y - 6, 24, 22)
    line(context, HAIR, 6, [x - 19, HEAD.y - 4], [x, HEAD.y + 8], [x + 19, HEAD.y - 4])
  }
}

type Paint = SKRSContext2D['fillStyle']
type Point = [x: number, y: number]

function shaded(context: SKRSContext2D, top: number, bottom: number, ...colours: [string, string]) {
  const paint = context.createLinearGradient(0, top, 0, bottom)
  // The places 0 and 1 of the two colours are also the offsets of the gradient. Top and bottom are
  // heights on the canvas, not within the shape.
  for (const [at, colour] of colours.entries()) paint.addColorStop(at, colour)
  return paint
}

function glow(context: SKRSContext2D, colour: string, x: number, y: number, radius: number): void {
  const paint = context.createRadialGradient(x, y, 0, x, y, radius)
  // Adds the opacity as two hex digits, 66 for 40 percent, so the colour must be written as
  // #rrggbb.
  paint.addColorStop(0, `${colour}66`)
  paint.addColorStop(1, `${colour}00`)
  oval(context, paint, x, y, radius, radius)
}

/** From the first point to the last, bent towards the one between. */
function line(
  context: SKRSContext2D,
  colour: string,
  width: number,
  ...[from, bend, to]: [Point, Point, Point]
): void {
  context.strokeStyle = colour
  context.lineWidth = width
  context.lineCap = 'round'
  context.beginPath()
  context.moveTo(...from)
  // The curve doesn't reach the middle point: a smile with ends at y + 72 and its bend at y + 104
  // is lowest at y + 88.
  context.quadraticCurveTo(...bend, ...to)
  context.stroke()
}

function box(
  context: SKRSContext2D,
  paint: Paint,
  ...shape: [number, number, number, number, number?]
): void {
  context.fillStyle = paint
  context.beginPath()
  // The optional fifth number is the radius of the corners; without it they are square.
  context.roundRect(shape[0], shape[1], shape[2], shape[3], shape[4] ?? 0)
  context.fill()
}

function oval(
  context: SKRSContext2D,
  paint: Paint,
  ...[x, y, width, height, turned = 0]: [number, number, number, number, number?]
): void {
  context.fillStyle = paint
  context.beginPath()
  // Width and height are measured from the middle, so the oval is twice as large across. The turn
  // is in radians.
  context.ellipse(x, y, width, height, turned, 0, 2 * Math.PI)
  context.fill()
}
