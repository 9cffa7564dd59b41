/*
 * Follows a launch film's Checks from their settings to the report and to the list of what is in
 * the film. The shared constants describe one film that passes, and each test changes only the
 * part it is about. The report tests go through one helper that varies the self-check and the
 * brief, while settings, fades and frame moments are tested directly. What is written for the
 * film's list is also given to its reader, so that the limits of the two can't drift apart.
 */
import { expect, test } from 'vitest'
import { GOOD_VIDEO } from '../checks/fixtures/good-video.ts'
import { checkFilmFades, launchFilmChecksReport } from './film-checks.ts'
import { LAUNCH_FILM_CHECKS_SETTINGS, parseLaunchFilmChecks } from './film-checks-settings.ts'
import { frameMoments, launchFilmContents, readFilmContents } from './film-contents.ts'
import { LAUNCH_FILM_FILES } from './launch-film.ts'
import type { LaunchFilmSelfCheck } from './step-reports.ts'

const settings = LAUNCH_FILM_CHECKS_SETTINGS
const { inputs, owners, outputs, rules } = settings
/**
 * An input is accepted only when its path is among `reads`, and an output only inside the first
 * folder of `writes`, so both are taken from the real settings.
 */
const step = { settings, reads: Object.values(inputs), writes: LAUNCH_FILM_FILES.report }
const facts = { ...GOOD_VIDEO, width: 1920, height: 1080, seconds: 59.6 }
const brief = {
  product: 'Tavik',
  features: ['Plan your week', 'Share it', 'See who came'].map(heading => ({
    heading,
    shows: 'It is done.',
  })),
  problem: 'Plans get lost.',
  swapping: { line: 'One place for', words: ['dinners', 'trips', 'games'] },
  slogan: 'Plans that happen.',
  url: 'tavik.example',
  title: 'Tavik',
  caption: '',
  hashtags: [],
}

/**
 * The end is 20 dB quieter than the middle, past the 12 that a fade needs, so the fade adds no
 * finding to these reports.
 */
function report(selfCheck: LaunchFilmSelfCheck, written: unknown = brief) {
  return launchFilmChecksReport({
    facts: { ...facts, seconds: 80 },
    end: { bodyDb: -20, tailDb: -40 },
    checks: { inputs, owners, outputs, rules },
    brief: written,
    pipelineRules: { wordsToAvoid: [], quoteMemory: 0 },
    selfCheck,
  })
}

test('the settings of the Film Checks are read, or all that is wrong with them is reported', () => {
  expect(parseLaunchFilmChecks(step)).toEqual({ ok: true, value: { inputs, owners, outputs, rules } })
  // One mistake for each rule: a video path that is not in `reads`, owners without `render`, a
  // blank sheet, no `contents` at all, and a number written as text. The problems come in the
  // order in which the fields are read.
  const wrong = {
    inputs: { ...inputs, video: 'upload/final.mp4' },
    owners: { words: 'brief' },
    outputs: { sheet: ' ' },
    rules: { ...rules, fps: '30' },
  }
  expect(parseLaunchFilmChecks({ ...step, settings: wrong })).toEqual({
    ok: false,
    problems: [
      'needs inputs.video, one of the paths it reads.',
      'needs owners.words and owners.render: the steps a problem with the words and with the film sends the Post back to.',
      "needs outputs.sheet, where it puts it in the Post's folder.",
      "needs outputs.contents, where it puts it in the Post's folder.",
      'needs rules.fps, a number.',
    ],
  })
})

// 'checks/../journal.json' climbs out again after its first folder, which a look at the start of
// the path alone would not notice. The bare 'checks' names a folder and no file in it.
test.each([
  'journal.json',
  '../frames.jpg',
  'checks/../journal.json',
  '/etc/frames.jpg',
  'brief/brief.json',
  'checks',
])('the Checks do not write over %s', sheet => {
  const read = parseLaunchFilmChecks({ ...step, settings: { ...settings, outputs: { ...outputs, sheet } } })
  expect(read.ok).toBe(false)
})

