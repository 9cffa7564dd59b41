/*
 * Makes small videos and sounds with FFmpeg, runs the Checks and measures steps on them, and
 * compares what the steps write with the one fault that was built in. For the Checks, checksOf
 * takes the step from an Example and shrinks its limits to fit a clip of a few seconds, and
 * problemsOf runs it and flattens the report into lines. The measures have a helper of their own,
 * since their report has another shape. Media and words must be in the folder before the step
 * runs.
 */
import { existsSync } from 'node:fs'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { describe, expect, test } from 'vitest'
import {
  clock,
  ffmpeg,
  type MediaFolder,
  mediaFolder,
  moving,
  tone,
} from '../../runner/fixtures/test-media.ts'
import { testStep } from '../../runner/fixtures/test-recipe.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { launchFilmChecksStep } from './launch-film-checks-step.ts'
import { pictureMeasuresStep, soundMeasuresStep } from './measures-steps.ts'
import {
  clipChecksStep,
  kineticChecksStep,
  lyricChecksStep,
  motionPromoChecksStep,
  uploadedChecksStep,
} from './post-kind-checks-steps.ts'

const DEPS = { ffmpeg, rules: { wordsToAvoid: ['cheap'], quoteMemory: 0 } }
const WORDS = { title: 'Good bread', caption: 'Slow is good.', hashtags: ['bread'] }
const SMALL = { width: 108, height: 192, minSeconds: 2 }
/** At -14 LUFS. */
const sound = (seconds: number) => tone(seconds, 'volume=7.7dB')
/**
 * The whole frame is black from second 1 to 1.2. The quotes keep FFmpeg from taking the commas
 * inside between() for the start of another filter.
 */
const BLACK_FRAMES = "drawbox=color=black:t=fill:enable='between(t,1,1.2)'"

/** An Example's Checks step, held to a small, short video. */
function checksOf(example: Parameters<typeof bundledExampleRecipes>[0], key: string, numbers: object): Step {
  const step = bundledExampleRecipes(example, { name: 'Bakery', goal: 'Bread' }).steps.find(
    ({ kind }) => kind === 'check',
  )
  if (!step) throw new Error(`${example} has no Checks.`)
  // Only the given numbers under this one key are replaced. The rest of that setting, and the
  // other settings, stay as the Example has them.
  return { ...step, settings: { ...step.settings, [key]: { ...fieldsOf(step.settings[key]), ...numbers } } }
}

/**
 * A problem is led by the number of its check, as in '4 ...', so a pattern that begins with ^4
 * also proves which check found it.
 */
async function problemsOf(post: MediaFolder, execute: StepExecutor, step: Step): Promise<readonly string[]> {
  await post.run(execute, step)
  const { checks }: ChecksReport = await post.json(step.writes)
  return checks.flatMap(({ check, problems }) => problems.map(({ problem }) => `${check} ${problem}`))
}

// The last column is what each problem has to match, and undefined stands for no problem at all.
test.each([
  ['nothing wrong', [moving(3), sound(3)], 'Bake slow', undefined],
  ['black frames', [`${moving(3)},${BLACK_FRAMES}`, sound(3)], 'Bake slow', /^2 .*black/],
  [
    'a picture that stands still',
    ['smptebars=size=108x192:rate=30:d=3', sound(3)],
    'Bake slow',
    /^2 .*still/,
  ],
  ['another size', [moving(3, '192x108'), sound(3)], 'Bake slow', /^2 .*192/],
  ['a quiet sound', [moving(3), tone(3)], 'Bake slow', /^3 .*LUFS/],
  ['a word to avoid', [moving(3), sound(3)], 'Bake cheap', /^4 .*cheap/],
  ['a damaged file', [], 'Bake slow', /^[23] .*cannot/],
  ['no picture', [sound(3)], 'Bake slow', /^[23] .*(no picture|cannot)/],
])('a kinetic Reel with %s', async (_, sources, line, expected) => {
  const post = await mediaFolder()
  // A row without sources gets plain text under the name of a video, which FFmpeg cannot read.
  await (sources.length > 0
    ? post.make('render/final.mp4', ...sources)
    : post.write('render/final.mp4', 'damaged'))
  await post.write('beats/sheet.json', { ...WORDS, line })
  const step = checksOf('kinetic', 'measured', { W: 108, H: 192, MIN_SECONDS: 2 })
  const problems = await problemsOf(post, kineticChecksStep(DEPS), step)
  // The loop below proves nothing about an empty list, so whether there are problems is settled
  // first. The loop then fails on a second, unrelated problem.
  expect(problems.length > 0).toBe(expected !== undefined)
  for (const problem of problems) expect(problem).toMatch(expected ?? '')
})

test.each([
  [
    'motion_promo',
    motionPromoChecksStep,
    'script/script.json',
    { ...WORDS, narration: 'Not cheap.' },
    /^4 .*cheap/,
  ],
  ['motion_promo', motionPromoChecksStep, 'elsewhere.json', {}, /^4 The script has no narration/],
  ['lyric_motion', lyricChecksStep, 'plan/plan.json', {}, /^4 /],
] as const)('a %s may go black, and is held to its words', async (example, runner, file, words, expected) => {
  const post = await mediaFolder()
  await post.make('render/final.mp4', `${moving(3)},${BLACK_FRAMES}`, sound(3))
  await post.write(file, words)
  const problems = await problemsOf(post, runner(DEPS), checksOf(example, 'rules', SMALL))
  // Exactly one problem is allowed. The video has the same black frames that fail a kinetic Reel,
  // so a finding about them would make the list longer.
  expect(problems).toEqual([expect.stringMatching(expected)])
})

