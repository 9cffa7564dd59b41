/*
 * Serves the Add-ons catalogue from the online service, with a copy in a JSON file to fall back
 * on. Fetches go through `open`, which callers share while one is running; a good answer is
 * written to the store, and a failed one leads to the stored copy with the reason in `why`. After
 * `start`, session changes switch a repeated check on and off, by default hourly, and it fetches
 * only when the copy is a day old. `stop` is final: a later `start` or `refresh` does nothing.
 */
import { type CatalogueView, readAddonCatalogue } from '@vellora/records/addons/addon-entry.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { isRecord, isTime } from '@vellora/records/core/parsed.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import type { Remove } from '../base/listeners.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { JsonFile } from '../files/json-file.ts'
import type { Updater } from '../runtime/runtime.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { unforeseenSentence } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SessionKeeper } from '../session/session-keeper.ts'
import { type AddonsSource, READ_ADDONS } from './addons-source.ts'
import { withTrustedDownload } from './trusted-download.ts'

export type CatalogueKeeperDeps = {
  readonly source: AddonsSource
  readonly store: JsonFile
  readonly session: Pick<SessionKeeper, 'state' | 'onChange'>
  readonly isSigned: Updater['isSigned']
  readonly logger?: WarningLog
  readonly now?: () => number
  readonly staleAfterMs?: number
  readonly checkEveryMs?: number
}

/** This Computer's copy of the Add-ons catalogue, kept fresh while somebody is signed in. */
export type CatalogueKeeper = {
  /** Fetches the catalogue, and falls back on the copy. Rejects only when there is neither. */
  readonly open: () => Promise<CatalogueView>
  /** Never asks the online service. */
  readonly copy: () => Promise<CatalogueView | null>
  /** Fetches when the copy is older than `maxAgeMs`, and waits for that at most `waitMs`. Never rejects. */
  readonly refresh: (limits: { readonly maxAgeMs: number; readonly waitMs: number }) => Promise<void>
  readonly start: () => void
  readonly stop: () => void
}

const NO_ADDONS = 'The online service sent no Add-ons at all, so Vellora kept the ones it had.'

