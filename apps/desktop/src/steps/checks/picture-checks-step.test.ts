/*
 * Draws real Posts, spoils one thing in some of them and compares which of the five Checks fail.
 * `judge` runs the step with a fake AI that answers just the points it is asked for, and returns
 * the sheets shown, the progress and the failed Checks. `replace` and `editManifest` do the
 * spoiling, so a Post must be drawn before they are called.
 */
import { appendFile, rename, rm, stat, truncate, writeFile } from 'node:fs/promises'
import { relative, sep } from 'node:path'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import { LOOK_POINT_IDS } from '@vellora/records/checks/look/look-settings.ts'
import { fieldsOf, isTextList } from '@vellora/records/core/parsed.ts'
import { expect, test } from 'vitest'
import { ffmpeg } from '../../runner/fixtures/test-media.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import {
  type PictureKind,
  type PicturePost,
  picturePost,
} from '../media-steps/pictures/fixtures/test-pictures.ts'
import { type PictureChecksDeps, pictureChecksStep } from './picture-checks-step.ts'

/**
 * `verdicts` is keyed by point id and goes to the fake AI; the other fields replace parts of the
 * step's own dependencies.
 */
type Judging = Partial<PictureChecksDeps> & { readonly verdicts?: Readonly<Record<string, object>> }

/** Runs the Example's Checks with an AI that passes every point it has no other verdict for. */
async function judge(post: PicturePost, { verdicts = {}, ...deps }: Judging = {}) {
  const shown: string[] = []
  let points: readonly string[] = []
  const ai: StepExecutor = async ({ settings, prompt = '' }, { inputs, output }) => {
    for (const input of inputs) {
      // The fake AI tests its caller as well: every sheet passed as an input must also be named in
      // the prompt.
      expect(prompt).toContain(input)
      shown.push(relative(post.path('checks/look'), input).replaceAll(sep, '/'))
    }
    // The point ids are read from the schema's `required` list, so no second list has to be kept
    // here. When the step never asks the AI, `points` and `shown` stay empty.
    const { required } = fieldsOf(fieldsOf(fieldsOf(settings.schema).properties).checks)
    points = isTextList(required) ? required : []
    await writeFile(
      output,
      JSON.stringify({ checks: Object.fromEntries(points.map(id => [id, verdicts[id] ?? { pass: true }])) }),
    )
  }
  const step = pictureChecksStep({
    ffmpeg,
    rules: { wordsToAvoid: [], quoteMemory: 0 },
    pipelineLook: { captions: '', colours: [], voice: '' },
    ai,
    account: 'claude',
    ...deps,
  })
  const { progress } = await post.run(step, post.step('checks'))
  const { checks }: ChecksReport = await post.json('checks/report.json')
  return {
    shown,
    points,
    progress,
    checks,
    failed: checks.filter(({ passed }) => !passed).map(({ check }) => check),
  }
}

/** Puts another file in a drawn one's place, and tells the manifest of its size. */
async function replace(post: PicturePost, file: string, source: string, madeAs = file) {
  const path = post.path(`${post.drawn}/${file}`)
  // FFmpeg chooses the format by the file's ending. Made as `a.png` and then renamed to
  // `picture-1.jpg`, the file holds PNG data under a JPEG name.
  await rename(await post.make(madeAs, source), path)
  await editManifest(post, async manifest => {
    // Any name but an .mp4 updates the first picture's entry, so of the pictures only the first
    // can be replaced this way.
    const entry = file.endsWith('.mp4') ? manifest.video : manifest.pictures[0]
    // With the size put right, Check 1 has nothing to report, and the test sees only what is wrong
    // with the new content.
    entry.bytes = (await stat(path)).size
  })
}

async function editManifest(
  post: PicturePost,
  edit: (manifest: Awaited<ReturnType<PicturePost['json']>>) => unknown,
) {
  const manifest = await post.json(`${post.drawn}/pictures.json`)
  // `edit` changes the manifest in place and its result is ignored. It is awaited because
  // `replace` reads a file's size in it.
  await edit(manifest)
  await post.write(`${post.drawn}/pictures.json`, manifest)
}

