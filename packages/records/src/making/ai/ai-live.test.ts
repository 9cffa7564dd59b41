/*
 * Checks how streamed output of a coding agent turns into a live state, and that state into the
 * words of a step's progress. Each reader keeps its state and its unfinished line between pushes,
 * so the order of pushes within a test matters. Where nothing should change, the tests use `toBe`,
 * because the reader must then return the same record, not just an equal one.
 */
import { expect, test } from 'vitest'
import { aiLiveProgress, createAiLiveReader } from './ai-live.ts'

const RETRY = { type: 'system', subtype: 'api_retry', attempt: 2, max_retries: 10, retry_delay_ms: 30_000 }
const WORKING = {
  note: 'Claude is working',
  slowNote: 'Claude is still working, longer than usual',
}

function line(event: object): string {
  return `${JSON.stringify(event)}\n`
}

test('Claude is busy until its main agent goes on', () => {
  const reader = createAiLiveReader('claude')
  const start = reader.push(line({ type: 'assistant' }))
  expect(aiLiveProgress('Claude', start)).toEqual(WORKING)
  // An attempt below 1 is no retry, so the state stays as it was.
  expect(reader.push(line({ ...RETRY, attempt: 0 }))).toBe(start)

  // An event cut in two counts only once its newline has come.
  const [half, otherHalf] = [line(RETRY).slice(0, 20), line(RETRY).slice(20)]
  expect(reader.push(half)).toBe(start)
  const busy = reader.push(otherHalf)
  expect(aiLiveProgress('Claude', busy)).toEqual({ note: 'Claude is busy, trying again in 30 s' })
  expect(reader.push(line({ type: 'assistant', parent_tool_use_id: 'helper' }))).toBe(busy)
  // A repeated retry makes a new record, even with equal numbers.
  expect(reader.push(line(RETRY))).not.toBe(busy)
  expect(aiLiveProgress('Claude', reader.push(line({ type: 'assistant' })))).toEqual(WORKING)
})

test('Codex is busy while it connects again', () => {
  const reader = createAiLiveReader('codex')
  const start = reader.push(line({ type: 'error', message: 'No luck' }))
  expect(start).toEqual({})
  const busy = reader.push(line({ type: 'error', message: 'Reconnecting... 2/5' }))
  expect(busy).toEqual({ retry: { attempt: 2, of: 5 } })
  expect(aiLiveProgress('Codex', busy)).toEqual({ note: 'Codex is busy, trying again' })
  expect(reader.push(line({ type: 'item.started', item: { type: 'reasoning' } }))).toBe(busy)
  expect(reader.push(line({ type: 'item.started', item: { id: '1', type: 'reasoning' } }))).toEqual({})
})

// Waits are rounded up: 500 ms is said as 1 s, and 90,000 ms, or 1.5 minutes, as 2 min.
test.each([
  [0, 'Claude is busy, trying again'],
  [500, 'Claude is busy, trying again in 1 s'],
  [89_999, 'Claude is busy, trying again in 90 s'],
  [90_000, 'Claude is busy, trying again in 2 min'],
])('a wait of %i ms is said: %s', (inMs, note) => {
  expect(aiLiveProgress('Claude', { retry: { attempt: 1, of: 2, inMs } })).toEqual({ note })
})

test('a line too long to be an event is thrown away', () => {
  const reader = createAiLiveReader('claude')
  // With this many spaces the line is exactly 1,000,000 characters long, the most that is still
  // read.
  const spaces = 1_000_000 - JSON.stringify(RETRY).length
  expect(reader.push(`${' '.repeat(spaces + 1)}${line(RETRY)}`)).toEqual({})
  expect(reader.push(`${' '.repeat(1_000_001)}`)).toEqual({})
  expect(reader.push(`${' '.repeat(spaces)}${line(RETRY)}`)).toHaveProperty('retry')
})
