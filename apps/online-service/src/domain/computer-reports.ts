import { whyStepsAreOff } from '@vellora/records/accounts/ai-accounts.ts'
import type { AccountsReport, ReportedAiAccount } from '@vellora/records/accounts/computers.ts'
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

const NO_AI: readonly ReportedAiAccount['state'][] = ['signed_out', 'not_installed', 'not_allowed']

const LAST_SEEN = `SELECT * FROM computerReports WHERE timeZone IS NOT NULL
  AND computerId IN (SELECT id FROM computers WHERE personId = ?)
  ORDER BY (SELECT lastSeenAt FROM computers WHERE id = computerId) DESC LIMIT 1`

/** Where a person is: the time zone of the Computer that they used last. */
export function timeZoneOfPerson(store: Store, personId: string): string | undefined {
  return store.select(computerReports, LAST_SEEN, personId)[0]?.timeZone ?? undefined
}

/** Whether a Computer has said that it has no AI Account which could make Posts. */
export function lacksAi(store: Store, computerId: string): boolean {
  const ai = store.find(computerReports, { computerId })?.accounts.ai ?? []
  const makers = ai.filter(({ account }) => !whyStepsAreOff(account))
  return makers.length > 0 && makers.every(({ state }) => NO_AI.includes(state))
}
