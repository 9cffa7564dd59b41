import {
  type BuildEvent,
  type BuildView,
  endBuildView,
  nextBuildView,
  startBuildView,
  stoppingBuildView,
} from '@vellora/records/builds/build-wait.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { expect, test } from 'vitest'
import { buildClosestWords, buildProblemFix, leftProblems, nothingMadeFix } from './build-results.ts'
import { buildTryDots, buildWaitWords } from './build-wait.ts'

const started = (n: number): BuildEvent => ({ kind: 'try_started', n, of: 3 })
const judged = (n: number, passed: boolean): BuildEvent => ({ kind: 'try_judged', n, passed, mustFix: 0 })
const PLAN_OUT: BuildEvent = { kind: 'waiting', why: 'plan_out', until: '2026-03-01T15:00:00.000Z' }

test.each<[string, BuildEvent[], string, string]>([
  ['before the first try', [], 'now ahead ahead', 'Try 1 of 3, 2 more if it needs fixing'],
  [
    'after a failed try',
    [started(1), judged(1, false)],
    'now ahead ahead',
    'Try 1 of 3, 2 more if it needs fixing',
  ],
  ['in the second try', [started(1), started(2)], 'done now ahead', 'Try 2 of 3, 1 more if it needs fixing'],
  ['waiting after a pass', [started(1), judged(1, true), PLAN_OUT], 'done ahead ahead', 'Try 1 of 3, '],
  [
    'making try 1 of 2 in full',
    [started(2), { kind: 'making_in_full', n: 1 }],
    'done done ahead',
    'Try 2 of 3, ',
  ],
  ['in the last try', [started(3)], 'done done now', 'Try 3 of 3, '],
])('the tries of a Build %s', (_, events, dots, line) => {
  const view = after(events)
  const { strong, rest } = buildWaitWords(view, 'test reel').tries
  expect([statesOf(view), `${strong}, ${rest}`]).toEqual([dots, line])
})

test('an ended Build shows every try that it made, whichever won', () => {
  const outcome = {
    kind: 'passed',
    winner: 1,
    folder: '',
    full: 'not_needed',
    stillWrong: [],
    offered: [],
    aiSteps: 2,
  } as const
  expect(statesOf(endBuildView(after([started(2)]), outcome, 0))).toBe('done done ahead')
})

test('a wait names its end and holds the bars, until Stop is pressed', () => {
  const view = after([started(1), PLAN_OUT])
  expect(buildWaitWords(view, '', time => time.slice(11, 16)).doing).toMatch(/itself: 15:00\.$/)
  expect(buildTryDots(view)).toEqual(buildTryDots(after([started(1)])))
  expect(buildWaitWords(stoppingBuildView(view), '')).toMatchObject({
    doing: 'Stopping…',
    tries: { rest: '' },
  })
})

test('a paid Build says its price and never that it is free', () => {
  const price = [
    { tool: 'higgsfield', amount: 12 },
    { tool: 'elevenlabs', amount: 900 },
  ] as const
  expect(buildWaitWords({ ...after([]), price }, '').cap).toBe(
    'Up to 3 tries, then it stops. About 7 to 11 minutes. Up to 12 credits on Higgsfield and 900 credits on ElevenLabs for the finished one, made once.',
  )
})

test.each([
  [
    `Step "music": There's no music to put under this Post: this Pipeline has no Music folder.`,
    'Add music',
    true,
  ],
  ['The Pipeline has no Music Folder with tracks linked, so there is no music.', 'Add music', true],
  [
    'Vellora would take a track, but The Music Folder has no audio file to use (mp3 files count).',
    'Add music',
    true,
  ],
  [
    'Vellora is not signed in to ElevenLabs. Sign in to ElevenLabs first.',
    'Sign in to ElevenLabs again',
    true,
  ],
  ["Vellora's sign-in to Higgsfield has expired or ends too soon.", 'Sign in to Higgsfield again', true],
  ['Vellora could not renew its sign-in to Higgsfield just now. Try again in a moment.', 'Try again', false],
  [
    'Claude stopped: Not logged in · Please run /login (Claude exited with code 1)',
    'Sign in to Claude again',
    true,
  ],
  ['To make these Posts, the Pipeline must link a song (a track).', 'Link files', true],
  ['This Pipeline has no clips yet. Add clips of you talking to its Folder.', 'Link files', true],
  ['A launch film has a track under it, and no Music Folder is linked to this Pipeline.', 'Add music', true],
  ['The film has no screens of the product to show.', 'Edit the Recipe', true],
  [
    'Error: LibraryCacheError: Vellora is not signed in on this computer, so it cannot read the look. Sign in again.',
    'Try again',
    false,
  ],
  ['HeyGen is too busy just now.', 'Try again', false],
  ['Canva did not answer the way Vellora expected', 'Tell the agent what to change', false],
  ['The sign-in of a false friend has ended.', 'Tell the agent what to change', false],
])('a Build that failed with "%s" offers "%s"', (why, button, tryAgain) => {
  expect(buildProblemFix(why)).toMatchObject({ button, tryAgain })
})

