/*
 * Checks both ends of a call to Claude Code: the arguments and environment it starts with, and
 * what is read from its output afterwards. The output gives the answer, the session to carry on
 * and the usage limit, while the words of a stop tell whether the Maker has to act. Events are
 * built as objects and written as lines, with other text in between.
 */
import { expect, test } from 'vitest'
import {
  claudeArguments,
  claudeEnvironment,
  claudeNeedsTheMaker,
  claudeSessionId,
  claudeUsageLimit,
  readClaudeAnswer,
} from './claude-cli.ts'

/**
 * Months count from zero, so this is 31 December 2024, one day before the reset that the limit
 * event below names.
 */
const NOW = Date.UTC(2024, 11, 31)

/**
 * Lines end in a carriage return and have a line that is no JSON between them, so reading must
 * cope with both.
 */
function outputOf(...events: readonly object[]): string {
  return events.map(event => `${JSON.stringify(event)}\r\n`).join('not an event\n')
}

test('a call may read only what its step needs', () => {
  const schema = { type: 'object' } as const
  const usual = [
    ...['--output-format', 'stream-json', '--verbose', '--json-schema', '{"type":"object"}'],
    ...['--tools', 'Read', '--strict-mcp-config', '--restricted'],
  ]
  expect(claudeArguments({ schema })).toEqual(['-p', ...usual])
  expect(
    claudeArguments({ schema, model: 'opus', effort: 'high' }, { resume: 'a-1', readFolders: ['/p q'] }),
  ).toEqual(['-p', '--resume=a-1', ...usual, '--add-dir=/p q', '--model=opus', '--effort=high'])
  // A session name that starts with a dash could pass for an option, so the call starts without
  // `--resume`.
  expect(claudeArguments({ schema }, { resume: '--add-dir=/' })).toEqual(['-p', ...usual])
})

test("a schema's draft is left out, since the tool will not start on a newer one", () => {
  const schema = { $schema: 'https://json-schema.org/draft/2020-12/schema', type: 'object' } as const
  expect(claudeArguments({ schema })).toContain('{"type":"object"}')
})

// Names are compared without regard to case, yet `Path` keeps its spelling. A variable without a
// value is dropped.
test('a call is never billed to a key or a cloud account, however its variable is written', () => {
  const environment = {
    Anthropic_Api_Key: 'k',
    CLAUDE_CODE_USE_MANTLE: '1',
    CLAUDE_CODE_USE_ANTHROPIC_AWS: '1',
    Path: '/bin',
    EMPTY: undefined,
  }
  expect(claudeEnvironment(environment)).toEqual({ Path: '/bin' })
})

// The last result decides, so a refusal undoes the answer before it. The subtype `{ toString: 1 }`
// can't be turned into a string the usual way, which would throw, so its JSON is expected in the
// message.
test.each<[string, readonly object[], unknown]>([
  ['nothing', [], 'Claude finished without an answer.'],
  [
    'a refusal after an answer',
    [
      { type: 'result', subtype: 'success', structured_output: 1 },
      { type: 'result', subtype: 'success', is_error: true, result: '' },
    ],
    'Claude stopped: success',
  ],
  ['a stop without words', [{ type: 'result', subtype: { toString: 1 } }], 'Claude stopped: {"toString":1}'],
  [
    'words only',
    [{ type: 'result', subtype: 'success', result: 'Done' }],
    "Claude answered, but not in the structured form the step's schema asks for.",
  ],
])('from %s no answer is read', (_, events, problem) => {
  expect(readClaudeAnswer(outputOf(...events))).toMatchObject({ ok: false, problems: [problem] })
})

// A null answer differs from a missing one, and an event after the result does not undo it.
test('an answer may be null', () => {
  const output = outputOf({ type: 'result', subtype: 'success', structured_output: null }, { type: 'system' })
  expect(readClaudeAnswer(output)).toEqual({ ok: true, value: null })
})

// Neither `-c` nor the empty text is a valid session name, so `b` remains the last.
test('the session to carry on is the last that is named', () => {
  const ids = ['a', 'b', '-c', '']
  expect(claudeSessionId(outputOf(...ids.map(id => ({ session_id: id }))))).toBe('b')
})

// Words about both sign-in and the model ask for the sign-in. Where `start` is undefined, the
// whole result must be undefined too.
test.each([
  ['Please run /login. The model was not found', 'Sign in to Claude Code again'],
  ['OAuth token has expired', 'Sign in to Claude Code again'],
  ['The model xy may not exist', 'Claude Code does not take the Model'],
  ['The model answered. The file was not found', undefined],
])('%s', (words, start) => {
  expect(claudeNeedsTheMaker(words)?.slice(0, start?.length)).toBe(start)
})

// The event's time counts only when its status is `rejected`, and then goes before the hour named
// in the words. An empty record means that a limit was hit without a known reset, while undefined
// means no limit at all.
test.each<[string, string, string, object | undefined]>([
  ['the time of its refusal', '', 'rejected', { resetsAt: Date.UTC(2025, 0, 1) }],
  [
    'the exact time before that of its words',
    'retry in 1 hour',
    'rejected',
    { resetsAt: Date.UTC(2025, 0, 1) },
  ],
  ['the time that its words name', 'Out of usage, retry in 1 hour', 'allowed', { resetsAt: NOW + 3_600_000 }],
  ['no time', "You've hit your weekly Opus limit", 'allowed_warning', {}],
  ['no limit', 'It failed', 'allowed_warning', undefined],
])('a call that ended gives %s', (_, words, status, limit) => {
  const event = { type: 'rate_limit_event', rate_limit_info: { status, resetsAt: 1_735_689_600 } }
  expect(claudeUsageLimit(words, outputOf(event), NOW)).toEqual(limit)
})