export function createCatalogueKeeper(deps: CatalogueKeeperDeps): CatalogueKeeper {
  const { source, store, session, now = Date.now, staleAfterMs = 24 * HOUR_MS, checkEveryMs = HOUR_MS } = deps
  const { warn } = createWarnings(deps.logger)
  let fetching: Promise<CatalogueView> | undefined
  // The failure logged last, so that the same one, met again at every check, is logged once. A
  // good fetch clears it.
  let lastLogged: string | undefined
  // Minus infinity lets the first `refresh` through, since the time since the last one is then
  // longer than any limit.
  let lastRefreshAt = Number.NEGATIVE_INFINITY
  let unsubscribe: Remove | undefined
  let timer: NodeJS.Timeout | undefined
  let isActive = false
  let isStopped = false

  async function copy(): Promise<CatalogueView | null> {
    try {
      const kept = readCopy(await store.read())
      return kept && trusted(kept)
    } catch (error) {
      warn(`The Add-ons copy could not be read: ${describeFailure(error)}`)
      return null
    }
  }

  /** Judged at each reading, since a newer Vellora knows more Add-ons than the one that kept the copy. */
  function trusted(view: CatalogueView): CatalogueView {
    return { ...view, entries: view.entries.map(entry => withTrustedDownload(entry, deps.isSigned)) }
  }

  function open(): Promise<CatalogueView> {
    // The fallback is part of the shared promise, so callers who join a running fetch also share
    // its copy or its rejection. Once it settles the field is emptied, and the next call fetches
    // anew.
    fetching ??= fetchAndKeep()
      .catch(fallBack)
      .finally(() => {
        fetching = undefined
      })
    return fetching
  }

  async function fetchAndKeep(): Promise<CatalogueView> {
    const { entries, updatedAt, skipped, problems } = await source.read()
    if (skipped > 0) {
      warn(
        `${skipped} Add-ons from the online service were left out because this version of Vellora cannot read them: ${problems.slice(0, 3).join(' ')}`,
      )
    }
    // An empty list is a failure, and it is thrown before the write so that it cannot replace a
    // good copy.
    if (entries.length === 0)
      throw new LibraryCacheError(NO_ADDONS, true, { detail: 'an empty Add-ons list' })
    const kept = { fetchedAt: new Date(now()).toISOString(), updatedAt, entries }
    await store
      .write({ version: 1, ...kept })
      .catch(error => warn(`The Add-ons copy could not be kept: ${describeFailure(error)}`))
    lastLogged = undefined
    // The store received the entries as they came; the download check is applied to the returned
    // view only.
    return trusted({ ...kept, fromCopy: false, why: null })
  }

  async function fallBack(error: unknown): Promise<CatalogueView> {
    const kept = await copy()
    const failure = describeFailure(error)
    if (failure !== lastLogged) {
      warn(
        kept
          ? `The Add-ons could not be fetched, the copy is used: ${failure}`
          : `The Add-ons could not be fetched and there is no copy: ${failure}`,
      )
    }
    lastLogged = failure
    if (!kept) throw error
    const why = error instanceof LibraryCacheError ? error.wording : unforeseenSentence(READ_ADDONS, error)
    return {
      ...kept,
      // A getter, so the reason is translated when it is read and not when the fetch failed.
      // Spreading this object would turn it into a fixed string.
      get why() {
        return translated(why)
      },
    }
  }

  async function isOlderThan(ms: number): Promise<boolean> {
    const kept = await copy()
    // The absolute difference also catches a clock that was set back: with a limit of 24 hours, a
    // copy dated 30 hours ahead gives 30 and counts as old.
    return !kept || Math.abs(now() - Date.parse(kept.fetchedAt)) >= ms
  }

  async function refreshIfOld() {
    if (await isOlderThan(staleAfterMs)) await open().catch(() => {})
    // Another run may have set a timer while this one waited, so it is cleared first and one chain
    // of checks remains. `isActive` is read after the wait, so signing out during a fetch ends the
    // chain.
    clearTimeout(timer)
    if (isActive) timer = setTimeout(() => void refreshIfOld(), checkEveryMs)
  }

  function follow({ phase }: SessionState) {
    // A move between the two active phases must not begin a second check, so only the step from
    // inactive to active does.
    const wasActive = isActive
    isActive = phase === 'signed_in' || phase === 'unreachable'
    if (!isActive) clearTimeout(timer)
    else if (!wasActive) void refreshIfOld()
  }

  return {
    open,
    copy,
    async refresh({ maxAgeMs, waitMs }) {
      // The age of the copy is not enough, because a failed fetch leaves it old. With a `maxAgeMs`
      // of ten minutes, a call three minutes after a failed refresh returns at once instead of
      // asking again.
      if (isStopped || !(await isOlderThan(maxAgeMs)) || Math.abs(now() - lastRefreshAt) < maxAgeMs) return
      lastRefreshAt = now()
      const waited = Promise.withResolvers<void>()
      const deadline = setTimeout(waited.resolve, waitMs)
      // When the deadline wins, the fetch is not cancelled: it runs on and can still renew the
      // copy for later readers.
      await Promise.race([open().catch(() => {}), waited.promise])
      clearTimeout(deadline)
    },
    start() {
      if (unsubscribe || isStopped) return
      unsubscribe = session.onChange(follow)
      // Feeds in the present state, so that somebody who is already signed in need not wait for a
      // change.
      follow(session.state())
    },
    stop() {
      isStopped = true
      // Without this, a check still waiting for its fetch would set a new timer after the stop.
      isActive = false
      clearTimeout(timer)
      unsubscribe?.()
    },
  }
}

function readCopy(stored: unknown): CatalogueView | null {
  const read = readAddonCatalogue(stored)
  if (!isRecord(stored) || !isTime(stored.fetchedAt) || !read.ok) return null
  const { entries, updatedAt } = read.value
  return entries.length > 0
    ? { entries, updatedAt, fetchedAt: stored.fetchedAt, fromCopy: true, why: null }
    : null
}