test('a film fades when its end is 12 dB quieter', () => {
  // -20 less -32 is exactly 12, which is enough; with -31.9 the difference is 11.9 and gives one
  // finding.
  expect(checkFilmFades(facts, { bodyDb: -20, tailDb: -32 })).toEqual([])
  expect(checkFilmFades(facts, { bodyDb: -20, tailDb: -31.9 })).toHaveLength(1)
  // Without a measured loudness the fade is not judged, even though the end is as loud as the
  // middle here.
  expect(checkFilmFades({ ...facts, loudness: undefined }, { bodyDb: -20, tailDb: -20 })).toEqual([])
})

test("a page's self-check is the film's last Check", () => {
  const notes = [
    { seconds: 12, problem: 'A line is small.' },
    { seconds: null, problem: 'A word is cut.' },
  ]
  const passed = report({ ran: true, passed: true, fixed: 1, note: '', notes })
  expect(passed).toMatchObject({ passed: true, notRun: [{ check: 1 }] })
  expect(passed.checks.map(({ check }) => check)).toEqual([2, 3, 4, 5])
  // The page comes fourth, after video, sound and words. Only its first note carries the count of
  // 2; the second is passed on in its own words.
  expect(passed.checks[3]?.notes).toEqual([
    expect.stringContaining("The AI's last look left 2 notes for you to judge: A line is small"),
    expect.stringContaining('A word is cut'),
  ])
  // An empty note makes the report fall back on its standard sentence.
  const failed = report({ ran: true, passed: false, fixed: 0, note: '' })
  expect(failed.passed).toBe(false)
  expect(failed.checks[3]?.problems).toMatchObject([
    { step: 'build', problem: 'The self-check found things it could not fix.' },
  ])
  // A self-check that did not run leaves three outcomes. Its number moves to `notRun`, behind the
  // plan, with the note as the reason.
  const unlooked = report({ ran: false, note: 'Skipped.' })
  expect(unlooked.checks).toHaveLength(3)
  expect(unlooked.notRun?.[1]).toEqual({ check: 5, why: 'Skipped.' })
})

test('an unreadable brief sends the Post back to its writer', () => {
  // The words are the third outcome, and their problems go to the step named in `owners.words`.
  const [, , words] = report({ ran: false, note: '' }, null).checks
  expect(words?.problems).toMatchObject([{ step: 'brief', problem: 'The brief is not an object.' }])
})

test('what is in a film is told in lines that can be read back', () => {
  // A heading of 500 characters shows the cut to 400, and the missing label or text of an unknown
  // part is not at play here, since each part is given.
  const shown = {
    facts,
    brief: { ...brief, features: [{ heading: 'a'.repeat(500), shows: '' }] },
    screens: { source: 'uploaded', pictures: [{ file: 'a.png', width: 1, height: 1 }], note: '' },
    sound: { music: { title: 'Dawn', licence: '' }, keyTaps: true, note: '' },
    selfCheck: { ran: true, passed: true, fixed: 2, note: '', notes: [{ seconds: null, problem: 'Small.' }] },
    frames: 22,
  } as const
  const lines = launchFilmContents(shown)
  expect(lines.map(({ label, text }) => `${label}: ${text}`)).toEqual([
    'Film: 1:00, 1920×1080, wide',
    `Features: ${'a'.repeat(400)}`,
    'Words: "Plans get lost.", Plans that happen., tavik.example',
    'Screens: 1 uploaded screenshots',
    'Music: Dawn, with key taps',
    'Self-check: Passed, 2 fixed, with notes',
    'Frames sheet: 22 frames, one every 2.8 s',
  ])
  expect(readFilmContents({ lines, frames: [] }).ok).toBe(true)
})

// 60 / 2.8 is 21.4, so 22 frames with the last at 21 × 2.8 = 58.8. 70 and 84 are whole multiples
// of 2.8 and must not gain a frame at their very end. 240 would ask for 86, but moments past the
// longest film are dropped, which leaves 36. Zero and an endless length still give the frame at 0.
test.each([
  [0, 1, 0],
  [60, 22, 58.8],
  [70, 25, 67.2],
  [84, 30, 81.2],
  [100, 36, 98],
  [240, 36, 98],
  [Number.POSITIVE_INFINITY, 1, 0],
])('the sheet of a film of %i s has %i frames, the last at %i s', (seconds, count, last) => {
  const frames = frameMoments(seconds)
  expect([frames.length, frames.at(-1)]).toEqual([count, last])
  expect(readFilmContents({ lines: [], frames }).ok).toBe(true)
})
