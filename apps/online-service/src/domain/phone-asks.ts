import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import { COST_MAY_HAVE_CHANGED } from '@vellora/records/making/phone-starts.ts'
import { BEING_MADE_STATES, type PostState } from '@vellora/records/posts/post-states.ts'
import { json, type RowOf, table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'

/** An OK holds for the cost that was shown, so it does not wait for a Computer for long. */
const ASK_LASTS_MS = 15 * MINUTE_MS

/** A Computer's cost OK receipt as the phone shows it, worded by the Computer. */
export type PhoneReceipt = {
  readonly lines: readonly string[]
  /** What each tool costs in all. */
  readonly totals?: readonly string[]
  readonly canOk: boolean
  /** For a phone that speaks Hebrew. */
  readonly hebrew?: Pick<PhoneReceipt, 'lines' | 'totals'>
}

/** A person's ask, from their phone, that one of their Computers picks a Post up. */
export const phoneAsks = table('phoneAsks', {
  postId: 'text',
  personId: 'text',
  computerId: 'text',
  askedAt: 'text',
  receipt: json<PhoneReceipt | null>(),
  ok: 'yes',
  refused: 'text?',
  refusedHe: 'text?',
})
export type PhoneAsk = RowOf<typeof phoneAsks>

export const PHONE_ASK_TABLES = `
  CREATE TABLE phoneAsks (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    computerId TEXT NOT NULL REFERENCES computers (id) ON DELETE CASCADE,
    askedAt TEXT NOT NULL,
    receipt TEXT NOT NULL,
    ok INTEGER NOT NULL,
    refused TEXT,
    PRIMARY KEY (postId, personId)
  ) STRICT;
`

export const REFUSED_IN_HEBREW = 'ALTER TABLE phoneAsks ADD COLUMN refusedHe TEXT;'

/** A Post that the phone got made stays on it until it is made, or until its person has seen why it is not. */
const STAYS_WHILE: readonly PostState[] = [...BEING_MADE_STATES, 'failed', 'expired']

/** Whoever saw a cost, and comes back to it late, is told why its OK is gone. So is whoever said OK in vain. */
export function dropOldPhoneAsks({ store, now }: Service): void {
  const before = new Date(now() - ASK_LASTS_MS).toISOString()
  store.run(
    `UPDATE phoneAsks SET refused = ?, refusedHe = ?
      WHERE askedAt < ? AND receipt != 'null' AND refused IS NULL
        AND postId IN (SELECT id FROM posts WHERE state = 'unclaimed' AND since <= phoneAsks.askedAt)`,
    COST_MAY_HAVE_CHANGED,
    spokenIn('he', () => t(COST_MAY_HAVE_CHANGED)),
    before,
  )
  store.run(
    `DELETE FROM phoneAsks WHERE askedAt < ? AND postId NOT IN (
      SELECT id FROM posts WHERE deleted = 'null' AND (
        (state IN (SELECT value FROM json_each(?)) AND phoneAsks.ok)
        OR (state = 'unclaimed' AND phoneAsks.refused IS NOT NULL AND phoneAsks.receipt != 'null')
      )
    )`,
    before,
    JSON.stringify(STAYS_WHILE),
  )
}
