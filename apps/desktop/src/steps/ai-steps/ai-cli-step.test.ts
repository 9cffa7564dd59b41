/*
 * Tests the AI steps of both accounts by launching a scripted tool, so that prompts, arguments,
 * failures and time limits pass through a real process. `standIn` makes a folder for the test,
 * writes there how the tool is to behave and builds the step. `run` then carries the step out, and
 * `aiCalls` reads back from the same folder what the tool was given. The behaviour therefore has
 * to be set before `run`, and the calls read after it.
 */
import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { FILM_STYLES } from '@vellora/examples/film-styles.ts'
import { unreadable } from '@vellora/records/core/parsed.ts'
import { AI_RESUME_PROMPT } from '@vellora/records/making/ai/ai-cli.ts'
import { describe, expect, test } from 'vitest'
import { aiStandInLaunches } from '../../../testing/stand-ins/ai/ai-stand-in.ts'
import { type Behaviour, setAiBehaviour } from '../../../testing/stand-ins/ai/behaviour.ts'
import { aiCalls } from '../../../testing/stand-ins/ai/calls.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { AiUsageWait, AnswerRefused } from '../../runner/step-failures.ts'
import { aiAccountStep } from './ai-account-step.ts'
import { type AiStepOptions, aiCliStep } from './ai-cli-step.ts'
import { sayWhatTheAiDoes } from './ai-live-words.ts'
import { CLAUDE, claudeAiStep } from './claude-step.ts'
import { testAiStep } from './fixtures/test-ai-step.ts'
import { TITLE_STEP } from './fixtures/title-step.ts'

const PRESETS = resolve(import.meta.dirname, '../../../resources/presets')
/**
 * The setting makes the step one that writes a page, which is what brings in the motion presets.
 */
const PAGE_STEP = { ...TITLE_STEP, settings: { ...TITLE_STEP.settings, hyperframesPage: true } }

async function standIn(
  account: 'claude' | 'codex',
  behaviour: Partial<Behaviour> = {},
  options: AiStepOptions = {},
) {
  const post = await testAiStep()
  // The caller's behaviour is spread last, so it can replace the Codex sign-in set here.
  setAiBehaviour(post.folder, { codex: 'subscription', ...behaviour })
  const own = { launch: aiStandInLaunches(post)[account], ...options }
  // Both accounts get the same options, but only the chosen one's are used. `presets` is passed
  // separately because `aiAccountStep` spreads its own value last, and a missing one would wipe
  // out the one in `own`.
  return { ...post, ai: aiAccountStep({ account, claude: own, codex: own, presets: options.presets }) }
}

