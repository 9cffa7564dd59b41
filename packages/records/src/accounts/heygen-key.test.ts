import { expect, test } from 'vitest'
import { DAY_MS, HOUR_MS } from '../core/calendar-days.ts'
import { addWords, spokenIn } from '../core/words.ts'
import {
  heygenExpiryWarning,
  heygenExpiryWords,
  heygenKeyExpiry,
  heygenPauseWhy,
  heygenRefusalWords,
  isHeygenExpiryLine,
  missingHeygenScopes,
  parseHeygenKey,
  readHeygenAccount,
  readHeygenKeyFacts,
} from './heygen-key.ts'
import { toolAccountStatus } from './tool-accounts.ts'

test.each([
  [' key\n', 'key'],
  ['\u200Ekey\u200F', 'key'],
  ['k'.repeat(512), 'k'.repeat(512)],
  ['k'.repeat(513), 'That is too long to be a HeyGen key. Paste only the key.'],
  ['two keys', 'A HeyGen key has no spaces in it. Paste only the key.'],
  ['bell\u0007', 'A HeyGen key has no spaces in it. Paste only the key.'],
  [' ', 'Paste your HeyGen key.'],
  [null, 'Paste your HeyGen key.'],
])('the pasted key %j gives %j', (pasted, expected) => {
  const parsed = parseHeygenKey(pasted)
  expect(parsed.ok ? parsed.value : parsed.problems[0]).toBe(expected)
})

test.each([
  [['*:*'], []],
  [['videos:write', 'avatars:write', 'voices:read', 'assets:write', '*:read'], []],
  [['account:write'], ['videos:write', 'avatars:read', 'voices:read', 'assets:write']],
])('a key that allows %j lacks %j', (granted, missing) => {
  expect(missingHeygenScopes(granted)).toEqual(missing)
})

test.each([
  [{ scopes: ['*:*'] }, { mode: 'full', expiresAt: null }],
  [
    { scopes: ['videos:write'], scope_mode: 'admin', expires_at: '2026-01-02T00:00:00+01:00' },
    { mode: 'custom', expiresAt: '2026-01-01T23:00:00.000Z' },
  ],
])("HeyGen's facts %j are read as %j", (data, facts) => {
  expect(readHeygenKeyFacts({ data })).toEqual({ ok: true, value: { scopes: data.scopes, ...facts } })
})

test.each([
  [{ billing_type: 'subscription', subscription: { plan: 'free' } }, { plan: 'free' }],
  [{ billing_type: 'subscription', subscription: { plan: 'gold' } }, {}],
  [{ billing_type: 'wallet', wallet: { currency: 'eur', remaining_balance: 3 } }, { plan: 'paid' }],
  [
    { billing_type: 'wallet', wallet: { currency: 'usd', remaining_balance: 0 } },
    { plan: 'paid', balanceUsd: 0 },
  ],
])('the account %j is read as %j', (data, account) => {
  expect(readHeygenAccount({ data })).toEqual(account)
})

test.each([
  [0, 'ended', 0],
  [36 * HOUR_MS, 'soon', 2],
  [7 * DAY_MS, 'soon', 7],
  [7 * DAY_MS + 1, 'fine', 8],
])('a key that ends in %i ms is %s', (left, state, days) => {
  const now = Date.parse('2025-03-01T12:00:00Z')
  expect(heygenKeyExpiry(new Date(now + left).toISOString(), now)).toEqual({ state, days })
})

test('a stored expiry warning is said again in the language of the window', () => {
  addWords('he', {
    'Your HeyGen key expires {inDays}. Make a new key in HeyGen and use Change key on Connections before then, or Posts that use HeyGen will wait.':
      'מפתח HeyGen יפוג {inDays}.',
    'in {days} days': 'בעוד {days} ימים',
  })
  const stored = heygenExpiryWarning(3)
  expect(heygenExpiryWords(stored)).toBe(stored)
  spokenIn('he', () => {
    expect(heygenExpiryWords(stored)).toBe('מפתח HeyGen יפוג בעוד 3 ימים.')
    expect([heygenExpiryWords(stored), 'אחר'].map(isHeygenExpiryLine)).toEqual([true, false])
  })
})

test('a step that waits for a key says why', () => {
  expect(heygenPauseWhy('', true)).toBe(
    'There is no HeyGen key on this computer. Add a new HeyGen key on Connections: making carries on by itself.',
  )
  expect(heygenPauseWhy('Presenter', false)).toBe(
    'Presenter needs HeyGen, but HeyGen is not accepting the HeyGen key on this computer. Add a new HeyGen key on Connections: making carries on by itself.',
  )
})

test('a refused key names what it lacks', () => {
  expect(heygenRefusalWords({ why: 'missing_scopes', missing: ['videos:write', 'voices:read'] })).toMatch(
    /^This key does not allow videos:write and voices:read\./,
  )
})

test.each([
  [{ signIn: 'usable', balance: 0, plan: 'pro' }, { state: 'out_of_credits' }],
  [{ signIn: 'none', closed: true }, { state: 'closed' }],
  [{ signIn: 'ended', balance: 3 }, { state: 'sign_in_ended' }],
  [
    { signIn: 'usable', plan: 'pro' },
    { state: 'connected', plan: 'pro' },
  ],
] as const)('a Tool Account with %j stands as %j', (found, status) => {
  expect(toolAccountStatus(found)).toEqual(status)
})
