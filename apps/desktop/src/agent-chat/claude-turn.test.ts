import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { aiStandInLaunches } from '../../testing/stand-ins/ai/ai-stand-in.ts'
import { type Behaviour, setAiBehaviour } from '../../testing/stand-ins/ai/behaviour.ts'
import { aiCalls } from '../../testing/stand-ins/ai/calls.ts'
import { agentToolServer } from '../agent-tools/tool-server.ts'
import { cliPrograms } from '../ai-accounts/cli-programs.ts'
import { testAiStep } from '../steps/ai-steps/fixtures/test-ai-step.ts'
import { type AskClaudeDeps, askClaude, type TurnRequest, type TurnToolRun } from './claude-turn.ts'
import { turnClock } from './turn-clock.ts'

const signal = new AbortController().signal
const connected = async () => ({ state: 'connected' }) as const

async function standIn(behaviour: Partial<Behaviour> = {}, deps: Partial<AskClaudeDeps> = {}) {
  const { root, folder } = await testAiStep()
  setAiBehaviour(folder, behaviour)
  const workFolder = join(root, 'agent-work')
  const programs = cliPrograms({ env: {}, launches: aiStandInLaunches({ folder }) })
  return { folder, workFolder, ask: askClaude({ workFolder, programs, ...deps }) }
}

/** A Claude Code that prints these lines and then stays, as the real one may after its result. */
async function printing(
  lines: readonly object[],
  deps: Partial<AskClaudeDeps> = {},
  request: Partial<TurnRequest> = {},
) {
  const text = lines.map(line => `${JSON.stringify(line)}\n`).join('')
  const script = `process.stdout.write(${JSON.stringify(text)}); setInterval(() => {}, 1000)`
  const programs = cliPrograms({
    env: {},
    launches: { claude: { command: process.execPath, args: ['-e', script, '--'] } },
  })
  const { ask } = await standIn({}, { programs, detect: connected, ...deps })
  return ask({ prompt: 'Hello', signal, ...request })
}

const streamed = (event: object) => ({ type: 'stream_event', event })
const step = (text: string, tool?: string) => [
  streamed({ type: 'message_start' }),
  streamed({ type: 'content_block_delta', delta: { type: 'text_delta', text } }),
  ...(tool
    ? [streamed({ type: 'content_block_start', content_block: { type: 'tool_use', name: tool } })]
    : []),
  streamed({ type: 'message_stop' }),
]
const done = (result: string) => ({ type: 'result', subtype: 'success', result })
const LONG = 'word '.repeat(40).trim()

test('a question is answered, and leaves no system text behind', async () => {
  const { ask, folder, workFolder } = await standIn()
  const outcome = await ask({ prompt: '/usage', system: 'Be brief.', model: 'haiku', signal })
  expect(outcome).toEqual({ kind: 'reply', text: expect.stringContaining('stand-in') })
  expect(aiCalls(folder)).toMatchObject([
    { prompt: expect.stringMatching(/^[^/].*\n\/usage$/), args: expect.arrayContaining(['--model=haiku']) },
  ])
  expect(await readdir(workFolder)).toEqual([])
})

test.each([
  ['a note before a read is not shown', step('Let me look.', 'mcp__vellora__read'), 'Done.'],
  ['a long step before a read is', step(LONG, 'mcp__vellora__read'), `${LONG}\n\nDone.`],
  ['and so is the line before a card', step('Shall I?', 'mcp__vellora__ask_to_do'), 'Shall I?\n\nDone.'],
])('%s', async (_, first, text) => {
  const shown: string[] = []
  const outcome = await printing(
    [...first, ...step('Done.'), done('Done.')],
    {},
    { onText: words => shown.push(words) },
  )
  expect(outcome).toEqual({ kind: 'reply', text })
  expect(shown.at(-1)).toBe(text)
  expect(shown.join()).not.toContain('Let me look.')
})

