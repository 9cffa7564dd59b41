import { ownValue } from '@vellora/records/core/own-value.ts'
import type { RecordsByUser } from '@vellora/records/people/records-by-user.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { JsonFile } from '../files/json-file.ts'
import type { SessionKeeper } from '../session/session-keeper.ts'

export type PerUserKeeperDeps<Kept> = {
  readonly session: Pick<SessionKeeper, 'state'>
  /** No other keeper may write the same file. */
  readonly store: JsonFile
  readonly logger?: WarningLog
  /** Names the record at the start of log lines: "The guides' record". */
  readonly what: string
  readonly parseAll: (stored: unknown) => RecordsByUser<Kept>
  readonly withKept: (records: RecordsByUser<Kept>, userId: string, kept: Kept) => RecordsByUser<Kept>
}

/** A small record for each person who signs in on this Computer. Neither operation ever rejects. */
export type PerUserKeeper<Kept> = {
  /** The signed-in person's record. */
  readonly read: () => Promise<Kept | undefined>
  readonly keep: (kept: Kept) => Promise<void>
}

export function createPerUserKeeper<Kept>({
  session,
  store,
  logger,
  what,
  parseAll,
  withKept,
}: PerUserKeeperDeps<Kept>): PerUserKeeper<Kept> {
  const { warn } = createWarnings(logger)
  const inTurn = createSerialQueue()

  function signedInUser(): string | undefined {
    const state = session.state()
    return state.phase === 'signed_in' ? state.user.id : undefined
  }

  async function readAll(troubleWords: string): Promise<RecordsByUser<Kept> | undefined> {
    try {
      return parseAll(await store.read(warn))
    } catch (error) {
      warn(`${what} ${troubleWords}${codeOf(error)}.`)
      return undefined
    }
  }

  async function read(): Promise<Kept | undefined> {
    const userId = signedInUser()
    if (userId === undefined) return undefined
    const records = await inTurn(() => readAll('could not be read'))
    return ownValue(records, userId)
  }

  async function keep(kept: Kept): Promise<void> {
    const userId = signedInUser()
    if (userId === undefined) return
    await inTurn(async () => {
      const records = await readAll('was not kept: the file could not be read')
      if (!records) return
      await store.write(withKept(records, userId, kept)).catch((error: unknown) => {
        warn(`${what} could not be kept${codeOf(error)}.`)
      })
    })
  }

  return { read, keep }
}

/** An error's code as a suffix for a message, " (EACCES)", or an empty string. */
export function codeOf(error: unknown): string {
  return error instanceof Error && 'code' in error && typeof error.code === 'string' ? ` (${error.code})` : ''
}
