/*
 * Checks how the reports of both tools become the use of one call, how calls are added up for a
 * step, and how the stored sum is read back. Claude's last result replaces the earlier ones, while
 * Codex's turns are added together. Counts that are not whole numbers from 0 up are read as 0 in a
 * report, but make a stored use unreadable.
 */
import { expect, test } from 'vitest'
import { addAiUse, readAiUse, readClaudeUse, readCodexUse } from './ai-use.ts'

const NO_TOKENS = { input: 0, output: 0, cacheRead: 0, cacheWrite: 0 }

function outputOf(...events: readonly object[]): string {
  return events.map(event => JSON.stringify(event)).join('\n')
}

test('the last that Claude Code says of a call counts', () => {
  const limit = (info: object) => ({ type: 'rate_limit_event', rate_limit_info: info })
  const output = outputOf(
    { type: 'result', usage: { input_tokens: 9, cache_read_input_tokens: 9 }, duration_ms: 9 },
    limit({ status: 'allowed', rateLimitType: 'five_hour', resetsAt: 1_735_689_600, utilization: 0.42 }),
    limit({ status: '' }),
    { type: 'result', usage: { input_tokens: 2.5, output_tokens: 7 }, duration_ms: 1234.5 },
  )
  // The first result's tokens are replaced as a whole, so its 9 cached ones are gone. The notice
  // with an empty status is passed over and the earlier one stays.
  expect(readClaudeUse(output)).toEqual({
    tokens: { ...NO_TOKENS, output: 7 },
    workedMs: 1235,
    limit: { status: 'allowed', window: 'five_hour', resetsAt: '2025-01-01T00:00:00.000Z', used: 0.42 },
  })
  // A reset that no date can hold and a share above 1 are left out, but the notice itself is kept.
  const odd = outputOf(limit({ status: 'allowed', resetsAt: 1e300, utilization: 1.2 }), { type: 'result' })
  expect(readClaudeUse(odd)).toEqual({ tokens: NO_TOKENS, limit: { status: 'allowed' } })
})

test('the turns of Codex are added up, without what came from the cache', () => {
  const turn = (input: number, cached: number) => ({
    type: 'turn.completed',
    usage: { input_tokens: input, cached_input_tokens: cached, output_tokens: 50 },
  })
  // The input is 200 + 200 + 0, since a turn with more cached than input tokens counts as 0, not
  // -1.
  expect(readCodexUse(outputOf(turn(1000, 800), turn(1000, 800), turn(1, 2)))).toEqual({
    tokens: { input: 400, output: 150, cacheRead: 1602, cacheWrite: 0 },
  })
})

test('a call adds its own time, else the measured one, and keeps the last notice', () => {
  const limit = { status: 'allowed' }
  const first = addAiUse(undefined, { tokens: { ...NO_TOKENS, input: 1 }, limit }, 12_345.6)
  expect(first).toEqual({ calls: 1, tokens: { ...NO_TOKENS, input: 1 }, workedMs: 12_346, limit })
  // The call names its own 9000 ms, so the measured 15,000 is not used: 12,346 + 9000 = 21,346.
  const second = addAiUse(first, { tokens: { ...NO_TOKENS, input: 2 }, workedMs: 9000 }, 15_000)
  expect(second).toEqual({ calls: 2, tokens: { ...NO_TOKENS, input: 3 }, workedMs: 21_346, limit })
  expect(readAiUse(JSON.parse(JSON.stringify(second)))).toEqual(second)
})

// A bad limit costs only the limit, while a bad count or missing tokens cost the whole use.
test.each([
  [{ calls: -1 }, undefined],
  [{ tokens: undefined }, undefined],
  [{ tokens: { ...NO_TOKENS, input: 1.5 } }, undefined],
  [{ limit: { status: 1 } }, { calls: 1, tokens: NO_TOKENS, workedMs: 0 }],
])('a stored use with %o reads as %o', (stored, use) => {
  expect(readAiUse({ calls: 1, tokens: NO_TOKENS, workedMs: 0, ...stored })).toEqual(use)
})
