/*
 * Checks the report a Computer gives of its accounts, and the two lists of Computers read from the
 * online service's answer. The tables start from a valid entry and change a field or two, so a
 * problem can be traced to that change.
 */
import { expect, test } from 'vitest'
import { checkAccounts, readOwnComputers, readPageComputers } from './computers.ts'

const CLAUDE = { account: 'claude', state: 'connected', default: true, model: 'opus', effort: 'high' }
const COMPUTER = {
  id: 'c1',
  userId: 'u1',
  name: 'Studio',
  lastSeenAt: null,
  appVersion: '1.2.0',
  accounts: null,
  making: true,
  isThis: true,
}

test('a report is kept clean', () => {
  // The key emoji takes two UTF-16 units, the 400th and 401st. A plain cut at 400 would leave half
  // of it, so the expected reason stops at 399 letters.
  const reason = `${'r'.repeat(399)}🔑 and more`
  const report = {
    ai: [{ ...CLAUDE, state: 'not_allowed', reason, extra: 1 }],
    tools: [
      { tool: 'heygen', state: 'connected', keyExpiresAt: '2026-03-01T00:00:00+02:00' },
      { tool: 'canva', state: 'connected', keyExpiresAt: '2026-03-01T00:00:00+02:00' },
    ],
  }
  // `extra` is gone, and midnight at +02:00 has become 22:00 UTC on the day before. The same end
  // date is dropped for canva.
  expect(checkAccounts(report)).toEqual({
    ok: true,
    value: {
      ai: [{ ...CLAUDE, state: 'not_allowed', reason: 'r'.repeat(399) }],
      tools: [
        { tool: 'heygen', state: 'connected', keyExpiresAt: '2026-02-28T22:00:00.000Z' },
        { tool: 'canva', state: 'connected' },
      ],
    },
  })
})

// In the row with four AI entries, the first is refused and so does not count as a claude already
// seen. The second is accepted, the third is its duplicate, and the one accepted entry is the
// default, so no default problem is added.
test.each([
  [{ ai: [], tools: [] }, []],
  [null, ['`ai` is not a list of AI Accounts.', '`tools` is not a list of Tool Accounts.']],
  [
    { ai: [CLAUDE, { ...CLAUDE, account: 'codex' }], tools: [] },
    ['The AI Accounts do not point at exactly one default.'],
  ],
  [
    { ai: [{ ...CLAUDE, model: '--help' }, CLAUDE, CLAUDE, 7], tools: [{ tool: 'canva', state: 'closed' }] },
    [
      'AI Account 1 (claude) has no Model that can be given to its CLI.',
      'AI Account 3 names claude twice.',
      'AI Account 4 is not claude or codex.',
      'Tool Account 1 (canva) has a state Vellora does not know.',
    ],
  ],
  [
    { ai: [{ ...CLAUDE, state: 'not_allowed', reason: ' ' }], tools: [] },
    ['AI Account 1 (claude) is not allowed and gives no reason.'],
  ],
])('the report %j has the problems %j', (report, problems) => {
  const checked = checkAccounts(report)
  expect(checked.ok ? [] : checked.problems).toEqual(problems)
})

// The last row also marks two Computers as the person's own, yet only the unreadable third is
// reported: marks are counted after the whole list has been read.
test.each([
  [[COMPUTER, { ...COMPUTER, id: 'c2', isThis: false }], undefined],
  [
    [COMPUTER, { ...COMPUTER, id: 'c2' }],
    ["The online service's answer points at more than one Computer as the person's own."],
  ],
  [
    [COMPUTER, COMPUTER, { ...COMPUTER, accounts: {} }],
    ["Computer 3 in the online service's answer is not a Computer of a Member of the Page."],
  ],
])("a Page's Computers are read whole or not at all (%#)", (computers, problems) => {
  expect(readPageComputers({ computers })).toEqual(
    problems ? { ok: false, problems } : { ok: true, value: computers },
  )
})

test("the person's own Computers come with what is shown of them", () => {
  const own = { id: 'c1', name: 'Studio', lastSeenAt: '2025-03-01T12:00:00Z' }
  // `secret` is dropped, and the time keeps the form it came in.
  expect(readOwnComputers({ computers: [{ ...own, secret: 1 }] })).toEqual({ ok: true, value: [own] })
  // Two bad entries still give a single sentence.
  expect(readOwnComputers({ computers: [{ ...own, name: ' ' }, {}] })).toEqual({
    ok: false,
    problems: ["The online service's answer is not the list of your computers."],
  })
})
