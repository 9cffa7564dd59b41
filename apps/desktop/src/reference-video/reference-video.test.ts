/*
 * Tries the video store, the sweep and the video reader on files made for each test. `storeWith`
 * gives a store that already holds the named videos and keeps them inside the folder it refuses
 * files from. The sweep is handed its clock and the reader its AI answers, so no test waits for
 * days or asks a real AI.
 */
import { access, mkdir, readdir, rm, writeFile } from 'node:fs/promises'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { ffmpeg, mediaFolder, moving, signal, tone } from '../runner/fixtures/test-media.ts'
import { createReferenceVideoStore } from './reference-video-store.ts'
import { sweepLeftBehind } from './sweep-left-behind.ts'
import { videoReader } from './video-reader.ts'

const [PIPELINE, OTHER_PIPELINE] = ['pipeline-1', 'pipeline-2']

async function storeWith(...names: string[]) {
  const media = await mediaFolder()
  const store = createReferenceVideoStore({
    folder: media.path('data/videos'),
    appFolders: [media.path('data')],
  })
  const videos = []
  for (const name of names) {
    const stored = await store.hold(await media.make(name, moving(1.5)))
    if (!stored.ok) throw new Error(stored.problem)
    videos.push(stored.video)
  }
  return { media, store, videos }
}

test("a liked video outlives the Member's file, belongs to one Pipeline, and goes with it", async () => {
  const { media, store, videos } = await storeWith('Mine.MOV')
  const id = videos[0]?.id ?? ''
  const kept = await store.keep(id)
  // The copy's ending is lower-cased, so `Mine.MOV` is kept as `video.mov`.
  expect(kept).toMatchObject({ durationSec: 1.5, path: expect.stringMatching(/video\.mov$/) })
  await rm(media.path('Mine.MOV'))
  // With the Member's file gone, this answer can only come from the copy.
  expect(await store.keep(id)).toEqual(kept)
  expect(await store.bind(id, PIPELINE)).toEqual({ ...kept, pipelineId: PIPELINE })
  // The refused binding leaves the first one in place, which `discardForPipeline` needs to find
  // the video.
  expect(await store.bind(id, OTHER_PIPELINE)).toBeUndefined()
  await store.discardForPipeline(PIPELINE)
  expect(await readdir(media.path('data/videos'))).toEqual([])
})

test('a video whose file went away before it was sorted is lost, for every use', async () => {
  const { media, store, videos } = await storeWith('a.mp4')
  const id = videos[0]?.id ?? ''
  expect(await store.sourceOf(id)).toMatch(/a\.mp4$/)
  await rm(media.path('a.mp4'))
  // `keep` was not called while the file was there, so no copy can stand in for it.
  expect([await store.sourceOf(id), await store.keep(id)]).toEqual([undefined, undefined])
})

test('what is no video, a folder, empty or inside Vellora is refused; one of unknown length is held and never copied', async () => {
  const { media, store, videos } = await storeWith('clip.mkv')
  // An MKV is not built of MP4 boxes, so `movieSeconds` finds no length, and `keep` stops at the
  // null.
  expect([videos[0]?.durationSec, await store.keep(videos[0]?.id ?? '')]).toEqual([null, undefined])
  // A folder with a video's ending passes the name check, so the later check has to catch it.
  await media.write('trip.mp4/one.mp4', 'x')
  await media.write('data/own.mp4', 'x')
  await media.write('zero.mp4', '')
  // Joins `ok` and `problem` into one string. The last case expects just `false`, since its
  // problem is worded outside the store.
  const problems = ['a.gif', 'trip.mp4', 'zero.mp4', 'data/own.mp4'].map(async name =>
    Object.values(await store.hold(media.path(name))).join(),
  )
  expect(await Promise.all(problems)).toEqual([
    expect.stringContaining('not a video file'),
    expect.stringContaining('not a folder'),
    expect.stringContaining('zero.mp4 is empty'),
    expect.stringContaining('false'),
  ])
})

// At 13 days an accepted Build makes the difference between none and one. Without acceptance, two
// are swept at 15 days and all three at 31.
test.each([
  [13, false, 0],
  [13, true, 1],
  [15, false, 2],
  [31, false, 3],
])(
  'after %i days, with the Build accepted %s, %i of a loose, a bound and a broken video are swept',
  async (days, isAccepted, swept) => {
    const { media, store, videos } = await storeWith('a.mp4', 'b.mp4')
    await store.bind(videos[0]?.id ?? '', PIPELINE)
    // Has no record, so the store dates it by the folder's own time, which makes it as old as the
    // two videos.
    await mkdir(media.path('data/videos/broken'))
    expect(
      await sweepLeftBehind({ store, accepted: async () => isAccepted, now: Date.now() + days * DAY_MS }),
    ).toBe(swept)
  },
)

test('a look that cannot be used is asked for once more; a file without a picture is refused before the AI', async () => {
  const media = await mediaFolder()
  const look = { picture: 'filmed', popups: false, colours: [] }
  // Given out in this order, one for each time the AI is asked.
  const answers = [
    { ...look, wordsShown: true },
    { ...look, wordsShown: false },
  ]
  const read = videoReader({
    ffmpeg: async () => ffmpeg,
    async ai(_, { inputs, output }) {
      // Throws if a still is not on disk while the AI is to look at it.
      for (const still of inputs) await access(still)
      await writeFile(output, JSON.stringify(answers.shift()))
    },
  })
  // If this file reached the AI it would use up the first answer, and the next file would not need
  // two steps.
  expect(await read({ path: await media.make('sound.mp4', tone(1)) }, signal)).toMatchObject({
    why: 'no_picture',
  })
  // One frame a second for two seconds puts the last frame at second 1, yet the measured length
  // must be 2.
  const heldAtItsEnd = await media.make('silent.mp4', 'testsrc2=size=108x192:rate=1:duration=2')
  expect(await read({ path: heldAtItsEnd }, signal)).toMatchObject({
    aiSteps: 2,
    reading: { measured: { seconds: 2 }, looked: { words: 'none', sound: 'none' } },
  })
})