describe.each([
  ['claude', 'Claude'],
  ['codex', 'Codex'],
] as const)('%s', (account, name) => {
  // The delay of 300 ms keeps the tool at work long enough for its progress to be seen.
  test('an answer is written, its use recorded, and its work shown meanwhile', async () => {
    const { ai, run, uses, progress, folder } = await standIn(account, {
      fault: { is: 'busy' },
      delayMs: 300,
    })
    // The answer is written as JSON with an indent of two spaces and a line break at the end.
    expect(await run(ai, { note: 'Shorter, please.' })).toMatch(/^\{\n {2}"title": ".+"\n\}\n$/)
    // The note follows the step's prompt after an empty line.
    expect(aiCalls(folder)).toMatchObject([{ prompt: 'Write a title.\n\nShorter, please.\n' }])
    expect(uses).toMatchObject([{ tokens: { cacheRead: 800 } }])
    expect(progress[0]?.note).toBe(`${name} is working`)
  })

  test.each([
    ['wrong_answer', AnswerRefused, `${name}'s answer does not match the schema of step "words": `],
    ['refused_model', PermanentStepFailure, "change the step's Model in the Recipe."],
    [
      'error_after_answer',
      WordedError,
      `${name} ended with an error after answering (${name} exited with code 1)`,
    ],
  ] as const)('%s fails the step and writes nothing', async (is, kind, words) => {
    const { ai, run, output, uses } = await standIn(account, { fault: { is } })
    const failure = await run(ai).catch(error => error)
    // Compares the class itself, since `toBeInstanceOf` would also accept a subclass.
    expect(failure.constructor).toBe(kind)
    expect(failure.message).toContain(words)
    // No file is left, yet the use is recorded once: the tool did run, although its answer was of
    // no use.
    expect([existsSync(output), uses.length]).toEqual([false, 1])
  })

  // The reset is the next noon but one hour rule aside: before 12 it is today's, and later
  // `setHours(36)` rolls over to noon tomorrow, so it always lies ahead.
  test('a usage limit waits until a minute after its reset, and the next try only carries on', async () => {
    // Noon, since Codex says only the time of day, and an hour of the night can come twice.
    const resetsAt = new Date().setHours(new Date().getHours() < 12 ? 12 : 36, 0, 0, 0)
    // `times: 1` limits the fault to the first call, so the second try can get through.
    const { ai, run, folder } = await standIn(account, { fault: { is: 'limit', times: 1, resetsAt } })
    const wait = await run(ai).catch(error => error)
    expect(wait).toBeInstanceOf(AiUsageWait)
    expect(wait.resumesAt).toBe(new Date(resetsAt + 60_000).toISOString())

    await run(ai, { resume: wait.session, note: 'Not for a session that carries on.' })
    // The carried-on session already holds the step's prompt, so it gets only the resume prompt,
    // and the note is left out.
    expect(aiCalls(folder)[1]).toMatchObject({ session: wait.session.id, prompt: AI_RESUME_PROMPT })
  })

  // The last column counts the recorded uses. An own session that is gone is tried first and then
  // begun again, which makes 2; a session of the other account is not tried at all, which makes 1.
  test.each([
    ['a session that is gone', account, 2],
    ["the other account's session", account === 'claude' ? 'codex' : 'claude', 1],
  ] as const)('%s is begun afresh with the whole prompt', async (_, owner, runs) => {
    const { ai, run, folder, uses } = await standIn(account)
    await run(ai, { resume: { account: owner, id: 'long-gone' } })
    expect(aiCalls(folder)).toMatchObject([{ prompt: 'Write a title.' }])
    expect(uses).toHaveLength(runs)
  })
})

test('a busy service is shown, also when its line comes in pieces, until the tool goes on', () => {
  const notes: unknown[] = []
  const push = sayWhatTheAiDoes(CLAUDE, ({ note }) => notes.push(note))
  const retry = '{"type":"system","subtype":"api_retry","attempt":1,"max_retries":10,"retry_delay_ms":4000}\n'
  // Cuts the line after 30 characters. The first piece alone must bring no note, so the reader has
  // to hold it until the line break comes.
  for (const piece of [retry.slice(0, 30), retry.slice(30), '{"type":"assistant"}\n'])
    push(Buffer.from(piece))
  // The first note comes before any output, the wait of 4000 ms is told as 4 s, and the next line
  // from the assistant ends the busy note.
  expect(notes).toEqual(['Claude is working', 'Claude is busy, trying again in 4 s', 'Claude is working'])
})

test('an answer in words alone is refused, and asked for again with them', async () => {
  const { folder, run } = await testAiStep()
  const { claude: launch } = aiStandInLaunches({ folder })
  const problem = 'Claude answered in words.'
  // Only the reading of the answer is changed: whatever the tool says is unreadable, with `said`
  // as its words.
  const inWords = { ...CLAUDE, readAnswer: () => ({ ...unreadable(problem), said: 'Sure! Here it is.' }) }
  const failure = await run(aiCliStep(inWords, { launch })).catch(error => error)
  expect(failure).toBeInstanceOf(AnswerRefused)
  // The second try uses the ordinary step and is handed what the refusal carried, the answer given
  // and the problems found.
  await run(claudeAiStep({ launch }), { refused: { ...failure.given, problems: failure.problems } })
  // The prompt keeps its order: the task, the refused words in quotes, then the problems as a
  // list. The `s` flag lets the dots run across lines.
  expect(aiCalls(folder)[1]?.prompt).toMatch(
    /^Write a title\..*"Sure! Here it is\.".*- Claude answered in words\./s,
  )
})

