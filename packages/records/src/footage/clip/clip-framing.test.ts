import { expect, test } from 'vitest'
import { talkingFace, talkingFaceTimes } from '../talking/talking-face.ts'
import type { ClipBox } from './clip.ts'
import { clipFraming, facecamFromFaces } from './clip-framing.ts'

const wide = { width: 1920, height: 1080 }

test.each<[string, ClipBox | null, object]>([
  ['no camera', null, { kind: 'fitted' }],
  ['a camera mostly outside', { x: 0, y: -200, w: 400, h: 231 }, { kind: 'fitted' }],
  ['a camera that covers much of the game', box(0, 0, 1264, 750), { kind: 'fitted' }],
  ['a camera over all of it', box(0, 0, 1920, 1080), { kind: 'fitted' }],
  ['a camera in a corner', box(0, 0, 480, 270), { game: box(505, 0, 910, 1080), cover: null }],
  ['a camera near the left', box(100, 0, 480, 270), { game: box(580, 0, 910, 1080), cover: null }],
  [
    'a camera in the middle',
    box(800, 800, 320, 180),
    { game: box(505, 0, 910, 1080), cover: box(800, 800, 320, 180), camera: box(808, 800, 302, 180) },
  ],
])('a wide Clip with %s', (_, camera, plan) => {
  expect(clipFraming(wide, camera)).toMatchObject(plan)
})

test('an upright Clip shows its middle under the camera', () => {
  expect(clipFraming({ width: 1080, height: 1920 }, box(0, 0, 540, 320), true)).toEqual({
    kind: 'stacked_found',
    camera: box(0, 0, 540, 320),
    game: box(0, 320, 1080, 1280),
    cover: null,
  })
})

test.each<[string, number, ClipBox, ClipBox | null]>([
  ['in a corner of 6 frames', 6, box(1700, 100, 100, 120), box(1312, 0, 608, 360)],
  ['in a corner of 5 frames', 5, box(1700, 100, 100, 120), null],
  ['in the middle', 10, box(900, 500, 100, 120), null],
  ["on the game's own screen", 10, box(1700, 100, 30, 30), null],
])('a face %s of 10', (_, seen, face, camera) => {
  const frames = Array.from({ length: 10 }, (__, index) => ({
    ...wide,
    faces: index < seen ? [{ ...face, x: face.x + index }, face] : [],
  }))
  expect(facecamFromFaces(frames)).toEqual(camera)
})

test('a talking face counts when every third frame shows it, and is then where it mostly is', () => {
  const faces = [box(0, 0, 10, 10), box(500, 300, 200, 240)]
  const frames = (seen: number, of: number) =>
    Array.from({ length: of }, (_, index) => ({ ...wide, faces: index < seen ? faces : [] }))
  expect(talkingFace(frames(3, 10))).toBeUndefined()
  expect(talkingFace(frames(4, 12))).toEqual({ x: 500, y: 300, width: 200, height: 240 })
  expect([talkingFaceTimes(3.2), talkingFaceTimes(90).slice(0, 2)]).toEqual([[1.6], [1.5, 4.5]])
})

function box(x: number, y: number, w: number, h: number): ClipBox {
  return { x, y, w, h }
}
