/*
 * Makes look sheets and watch frames from real test videos and reads the pictures back. The videos
 * work as clocks: a grey level divided by 10 is the second shown, so a tile's brightness tells
 * which moment it was taken from. The tests compare those seconds with the times that `lookFrames`
 * chose.
 */
import { readdir } from 'node:fs/promises'
import { basename } from 'node:path'
import { lookFrames } from '@vellora/records/checks/look/look-frames.ts'
import { expect, test } from 'vitest'
import { clock, ffmpeg, type MediaFolder, mediaFolder, signal } from '../../runner/fixtures/test-media.ts'
import { makeLookSheets } from './look-sheets.ts'
import { watchFrames } from './watch-frames.ts'

/**
 * Must stay equal to the 128 in `secondsOn`, which shrinks each tile to exactly one pixel.
 */
const TILE = { width: 128, height: 128 }
const RULES = { tile: TILE, shotsPerSheet: 2, strip: TILE, stripColumns: 4, closeUp: TILE }

async function sheetsOf(post: MediaFolder, shotFrames: readonly number[], seconds: number) {
  const video = await post.make('video.mp4', clock(seconds))
  const frames = lookFrames(shotFrames, 10, seconds, RULES)
  const job = { video, frames, rules: RULES, folder: post.path('look'), ffmpeg: ffmpeg.ffmpeg, signal }
  return { frames, names: (await makeLookSheets(job)).map(file => basename(file)) }
}

/** The second that each tile of a sheet shows, read below its label. */
async function secondsOn(post: MediaFolder, name: string): Promise<readonly number[]> {
  // Nearest-neighbour scaling takes one pixel of each tile as it is, where an average would mix
  // the label into the level.
  const levels = await post.grey(`look/${name}`, 'scale=iw/128:ih/128:flags=neighbor')
  return [...levels].map(level => level / 10)
}

/**
 * The second argument of `closeTo` counts decimal digits and is not a distance: 0.2 allows a
 * difference below 10^-0.2 / 2, about 0.32 seconds.
 */
const near = (seconds: readonly number[]) => seconds.map(second => expect.closeTo(second, 0.2))

test('every tile shows the moment that it is labelled with', async () => {
  const post = await mediaFolder()
  // Shots of 20, 30 and 20 frames at 10 a second fill the 7 seconds. With two shots to a sheet,
  // three shots need two sheets of each kind.
  const { frames, names } = await sheetsOf(post, [20, 30, 20], 7)
  expect(names).toEqual([
    ...['shots', 'cuts', 'figures'].flatMap(stem => [`${stem}_01.jpg`, `${stem}_02.jpg`]),
    'every_second.jpg',
  ])
  expect((await readdir(post.path('look'))).sort()).toEqual(names.toSorted())
  for (const [name, tiles = []] of [
    ['shots_01.jpg', frames.sheets[0]],
    ['shots_02.jpg', frames.sheets[1]],
    ['cuts_02.jpg', frames.cuts?.[1]],
    ['figures_02.jpg', frames.closeUps?.[1]],
  ] as const) {
    expect(await secondsOn(post, name)).toEqual(near(tiles.map(({ at }) => at)))
  }
  // Seven tiles in rows of four leave one place empty. It is white, and level 255 reads as 25.5.
  const white = 25.5
  expect(await secondsOn(post, 'every_second.jpg')).toEqual(near([...frames.strip, white]))
})

test('a video shorter than a second has a strip of one tile', async () => {
  const post = await mediaFolder()
  await sheetsOf(post, [8], 0.8)
  // The grid narrows to one column here, so no white place follows the only frame.
  expect(await secondsOn(post, 'every_second.jpg')).toEqual(near([0.5]))
})

test('a video is watched twice a second, in small grey frames', async () => {
  const post = await mediaFolder()
  const frames = await watchFrames(ffmpeg.ffmpeg, await post.make('video.mp4', clock(2)), signal)
  // Each frame holds one byte a pixel, 108 × 192 = 20,736 in all.
  expect(frames.map(({ second, grey }) => [second, grey.length])).toEqual(
    [0, 0.5, 1, 1.5].map(second => [second, 108 * 192]),
  )
})