test('a signed-out Claude Code fails for good, and says how to sign in', async () => {
  const { ai, run } = await standIn('claude', { claude: 'signed_out' })
  const failure = await run(ai).catch(error => error)
  // Trying again can't sign anyone in, so the failure has to be of the permanent kind.
  expect(failure).toBeInstanceOf(PermanentStepFailure)
  expect(failure.message).toMatch(/^Claude stopped: Not logged in.* Sign in to Claude Code again/)
})

test('a tool that hangs is ended at the time limit, or when making stops', async () => {
  const slow = await standIn('claude', { fault: { is: 'hang' } }, { timeoutMs: 500 })
  await expect(slow.run(slow.ai)).rejects.toThrow(
    'Claude had not answered after 0.5 seconds, so Vellora stopped it.',
  )

  const { ai, run, folder } = await standIn('claude', { fault: { is: 'hang' } })
  const stop = new AbortController()
  // The `catch` is attached at once, because the rejection comes before the `await` further down.
  const failure = run(ai, { signal: stop.signal }).catch(error => error.message)
  // Waits until the tool has noted its call, so the stop reaches a tool at work and not one still
  // starting.
  await expect.poll(() => aiCalls(folder)).toHaveLength(1)
  stop.abort()
  expect(await failure).toBe('Making was stopped before Claude answered.')
})

test('a prompt never reaches the tool as a slash command', async () => {
  const { ai, run, folder } = await standIn('claude')
  // The space before the slash matters: a check of the first character alone would miss it, and
  // trimming would bring the slash to the front.
  await run(ai, {}, { ...TITLE_STEP, prompt: ' /usage of the oven, as a title' })
  // The prompt must open with other words, with the step's own text unchanged on a later line.
  expect(aiCalls(folder)[0]?.prompt).toMatch(/^[^/\s].*\n \/usage of the oven/)
})

test('a step that writes a page is shown the presets and the style that its brief names first', async () => {
  const { ai, run, folder, postFolder } = await standIn('claude', {}, { presets: PRESETS })
  const [first, second, third] = FILM_STYLES.map(({ name }) => name)
  const [brief, long] = [join(postFolder, 'brief.txt'), join(postFolder, 'Brief.MD')]
  // The third style stands behind 80,000 characters in an input that comes first, and it must not
  // be the one chosen.
  await writeFile(long, `${'x '.repeat(40_000)} ${third}`)
  // Names the second style before the first, against their order in `FILM_STYLES`, so the place in
  // the brief has to decide.
  await writeFile(brief, `Like ${second}, not ${first}.`)
  // The middle input does not exist; it must be passed over without failing the step.
  await run(ai, { inputs: [long, join(postFolder, 'gone', 'brief.json'), brief] }, PAGE_STEP)
  const [call] = aiCalls(folder)
  expect(call?.prompt).toContain(`The brief names the film style "${second}".`)
  expect(call?.args).toContain(`--add-dir=${join(PRESETS, 'film-styles')}`)
})

// The first two rows give no program either and still fail over the presets, so those are checked
// first. The last two have the presets and get as far as starting Claude: one with a path that
// isn't there, the other searching the PATH and then the app's own folders on Windows.
test.each<[AiStepOptions, string]>([
  [{}, 'Vellora was not told where its motion presets are'],
  [{ presets: '/nowhere' }, 'Vellora\'s motion presets, "GSAP animation skills", are missing'],
  [
    { presets: PRESETS, launch: { command: '/nowhere/claude', args: [] } },
    'Could not start Claude (/nowhere/claude): ',
  ],
  [
    { presets: PRESETS, platform: 'win32', env: { LOCALAPPDATA: 'C:\\Local' } },
    'Could not start Claude (claude): claude is not on the PATH. There is no claude.exe in the folders the Claude app installs into (C:\\Local\\Claude-Data) either. Is Claude Code installed',
  ],
])('what the Computer lacks fails the step for good: %j', async (options, words) => {
  const { run } = await testAiStep()
  // The empty environment keeps a Claude on the test's own computer from being found; a row with
  // its own `env` replaces it.
  const failure = await run(claudeAiStep({ env: {}, ...options }), {}, PAGE_STEP).catch(error => error)
  expect(failure).toBeInstanceOf(PermanentStepFailure)
  expect(failure.message).toContain(words)
})