test.each<[PictureKind, string[], hasCaptions: boolean]>([
  ['quote', ['picture_01.jpg'], true],
  ['swipe', ['order.jpg', 'picture_01.jpg', 'picture_02.jpg', 'picture_03.jpg'], true],
  ['story', ['picture_01.jpg', 'video/frame_01.jpg', 'video/frame_02.jpg', 'video/frame_03.jpg'], false],
])('a %s Post as it is drawn passes all five Checks', async (kind, sheets, hasCaptions) => {
  const post = await picturePost(kind)
  await post.draw()
  // `judge` leaves the captions blank by default. Text here brings in the captions point for a
  // quote and a swipe, and shows that a Story still goes without it.
  const pipelineLook = { captions: 'Short', colours: [], voice: '' }
  const { failed, shown, points, checks, progress } = await judge(post, { pipelineLook })
  expect([failed, checks.length, shown]).toEqual([[], 5, sheets])
  expect(points.includes(LOOK_POINT_IDS.captions)).toBe(hasCaptions)
  // The parts before the look weigh 1 + 3 + 1 + 1 + 2 = 8 of 16, so the last one starts at one
  // half, even for a Post without a video.
  expect(progress.at(-1)).toEqual({ fill: 0.5, note: 'Check 5 of 5: the agent is looking at the pictures' })
})

// The numbers are the Checks that must fail. Check 5 joins in when the AI cannot be shown the
// Post, because a file is gone, is no JPEG or is an unreadable video. A square JPEG can still be
// looked at, so it fails Check 2 alone.
test.each<[string, PictureKind, (post: PicturePost) => Promise<unknown>, number[]]>([
  ['a picture that is gone', 'swipe', post => rm(post.path('pictures/picture-2.jpg')), [1, 5]],
  ['a picture that was changed', 'quote', post => appendFile(post.path('picture/picture-1.jpg'), 'x'), [1]],
  ['a square picture', 'quote', post => replace(post, 'picture-1.jpg', 'color=size=1080x1080'), [2]],
  [
    'a PNG called .jpg',
    'quote',
    post => replace(post, 'picture-1.jpg', 'color=size=1080x1350', 'a.png'),
    [2, 5],
  ],
  [
    'a line at the edge',
    'quote',
    post => editManifest(post, made => Object.assign(made.pictures[0].text[0], { x: 4 })),
    [3],
  ],
  ['a video that is gone', 'story', post => rm(post.path('video/story.mp4')), [1, 5]],
  ['a video that is cut short', 'story', post => truncate(post.path('video/story.mp4'), 200), [1, 2, 5]],
  [
    'a black video',
    'story',
    post => replace(post, 'story.mp4', 'color=black:size=1080x1920:rate=30:d=3'),
    [2],
  ],
])('%s fails the Checks that are about it', async (_, kind, spoil, expected) => {
  const post = await picturePost(kind)
  await post.draw()
  await spoil(post)
  expect((await judge(post)).failed).toEqual(expected)
})

test("a word to avoid and the AI's verdict each send the Post back to the step that can fix it", async () => {
  const post = await picturePost('quote')
  await post.draw()
  const { checks, failed } = await judge(post, {
    rules: { wordsToAvoid: ['time'], quoteMemory: 0 },
    verdicts: { P1: { pass: false, owner: 'layout', problem: 'A line is cut off.', fix: 'Set it smaller.' } },
  })
  expect(failed).toEqual([4, 5])
  // The steps follow the order of the Checks: the word to avoid leads to `quote`, and the verdict
  // owned by `layout` leads to `picture`.
  expect(checks.flatMap(({ problems }) => problems.map(({ step }) => step))).toEqual(['quote', 'picture'])
})

test('the Checks refuse an AI that cannot look, and a video that they have no numbers for', async () => {
  const post = await picturePost('quote')
  await post.draw()
  await expect(judge(post, { account: 'codex' })).rejects.toThrow('only Claude can look at one')
  // A quote's settings have no video numbers, so naming a video is enough to clash with them. The
  // step refuses before it opens any video, so `story.mp4` need not exist.
  await editManifest(post, made => Object.assign(made, { video: { file: 'story.mp4', bytes: 1 } }))
  await expect(judge(post)).rejects.toThrow('has no video numbers')
})
