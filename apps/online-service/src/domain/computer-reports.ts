import type { AccountsReport } from '@vellora/records/accounts/computers.ts'
import { json, table } from '../base/database.ts'

/** What each Computer said in its last heartbeat. */
export const computerReports = table('computerReports', {
  computerId: 'text',
  appVersion: 'text',
  accounts: json<AccountsReport>(),
})

export const COMPUTER_REPORT_TABLES = `
  CREATE TABLE computerReports (
    computerId TEXT PRIMARY KEY REFERENCES computers (id) ON DELETE CASCADE,
    appVersion TEXT NOT NULL,
    accounts TEXT NOT NULL
  ) STRICT;
`