test('an uploaded video passes by its numbers, and as a Clip it has to name its Creator', async () => {
  const post = await mediaFolder()
  await post.make('final.mp4', moving(2, '720x1280'), sound(2))
  await post.write('words.json', { ...WORDS, caption: 'By Noa', description: 'By nobody' })
  const numbers = {
    MIN_SECONDS: 1,
    MAX_SECONDS: 9,
    MAX_MB: 9,
    LOUDNESS: -14,
    LOUDNESS_TOLERANCE: 1,
    MAX_TRUE_PEAK: -1,
  }
  // One step serves all three runs below, so only the runner and its deps make the difference.
  const step = testStep('checks', 'check', { settings: { numbers }, reads: ['final.mp4', 'words.json'] })
  expect(await problemsOf(post, uploadedChecksStep(DEPS), step)).toEqual([])
  const asClip = clipChecksStep({ ...DEPS, clip: { credit: { creator: 'Noa' } } })
  // The caption names Noa but the description does not, so only the description is faulted.
  expect(await problemsOf(post, asClip, step)).toEqual([
    expect.stringMatching(/^4 .*the YouTube description/),
  ])
  // Without a clip in the deps the step itself fails, where a missing name is a problem in the
  // report.
  await expect(post.run(clipChecksStep(DEPS), step)).rejects.toThrow('there is no Creator to name')
})

// The fade begins at second 5 and takes 0.6, so the six seconds of sound are silent from 5.6 on.
// The filter anull changes nothing and leaves the tone at full level to the end.
test.each([
  ['fades out', 'afade=t=out:st=5:d=0.6', false],
  ['cuts off', 'anull', true],
])('a launch film whose music %s', async (_, ending, isFaulted) => {
  const post = await mediaFolder()
  await post.make('sound_render/final.mp4', clock(6), `${sound(6)},${ending}`)
  const problems = await problemsOf(post, launchFilmChecksStep(DEPS), checksOf('launch_film', 'rules', SMALL))
  // Only the problem about the fade is looked for, so others may be in the report.
  expect(problems.some(problem => problem.startsWith('3 The music does not fade out'))).toBe(isFaulted)

  const { frames } = await post.json('checks/contents.json')
  expect(frames).toEqual([0, 2.8, 5.6])
  // The crop is three cells of 480 pixels side by side, and scaling it to 3 by 1 without blending
  // leaves one grey level for each.
  const levels = await post.grey('checks/frames.jpg', 'crop=1440:270:0:0,scale=3:1:flags=neighbor')
  // The clock's grey level is expected to be ten times the second: 0, 28 and 56 for the frames
  // above. A difference below 4 means that the picture is less than 0.4 seconds off.
  for (const [place, level] of levels.entries()) expect(Math.abs(level - frames[place] * 10)).toBeLessThan(4)
  expect(existsSync(post.path('checks/frames.jpg.partial.jpg'))).toBe(false)
})

describe('the measures of what was just made', () => {
  // The colours are inverted from 1.25 on, which makes a single hard cut there. It lies on a beat
  // of [0, 1.25] and between those of [0, 1, 2].
  const CUT_AT_1_25 = `${moving(3)},negate=enable='gte(t,1.25)'`

  test.each([
    ['a clean voice', 'a.wav', tone(3), []],
    ['a voice with a gap', 'a.wav', tone(1, 'apad=pad_dur=2'), ['silence']],
    ['a clipped voice', 'a.wav', tone(1, 'volume=40dB'), ['clipping']],
    ['a file without sound', 'a.mp4', moving(1), ['silence']],
    ['a damaged voice', 'a.wav', undefined, ['silence']],
  ])('%s', async (_, file, source, expected) => {
    const step = testStep('measures', 'built_in', {
      settings: { action: 'sound_measures', sound: 'voice' },
      reads: [file],
    })
    // A sound passes exactly when nothing was found, so the table needs no column for it.
    expect(await measured(soundMeasuresStep(ffmpeg), step, source)).toEqual([expected.length === 0, expected])
  })

  // Here passing has its own column: a cut off the beat is reported and still passes, while a
  // frozen or unreadable video does not.
  test.each([
    ['a frozen video', 'smptebars=size=108x192:d=3', [1], false, ['frozen']],
    ['a cut on the beat', CUT_AT_1_25, [0, 1.25], true, []],
    ['a cut off the beat', CUT_AT_1_25, [0, 1, 2], true, ['cut']],
    ['a damaged video', undefined, [1], false, ['black']],
  ])('%s', async (_, source, beats, passed, expected) => {
    const settings = { action: 'picture_measures', cuts: 'beat' }
    const step = testStep('measures', 'built_in', { settings, reads: ['a.mp4', 'grid.json'] })
    expect(await measured(pictureMeasuresStep(ffmpeg), step, source, { beats })).toEqual([passed, expected])
  })

  // The source is written under the first name that the step reads. The grid is written for sounds
  // too, whose step does not list it.
  async function measured(execute: StepExecutor, step: Step, source: string | undefined, grid = {}) {
    const post = await mediaFolder()
    const [file = ''] = step.reads
    await (source ? post.make(file, source) : post.write(file, 'damaged'))
    await post.write('grid.json', grid)
    await post.run(execute, step)
    const { passed, findings } = await post.json(step.writes)
    return [passed, findings.map(({ measure }: { measure: string }) => measure)]
  }
})
