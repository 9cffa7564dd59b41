import { expect, test } from 'vitest'
import { drawnFace } from '../../../testing/stand-ins/engines/engine-stand-ins.ts'
import { useEngineStandIns } from '../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, signal } from '../../runner/fixtures/test-media.ts'
import { faceFrameTimes, lookForFaces } from './face-finder.ts'
import { decodeYunet, nonMaxSuppression, YUNET_OUTPUTS, yunetOutputs } from './yunet.ts'

test.each([
  [
    { width: 960, height: 540 },
    { x: 600, y: 120, w: 180, h: 240 },
  ],
  [
    { width: 180, height: 320 },
    { x: 40, y: 160, w: 80, h: 100 },
  ],
])("a face in a video of %o is found in the video's own pixels", async (size, box) => {
  const { status } = useEngineStandIns()
  const video = await (await mediaFolder()).make(
    'clip.mp4',
    drawnFace(`${size.width}x${size.height}`, 1, box),
  )
  const frames = await lookForFaces({
    ffmpeg: ffmpeg.ffmpeg,
    video,
    size,
    seconds: 1,
    times: [0.5, 9],
    signal,
  })
  const near = Object.entries(box).map(([key, value]) => [key, expect.closeTo(value, -1)])
  // The moment after the video's end gives no frame.
  expect(frames).toMatchObject([{ ...size, faces: [Object.fromEntries(near)] }])
  expect(status).toEqual([expect.stringContaining("Creator's camera"), null])
})

test('a video without a face is looked at in the middles of eight slices', async () => {
  useEngineStandIns()
  const video = await (await mediaFolder()).make('clip.mp4', 'color=blue:size=64x64:duration=2')
  const frames = await lookForFaces({
    ffmpeg: ffmpeg.ffmpeg,
    video,
    size: { width: 64, height: 64 },
    seconds: 2,
    signal,
  })
  expect(frames.map(({ faces }) => faces.length)).toEqual(Array(8).fill(0))
  expect(faceFrameTimes(10).slice(0, 2)).toEqual([0.625, 1.875])
})

test("a cell's numbers become a box on its grid, and the weaker of two overlapping boxes goes", () => {
  const outputs = Object.fromEntries(
    Array.from(YUNET_OUTPUTS, ([name, count]) => [name, new Float32Array(count)]),
  )
  const cell = 2 * 40 + 3
  outputs.cls_16?.set([1.2], cell)
  outputs.obj_16?.set([0.5], cell)
  outputs.bbox_16?.set([0.5, 0.25, 0, 0], cell * 4)
  expect(decodeYunet(outputs)).toEqual([])
  expect(decodeYunet(outputs, 0.6)).toEqual([{ x: 48, y: 28, w: 16, h: 16, score: Math.sqrt(0.5) }])
  expect(() => yunetOutputs({ cls_8: { data: new Float32Array(3) } })).toThrow('6400 numbers, and is 3')

  const box = (w: number, score: number) => ({ x: 0, y: 0, w, h: 1, score })
  expect(nonMaxSuppression([box(31, 0.9), box(100, 0.95)])).toEqual([box(100, 0.95)])
  expect(nonMaxSuppression([box(30, 0.9), box(100, 0.95)])).toHaveLength(2)
})