test.each([
  [{ type: 'system', subtype: 'init', apiKeySource: 'apiKeyHelper' }, 'is using an API key (apiKeyHelper)'],
  [
    { type: 'system', subtype: 'init', mcp_servers: [{ name: 'vellora', status: 'failed' }] },
    "could not reach Vellora's own tools",
  ],
  [done(' '), 'Claude finished without a reply.'],
])('%j ends the turn at once', async (line, words) => {
  expect(await printing([line, done('Too late.')])).toMatchObject({
    failure: { words: expect.stringContaining(words) },
  })
})

test.each<[Partial<Behaviour>, string, string | undefined]>([
  [{ claude: 'signed_out' }, 'Claude is not signed in on this Computer.', 'signed_out'],
  [{ claude: 'api_key' }, 'The message was not sent.', 'not_allowed'],
  [{ fault: { is: 'refused_model' } }, 'Claude Code did not accept Opus 5.5.', undefined],
  [{ fault: { is: 'limit' } }, "Claude stopped: You've hit your 5-hour limit", undefined],
])('%j is told in a sentence', async (behaviour, words, account) => {
  const { ask } = await standIn(behaviour)
  const failure = { words: expect.stringContaining(words), account }
  expect(await ask({ prompt: 'Hello', model: 'opus', signal })).toEqual({ kind: 'failed', failure })
})

test('a sign-in is trusted until a turn finds it gone', async () => {
  const detect = vi.fn(connected)
  const { ask, folder } = await standIn({}, { detect })
  await ask({ prompt: 'One', signal })
  setAiBehaviour(folder, { claude: 'signed_out' })
  expect(await ask({ prompt: 'Two', signal })).toMatchObject({ failure: { account: 'signed_out' } })
  expect(detect).toHaveBeenCalledTimes(1)
  await ask({ prompt: 'Three', signal })
  expect(detect).toHaveBeenCalledTimes(2)
})

test('a stopped turn keeps what was shown, and one that takes too long fails', async () => {
  const stop = new AbortController()
  const stopped = await printing(step(LONG), {}, { signal: stop.signal, onText: () => stop.abort() })
  expect(stopped).toEqual({ kind: 'stopped', text: LONG })
  expect(await printing([], { timeoutMs: 200 })).toMatchObject({
    failure: { words: 'Claude had not answered after 0.2 seconds, so Vellora stopped it.' },
  })
})

test("the clock stands while a card waits, and the reply carries the tools' notes", async () => {
  const notes = { shown: [], helpUnanswered: false, planning: { pageId: 'p1', pageName: 'Bakery' } }
  const folderOfRuns = join((await testAiStep()).root, 'agent-tools')
  const server = agentToolServer({ folder: folderOfRuns, answer: async () => ({ text: '', isError: false }) })
  onTestFinished(server.close)
  const { configFile } = await server.open()
  const run: TurnToolRun = {
    configFile,
    onWaiting: listener => listener(true),
    onShown: () => {},
    notes: () => notes,
    end: vi.fn(async () => {}),
  }
  const { ask, folder } = await standIn({}, { tools: { open: async () => run }, timeoutMs: 1 })
  expect(await ask({ prompt: 'Plan one', signal })).toMatchObject({ kind: 'reply', notes })
  expect(aiCalls(folder)[0]?.args).toContain(`--mcp-config=${configFile}`)
  expect(run.end).toHaveBeenCalledOnce()
})

test('only where Vellora asks what a new Pipeline will post may the agent say nothing', async () => {
  const run: TurnToolRun = {
    configFile: 'tools.json',
    onWaiting: () => {},
    onShown: () => {},
    notes: () => ({ shown: [], helpUnanswered: false, planning: { pageId: 'p1', pageName: 'Bakery' } }),
    end: async () => {},
  }
  const deps = { tools: { open: async () => run } }
  expect(await printing([done('')], deps)).toMatchObject({ kind: 'reply', text: '' })
  expect(await printing([done('')], deps, { planning: true })).toMatchObject({ kind: 'failed' })
})

test('a paused clock goes on with the time that was left', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const onOut = vi.fn()
  const clock = turnClock(600_000, onOut, Date.now)
  vi.advanceTimersByTime(599_000)
  clock.pause()
  vi.advanceTimersByTime(1_800_000)
  clock.resume()
  vi.advanceTimersByTime(999)
  expect(onOut).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(onOut).toHaveBeenCalledOnce()
})
