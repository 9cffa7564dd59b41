/*
 * Checks which account a stop's words point to: without a tool's hint or name, "401 Unauthorized"
 * points to none.
 */
import { expect, test } from 'vitest'
import { aiAccountSignedOutIn } from './ai-signed-out.ts'

test.each([
  ['It failed. Sign in to Codex again ("codex login") and make again.', 'codex'],
  ['Claude stopped: Not logged in', 'claude'],
  ['Codex stopped: 401 Unauthorized', 'codex'],
  ['401 Unauthorized', undefined],
])('%s', (words, account) => {
  expect(aiAccountSignedOutIn(words)).toBe(account)
})
