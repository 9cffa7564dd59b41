import { stat, truncate, writeFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { ffmpeg, mediaFolder, signal, tone } from '../../../runner/fixtures/test-media.ts'
import { ffmpegShrink, keepUnderLimit, type Shrink } from './size-limit.ts'

const MEGABYTE = 1024 * 1024

test.each([
  ['at its limit', 1, 10, [], { done: 'fits' }, []],
  ['too long for any watchable rate', 2, 60, [], { done: 'too long' }, []],
  ['small enough after one try', 2, 5, [0.9], { done: 'smaller', tries: 1 }, [1_383_000]],
  ['still too large after two', 2, 5, [1.1, 1.05], { done: 'smaller', tries: 2 }, [1_383_000, 1_135_000]],
  ['too large for a tighter rate to help', 2, 10, [1.5], { done: 'smaller', tries: 1 }, [611_000]],
])('a video that is %s', async (_, megabytes, seconds, encodes, expected, expectedRates) => {
  const post = await mediaFolder()
  const file = post.path('video.mp4')
  await post.write('video.mp4', '')
  await truncate(file, megabytes * MEGABYTE)
  const rates: number[] = []
  const shrink: Shrink = async ({ output, pictureBitsPerSecond }) => {
    await writeFile(output, Buffer.alloc((encodes[rates.length] ?? 0) * MEGABYTE))
    rates.push(pictureBitsPerSecond)
  }
  const budget = { megabytes: 1, seconds, soundBitsPerSecond: 160_000 }
  expect(await keepUnderLimit({ ...budget, file, work: post.path('.'), shrink, signal })).toMatchObject(
    expected,
  )
  expect(rates).toEqual(expectedRates)
  expect((await stat(file)).size).toBe(Math.floor((encodes.at(-1) ?? megabytes) * MEGABYTE))
})

test('FFmpeg brings a grainy video under its limit with its sound, and refuses a damaged one for good', async () => {
  const post = await mediaFolder()
  const file = await post.make(
    'video.mp4',
    'color=gray:size=256x256:duration=3,noise=alls=40:allf=t',
    tone(3),
  )
  const fills: number[] = []
  const job = { file, megabytes: 0.5, seconds: 3, soundBitsPerSecond: 70_000, work: post.path('.'), signal }
  const shrink = ffmpegShrink(ffmpeg.ffmpeg)
  const result = await keepUnderLimit({ ...job, shrink, progress: ({ fill = 0 }) => fills.push(fill) })
  expect(result.done).toBe('smaller')
  expect((await stat(file)).size).toBeLessThan(0.5 * MEGABYTE)
  expect((await post.probe('video.mp4')).audio?.seconds).toBeCloseTo(3, 1)
  expect(fills).toEqual(fills.toSorted((one, other) => one - other))
  expect(fills.at(-1)).toBe(1)

  await writeFile(file, Buffer.alloc(MEGABYTE))
  await expect(keepUnderLimit({ ...job, shrink })).rejects.toThrow(PermanentStepFailure)
})
