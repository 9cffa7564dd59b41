import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import type {
  CaptionProps,
  FigureProps,
  ReelProps,
  ShotProps,
} from '@vellora/records/compositions/reel/reel-props.ts'
import { expect, test } from 'vitest'
import { SHIPPED_FONTS } from '../fixtures/test-drawing.ts'
import { reelComposition } from './composition-reel.ts'
import { LIFE_KINDS } from './reel/reel-life-kinds.ts'
import { poseNamed, STRIDE_DEGREES, walking } from './reel/reel-poses.ts'
import { legLength, radians, skeletonOf } from './reel/reel-skeleton.ts'
import { canvasStage, contextOf } from './renderer/canvas-stage.ts'

const SIZE = { width: 540, height: 960, fps: 30, frames: 60 }
const SHOT: ShotProps = { from: 0, frames: 60, plate: null, camera: 'locked', figures: [], life: [] }

/** The pixels of the last of the frames, which one painter paints in turn. */
async function painted(frames: readonly number[], props: Partial<ReelProps> = {}): Promise<Buffer> {
  const film = reelComposition({ ...SIZE, shots: [SHOT], captions: [], show_captions: false, ...props })
  const stage = await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' })
  const painter = film.prepare(stage)
  const canvas = createCanvas(SIZE.width, SIZE.height)
  for (const frame of frames) painter.paint(contextOf(canvas), frame)
  return Buffer.from(canvas.data())
}

/** The box of the pixels whose blue differs from the bare shot's as `differs` asks. */
async function changedBox(pixels: Buffer, differs = (by: number) => by !== 0) {
  const bare = await painted([0])
  const box = { left: Infinity, right: 0, top: Infinity, bottom: 0 }
  for (let at = 0; at < pixels.length / 4; at++) {
    if (!differs((pixels[4 * at + 2] ?? 0) - (bare[4 * at + 2] ?? 0))) continue
    const [x, y] = [at % SIZE.width, Math.floor(at / SIZE.width)]
    Object.assign(box, {
      left: Math.min(box.left, x),
      right: Math.max(box.right, x),
      top: Math.min(box.top, y),
      bottom: y,
    })
  }
  return box
}

test.each([...LIFE_KINDS.keys()])('%s is there on the first frame, and moves', async kind => {
  const shots = [{ ...SHOT, life: [{ kind }] }]
  const first = await painted([0], { shots })
  expect([first.equals(await painted([0])), first.equals(await painted([20], { shots }))]).toEqual([
    false,
    false,
  ])
})

test('a frame is the same whichever came before it, and two locked shots of one plate join', async () => {
  const whole = { ...SHOT, life: [{ kind: 'snow' }, { kind: 'unheard of' }] }
  const halves = [0, 30].map(from => ({ ...whole, from, frames: 30 }))
  expect(
    (await painted([50, 3, 30], { shots: halves })).equals(await painted([30], { shots: [whole] })),
  ).toBe(true)
})

test('living details keep out of the calm behind the words', async () => {
  const shots = [{ ...SHOT, life: [{ kind: 'snow' }], calm: { x: -100, y: -100, w: 800, h: 600 } }]
  expect((await changedBox(await painted([9], { shots }))).top).toBeGreaterThan(425)
})

test('a Hebrew caption that is wider than its estimate stays in its box', async () => {
  const text = 'בכל ערב הדליק תום פנס ליד דרך ריקה.'
  const caption: CaptionProps = {
    from: 0,
    to: 60,
    text,
    lines: [text],
    y: 0.3,
    size: 44,
    line: 58,
    x: 120,
    top: 260,
    w: 300,
    h: 58,
    shade: 1,
  }
  const { left, right } = await changedBox(
    await painted([0], { captions: [caption], show_captions: true }),
    by => by > 40,
  )
  expect([left >= 118, right <= 422, right - left > 250]).toEqual([true, true, true])
})

test('a figure stands on its point, as tall as it is told, and arrives where it walks to', async () => {
  const walk = { x: 0.7, y: 0.8, height: 0.25 }
  const figure: FigureProps = {
    ...walk,
    x: 0.5,
    walk,
    role: '',
    pose: 'walk',
    to: 'walk',
    at: 0,
    facing: 1,
    child: false,
    accents: [],
  }
  const box = await changedBox(
    await painted([59], { shots: [{ ...SHOT, figures: [figure] }] }),
    by => by > 80,
  )
  const off = [(box.left + box.right) / 2 - 378, box.bottom - 768, box.top - 528]
  expect(Math.max(...off.map(Math.abs))).toBeLessThan(10)
})

test('the foot on the ground does not slide', () => {
  const stride = 2 * legLength(false) * Math.sin(radians(STRIDE_DEGREES))
  const footAt = (steps: number) =>
    steps * stride + skeletonOf(walking(poseNamed('walk'), steps), false, 0).nearLeg[2][0]
  for (const steps of [0.25, 0.5, 0.9]) expect(footAt(steps)).toBeCloseTo(footAt(0), 5)
})
