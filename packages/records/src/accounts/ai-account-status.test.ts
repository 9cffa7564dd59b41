/*
 * Runs readAiAccountStatus on sample tool output and compares the whole status: Claude Code's JSON
 * arrives on stdout, Codex's plain sentence on stderr. Refusals and failed checks are matched by a
 * fragment of their reason, which is read through its getter during the comparison.
 */
import { expect, test } from 'vitest'
import { readAiAccountStatus } from './ai-account-status.ts'

const because = (state: string, words: string) => ({ state, reason: expect.stringContaining(words) })

test.each([
  [
    '{"loggedIn":true,"authMethod":"claude.ai","email":null,"subscriptionType":" max "}',
    { state: 'connected', plan: 'Max' },
  ],
  ['{"loggedIn":false}', { state: 'signed_out' }],
  ['{"loggedIn":true,"authMethod":"third_party"}', because('not_allowed', 'with a cloud account,')],
  ['{"loggedIn":true,"authMethod":"toString"}', because('not_allowed', 'does not know (toString)')],
  ['{"loggedIn":true}', because('not_allowed', 'does not know (none named)')],
  ['unknown command', because('could_not_check', 'signed in (it said: unknown command).')],
  ['', because('could_not_check', 'whether it is signed in.')],
])('Claude Code prints %s', (stdout, status) => {
  // `ok` is false even for the connected row, which pins that the exit code plays no part for
  // Claude.
  expect(readAiAccountStatus('claude', { ok: false, stdout, stderr: '' })).toEqual(status)
})

// The long row holds 304 characters and the quote keeps the last 300, so "lost" has to disappear.
test.each([
  [true, 'Logged in using ChatGPT', { state: 'connected' }],
  [true, 'Logged in using an API key - sk-***', because('not_allowed', 'an API key')],
  [false, 'Not logged in', { state: 'signed_out' }],
  [false, `lost${'x'.repeat(300)}`, because('could_not_check', `(it said: ${'x'.repeat(300)}).`)],
])('Codex ends well: %s, saying %s', (ok, stderr, status) => {
  expect(readAiAccountStatus('codex', { ok, stdout: '', stderr })).toEqual(status)
})
