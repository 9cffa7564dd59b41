import { readAddonCatalogue } from '@vellora/records/addons/addon-entry.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createListeners } from '../base/listeners.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { AddonsSource } from './addons-source.ts'
import { createCatalogueKeeper } from './catalogue-keeper.ts'

const OFFLINE = new LibraryCacheError('No connection.', true)

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const signedIn = (id: string) => ({ phase: 'signed_in', user: { id } }) as SessionState

function here() {
  let stored: unknown
  let state = signedIn('noa')
  const listeners = createListeners<[SessionState]>()
  return {
    store: {
      read: async () => stored,
      async write(value: unknown) {
        stored = value
      },
    },
    session: { state: () => state, onChange: listeners.add },
    logger: { warn: vi.fn() },
    become(next: SessionState) {
      state = next
      listeners.emit(next)
    },
  }
}

function catalogueOf(entries: readonly unknown[]) {
  const read = readAddonCatalogue({ entries })
  if (!read.ok) throw new Error(read.problems[0])
  return read.value
}

function catalogueKeeper() {
  const deps = here()
  const read = vi.fn<AddonsSource['read']>().mockResolvedValue(catalogueOf(DAY_ONE_ADDONS))
  return {
    ...deps,
    read,
    keeper: createCatalogueKeeper({ ...deps, source: { read }, isSigned: () => false }),
  }
}

test('a catalogue that cannot be had is answered from the copy, with the reason logged once', async () => {
  const { keeper, read, logger } = catalogueKeeper()
  read.mockRejectedValueOnce(OFFLINE)
  await expect(keeper.open()).rejects.toBe(OFFLINE)
  expect(await keeper.copy()).toBeNull()

  const [fresh] = await Promise.all([keeper.open(), keeper.open()])
  expect([read.mock.calls.length, fresh.fromCopy]).toEqual([2, false])

  logger.warn.mockClear()
  read.mockResolvedValue(catalogueOf([]))
  await keeper.open()
  expect(await keeper.open()).toEqual({
    ...fresh,
    fromCopy: true,
    why: expect.stringContaining('no Add-ons at all'),
  })
  expect(logger.warn).toHaveBeenCalledOnce()
})

test('the copy is fetched anew once it is a day old, for as long as somebody is signed in', async () => {
  const { keeper, read, become } = catalogueKeeper()
  keeper.start()
  await vi.advanceTimersByTimeAsync(24 * 60 * MINUTE_MS - 1)
  expect(read).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(read).toHaveBeenCalledTimes(2)

  // The clock was a week ahead, and is set right.
  vi.setSystemTime(Date.now() - 7 * 24 * 60 * MINUTE_MS)
  await vi.advanceTimersByTimeAsync(60 * MINUTE_MS)
  expect(read).toHaveBeenCalledTimes(3)

  become({ phase: 'starting' })
  expect(vi.getTimerCount()).toBe(0)
})

test('work waits at most its time for a service that hangs, and does not try again at once', async () => {
  const { keeper, read } = catalogueKeeper()
  const limits = { maxAgeMs: 15 * MINUTE_MS, waitMs: 4000 }
  await keeper.open()
  read.mockImplementation(() => new Promise((_, reject) => setTimeout(reject, MINUTE_MS, OFFLINE)))
  await vi.advanceTimersByTimeAsync(10 * MINUTE_MS)
  await keeper.refresh(limits)

  await vi.advanceTimersByTimeAsync(10 * MINUTE_MS)
  await Promise.all([keeper.refresh(limits), vi.advanceTimersByTimeAsync(4000)])
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS)
  await keeper.refresh(limits)
  expect(read).toHaveBeenCalledTimes(2)
})
