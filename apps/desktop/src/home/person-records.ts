import {
  type GuideRecord,
  parseGuideRecord,
  parseGuideRecords,
  withGuideRecord,
} from '@vellora/records/help/guides/guide-record.ts'
import {
  parseBellSeen,
  parseBellSeenRecords,
  withBellSeen,
} from '@vellora/records/notifications/bell-seen.ts'
import {
  type FirstRun,
  parseFirstRun,
  parseFirstRuns,
  withFirstRun,
} from '@vellora/records/people/first-run.ts'
import {
  type PageScope,
  parsePageChoices,
  parsePageScope,
  withPageChoice,
} from '@vellora/records/people/page-choices.ts'
import { createPerUserKeeper, type PerUserKeeperDeps } from '../keepers/per-user-keeper.ts'

// What the window remembers for a person on this Computer. It may send anything: only a valid record is kept.

export type PersonRecordDeps = Pick<PerUserKeeperDeps<never>, 'session' | 'store' | 'logger'>

export type PersonRecord<Kept> = {
  readonly read: () => Promise<Kept | undefined>
  /** Replaces the person's whole record; does nothing with an invalid one. */
  readonly keep: (sent: unknown) => Promise<void>
}

/** How far the person got in the first run. */
export function createFirstRunKeeper(deps: PersonRecordDeps): PersonRecord<FirstRun> {
  return personRecord(
    { ...deps, what: "The first run's progress", parseAll: parseFirstRuns, withKept: withFirstRun },
    parseFirstRun,
  )
}

/** The bell entries that the person has seen on this Computer. */
export function createBellSeenKeeper(deps: PersonRecordDeps) {
  const { read, keep } = personRecord(
    { ...deps, what: "The bell's seen list", parseAll: parseBellSeenRecords, withKept: withBellSeen },
    parseBellSeen,
  )
  return { read: async () => (await read()) ?? [], keep }
}

/** The guides that have opened for the person, and whether they open by themselves. */
export function createGuidesKeeper(deps: PersonRecordDeps): PersonRecord<GuideRecord> {
  return personRecord(
    { ...deps, what: "The guides' record", parseAll: parseGuideRecords, withKept: withGuideRecord },
    parseGuideRecord,
  )
}

/** What the Page switcher showed last. */
export function createPageChoiceKeeper(deps: PersonRecordDeps) {
  const { read, keep } = personRecord<PageScope>(
    { ...deps, what: "The Page switcher's choice", parseAll: parsePageChoices, withKept: withPageChoice },
    parsePageScope,
  )
  return { read, remember: keep }
}

function personRecord<Kept>(
  deps: PerUserKeeperDeps<Kept>,
  parse: (sent: unknown) => Kept | undefined,
): PersonRecord<Kept> {
  const keeper = createPerUserKeeper(deps)
  return {
    read: keeper.read,
    async keep(sent) {
      const kept = parse(sent)
      if (kept !== undefined) await keeper.keep(kept)
    },
  }
}
