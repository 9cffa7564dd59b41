import { expect, test } from 'vitest'
import { ODD_VALUES } from './fixtures/odd-values.ts'

/** A function that takes `unknown` has to take anything, so does a reader by a shape; a reader of texts, any text. */
const READERS =
  /^export (?:function (\w+)(?:<.*>)?\(\s*\w+: unknown\b|const (\w+) = (?:readerOf|resultReaderOf|resultReaderFor|cardReaderOf)\(|function ((?:read|parse|check)\w+)\(\s*\w+: string\b)/gm
/** Of the processor's time, which other work on the machine doesn't stretch. */
const SLOW_MS = 2_000

const PLANNING = {
  facts: { channels: [], pipelines: [], folders: [], today: '2026-03-02' },
  roundsAsked: 0,
  format: { stage: 'chosen', format: 'reel' },
}

/** What a reader is given after the odd value; an id does for all others. */
const MORE_ARGUMENTS: Readonly<Record<string, readonly unknown[]>> = {
  checkChannelTimes: ['times', [], []],
  checkLook: [{ picture: new Map([['a', 'a']]), script: new Map(), narration: [] }],
  checkPictureLook: [{ picture: new Map([['a', 'a']]), script: new Map(), narration: [] }],
  checkRow: ['row', [], []],
  judgeTheLook: [['a'], []],
  launchFilmPlanProblems: [{ bpm: 120, bars: { min: 30, max: 45 } }],
  parseReadingLook: [{ sound: true }],
  parseRecordsByUser: [(value: unknown) => value],
  readAccent: [() => undefined],
  readAnsweredInvitation: [() => undefined],
  readAsVersionVideo: [[{ path: 'a' }]],
  readBlockProposal: [PLANNING.facts, 'reel'],
  readCaptionTolerance: [[]],
  readCardFrame: [['a']],
  readChecks: ['picture_checks', []],
  readDownload: [() => undefined],
  readKineticSheet: [['a']],
  readingLookAgainPrompt: [{ answer: 'a', problems: [] }],
  readLaunchFilmReply: ['a', { ...PLANNING, launch: { questionsAsked: 0 } }],
  readLaunchFilmTour: [['a']],
  readLinePlan: [{ seconds: 1, lines: [] }, {}],
  readLinks: [() => undefined],
  readLogo: [() => undefined],
  readMotionInput: ['video', [], () => undefined],
  readMotionOwners: [() => undefined],
  readMotionRules: [() => undefined],
  readNeeds: ['storybook'],
  readNeedsReply: ['storybook'],
  readParts: [() => undefined, () => () => undefined],
  readPicks: [{ questions: [{ suggestions: ['a'] }] }],
  readPlanningBlock: [PLANNING],
  readPlanningReply: [PLANNING],
  readRedoRoute: [[]],
  readRefusal: [['a']],
  readSafeArea: ['director', []],
  readSubmittedPlates: [[0]],
  readTalkingPlan: [[{ word: 'a', start: 0, end: 1 }]],
  readTrialRefusal: [['a']],
  wholeList: [() => undefined],
}

/** A reader that refuses by throwing, and its sentence. */
const REFUSALS: Readonly<Record<string, string>> = {
  judgeTheLook: 'Error: The look gave no list of findings.',
}

const sources = import.meta.glob<string>('./**/*.ts', { query: '?raw', import: 'default', eager: true })

const readers = Object.entries(sources).flatMap(([path, source]) =>
  [...source.matchAll(READERS)].map(([, ofAnything, byShape, ofTexts]) => ({
    name: ofAnything ?? byShape ?? ofTexts ?? '',
    path,
    values: ofTexts ? ODD_VALUES.filter(({ value }) => typeof value === 'string') : ODD_VALUES,
  })),
)

test.each(readers)('$name of $path takes any value', async ({ name, path, values }) => {
  // A second glob would count as a use of everything that the records export.
  const module: Readonly<Record<string, unknown>> = await import(path)
  const reader = module[name]
  if (typeof reader !== 'function') throw new TypeError(`${name} is no function`)
  const failures: string[] = []
  for (const odd of values) {
    const take = () => {
      try {
        Reflect.apply(reader, undefined, [odd.value, ...(MORE_ARGUMENTS[name] ?? ['a'])])
      } catch (error) {
        if (String(error) !== REFUSALS[name]) failures.push(`${odd.name}: ${error}`)
      }
    }
    // What the test program itself does meanwhile counts too, so a slow value gets a second chance.
    if (processorTimeOf(take) > SLOW_MS && processorTimeOf(take) > SLOW_MS) {
      failures.push(`${odd.name}: slow`)
      break
    }
  }
  expect(failures).toEqual([])
})

function processorTimeOf(work: () => void): number {
  const start = process.cpuUsage()
  work()
  const { user, system } = process.cpuUsage(start)
  return (user + system) / 1000
}
