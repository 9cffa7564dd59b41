import { type NotNowRecord, parseNotNow, withNotNow } from '@vellora/records/people/not-now.ts'
import { parseRecordsByUser, withUserRecord } from '@vellora/records/people/records-by-user.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createPerUserKeeper, type PerUserKeeperDeps } from './per-user-keeper.ts'

type NotNowKeeperDeps = Pick<PerUserKeeperDeps<NotNowRecord>, 'session' | 'store' | 'logger'>

/** What the signed-in person answered once and is not asked again, by Page or by Pipeline. */
export type NotNowKeeper = {
  readonly read: () => Promise<NotNowRecord>
  /** Adds an answer, and returns the whole record. Anything but two short texts changes nothing. */
  readonly say: (id: unknown, answer: unknown) => Promise<NotNowRecord>
}

export function createNotNowKeeper(deps: NotNowKeeperDeps & { readonly what: string }): NotNowKeeper {
  const keeper = createPerUserKeeper<NotNowRecord>({
    ...deps,
    parseAll: stored => parseRecordsByUser(stored, parseNotNow),
    withKept: withUserRecord,
  })
  const inTurn = createSerialQueue()
  const current = async () => (await keeper.read()) ?? {}

  return {
    read: () => inTurn(current),
    say: (id, answer) =>
      inTurn(async () => {
        const before = await current()
        if (typeof id !== 'string' || typeof answer !== 'string') return before
        const after = withNotNow(before, id, answer)
        if (after !== before) await keeper.keep(after)
        return after
      }),
  }
}

export function createOfferKeeper(deps: NotNowKeeperDeps): NotNowKeeper {
  return createNotNowKeeper({ ...deps, what: 'The switch offers already answered' })
}

export function createTipsKeeper(deps: NotNowKeeperDeps): NotNowKeeper {
  return createNotNowKeeper({ ...deps, what: 'The tips already answered' })
}