test('a Build that made nothing says what it lacked, in the language of the window', () => {
  const [why, whyHe] = ['The Pipeline must link the lyrics.', 'חסרות המילים של השיר.']
  const said = () => nothingMadeFix({ why, whyHe }).why
  expect(said()).toMatch(/are not linked to this Pipeline yet\. The Pipeline must link the lyrics\.$/)
  expect(spokenIn('he', said)).toContain(whyHe)
  expect(nothingMadeFix({ why: 'HeyGen is too busy just now.' }).why).not.toContain('HeyGen')
})

test('a composed film without screens asks for files, since its Recipe cannot be opened yet', () => {
  const problem = buildProblemFix('The film has no screens of the product to show.', true)
  expect(problem).toMatchObject({ button: 'Link files', fix: { kind: 'link' }, tryAgain: true })
  expect(problem.why).toContain('screens of your product')
})

test.each([
  'The product did not accept the demo sign-in. Check the demo sign-in on the Screens step.',
  "Vellora's browser could not open app.example.com (net::ERR_CONNECTION_REFUSED).",
  'Feature "Plan": app.example.com answered with an error (503) instead of the page.',
])('a film that got no screens since "%s" is told to check its address and sign-in', why => {
  expect(buildProblemFix(why).line).toContain('Check the web address and its demo sign-in in the Recipe')
})

test('an offer stands beside its problem, or else on its own', () => {
  const offer = (problem: string) =>
    ({ finding: { check: 5, problem, step: 'draw', fix: '' }, why: '', choice: { kind: 'length' } }) as const
  const result = {
    tries: 3,
    stillWrongLines: ['It drags.', 'A word is cut.'].map(problem => ({ check: 5, problem })),
    offered: [offer('It ends early.'), offer('It drags.')],
  }
  const choice = 'Another length would fix it. That is your choice.'
  expect(leftProblems(result)).toEqual({
    still: [{ sentence: 'It drags.', choice }, { sentence: 'A word is cut.' }],
    others: [{ sentence: 'It ends early.', choice }],
  })
  expect(buildClosestWords(result, 'reel').line).toBe('It took 3 tries. 2 things are still not right.')
})

test('what is wrong in a Drawing is told once, by what its person can ask for', () => {
  const stillWrongLines = [1, 2].map(item => ({
    check: 1,
    rule: 'over',
    problem: `The line ${item} of Part "title" and the line 1 of Part "rows" are drawn over each other at 1.00 s.`,
  }))
  const [only, ...others] = leftProblems({ stillWrongLines, offered: [] }).still
  expect(only?.sentence).toBe(
    'Some words lie over each other. Ask for fewer words, or for them one after the other.',
  )
  expect(others).toEqual([])
  expect(buildClosestWords({ tries: 1, stillWrongLines }, 'reel').line).toContain(
    '1 thing is still not right.',
  )
})

function after(events: readonly BuildEvent[]): BuildView {
  const facts = {
    pageId: '',
    pipelineId: '',
    name: '',
    format: 'reel',
    computer: 'graphics_card',
    price: [],
  } as const
  return events.reduce((view, event) => nextBuildView(view, event, 0), startBuildView(facts, 0))
}

function statesOf(view: BuildView): string {
  return buildTryDots(view)
    .map(({ state }) => state)
    .join(' ')
}
