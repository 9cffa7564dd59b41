import type { AccountsReport } from '@vellora/records/accounts/computers.ts'
import { json, type Store, table } from '../base/database.ts'

/** What each Computer said in its last heartbeat. */
export const computerReports = table('computerReports', {
  computerId: 'text',
  appVersion: 'text',
  accounts: json<AccountsReport>(),
  timeZone: 'text?',
})

export const COMPUTER_REPORT_TABLES = `
  CREATE TABLE computerReports (
    computerId TEXT PRIMARY KEY REFERENCES computers (id) ON DELETE CASCADE,
    appVersion TEXT NOT NULL,
    accounts TEXT NOT NULL
  ) STRICT;
`

export const COMPUTER_TIME_ZONES = 'ALTER TABLE computerReports ADD COLUMN timeZone TEXT;'

const LAST_SEEN = `SELECT * FROM computerReports WHERE timeZone IS NOT NULL
  AND computerId IN (SELECT id FROM computers WHERE personId = ?)
  ORDER BY (SELECT lastSeenAt FROM computers WHERE id = computerId) DESC LIMIT 1`

/** Where a person is: the time zone of the Computer that they used last. */
export function timeZoneOfPerson(store: Store, personId: string): string | undefined {
  return store.select(computerReports, LAST_SEEN, personId)[0]?.timeZone ?? undefined
}
