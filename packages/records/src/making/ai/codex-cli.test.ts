import { expect, test } from 'vitest'
import type { StepSchema } from '../../recipes/answer-schema.ts'
import {
  codexArguments,
  codexEnvironment,
  codexNeedsTheMaker,
  codexSandboxCheckArguments,
  codexSessionGone,
  codexUsageLimit,
  readCodexAnswer,
} from './codex-cli.ts'

const CALL = { schemaFile: '/t/schema.json', stepFolder: '/t/step', platform: 'linux' }

test('a call reads its step folder, and nothing else unasked', () => {
  expect(codexArguments({}, CALL)).toEqual([
    ...['exec', '--json', '--output-schema', '/t/schema.json'],
    ...['-c', 'default_permissions="vellora_step"'],
    ...['-c', 'permissions.vellora_step.filesystem={":minimal"="read", "/t/step"="read"}'],
    ...[
      '--skip-git-repo-check',
      '--ignore-user-config',
      '--ignore-rules',
      '-c',
      'web_search="disabled"',
      '-',
    ],
  ])
  const more = codexArguments({ model: 'gpt', effort: 'high' }, { ...CALL, platform: 'win32', resume: 'a1' })
  expect(more.slice(4, 6)).toEqual(['-c', 'windows.sandbox="elevated"'])
  expect(more.slice(-6)).toEqual(['--model=gpt', '-c', 'model_reasoning_effort="high"', 'resume', 'a1', '-'])
})

test('folders are written so that the table of what may be read stays whole', () => {
  const sandbox = { stepFolder: 'C:\\a "b"', readFolders: ['/p', '/p'], platform: 'darwin' }
  const given = codexSandboxCheckArguments(['ls', '-a'], sandbox)
  expect(given[4]).toBe(
    'permissions.vellora_step.filesystem={":minimal"="read", "C:\\\\a \\"b\\""="read", "/p"="read"}',
  )
  expect(given.slice(5)).toEqual(['-P', 'vellora_step', '-C', 'C:\\a "b"', '--', 'ls', '-a'])
})

test('Codex is given only the variables that it needs', () => {
  expect(codexEnvironment({ Path: '/bin', OPENAI_API_KEY: 'k', MY_SECRET: 's', HOME: undefined })).toEqual({
    Path: '/bin',
  })
})

const SCHEMA: StepSchema = {
  type: 'object',
  properties: { a: { type: 'string' }, b: { type: 'string' } },
  required: ['a'],
}
const ANSWER = { type: 'item.completed', item: { type: 'agent_message', text: '{"a":"1","b":null}' } }

test.each<[string, readonly object[], object]>([
  ['an answer', [ANSWER, { type: 'error', message: 'Busy' }], { ok: true, value: { a: '1' } }],
  ['nothing', [], { problems: ['Codex finished without an answer.'] }],
  [
    'an error',
    [{ type: 'error', message: 'Busy' }],
    { problems: ['Codex finished without an answer (Busy).'] },
  ],
  [
    'a turn that failed after its answer',
    [ANSWER, { type: 'turn.failed', error: { message: 'No luck' } }],
    { problems: ['Codex stopped: No luck'] },
  ],
  [
    'an empty answer',
    [ANSWER, { type: 'item.completed', item: { type: 'agent_message', text: '' } }],
    { problems: ["Codex answered, but not in the JSON form the step's schema asks for."] },
  ],
])('%s is read', (_, events, answer) => {
  const output = events.map(event => JSON.stringify(event)).join('\n')
  expect(readCodexAnswer(output, SCHEMA)).toMatchObject(answer)
})

test.each([
  ['No recorded session with this id was found', true],
  ['thread a1 not found', true],
  ['no session. A file was found', false],
])('whether a session is gone: %s', (words, isGone) => {
  expect(codexSessionGone(words)).toBe(isGone)
})

test('the words of a failed call say what it needs', () => {
  expect(codexNeedsTheMaker('Please re-run `codex login`', '')).toMatch(/^Sign in to Codex again/)
  expect(codexNeedsTheMaker('The model xy is not supported', '')).toMatch(/^Codex does not take the Model/)
  expect(codexNeedsTheMaker('It failed', '')).toBeUndefined()
  expect(codexUsageLimit('usage_limit_exceeded, try again in 1 hour', '', 0)).toEqual({ resetsAt: 3_600_000 })
  expect(codexUsageLimit('usage is fine', '', 0)).toBeUndefined()
})

test('a log line about the list of models does not turn a usage limit into a refused Model', () => {
  const message = "You've hit your usage limit. Try again in 1 hour."
  const output = JSON.stringify({ type: 'turn.failed', error: { message } })
  const words = `Codex stopped: ${message}\nERROR failed to refresh available models: 404 Not Found`
  expect(codexNeedsTheMaker(words, output)).toBeUndefined()
  expect(codexUsageLimit(words, output, 0)).toEqual({ resetsAt: 3_600_000 })
})
