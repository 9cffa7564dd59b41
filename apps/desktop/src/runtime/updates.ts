import { createListeners } from '../base/listeners.ts'
import type { Updater } from './runtime.ts'

type UpdateEvent = Parameters<Parameters<Updater['on']>[0]>[0]

/** No releases are published yet, so there is never a newer one, and nothing is installed. */
export function createUpdater(): Updater {
  const listeners = createListeners<[UpdateEvent]>()
  return {
    setUp: () => {},
    async check() {
      listeners.tell({ kind: 'none' })
      return false
    },
    on: listeners.add,
    quitAndInstall() {
      throw new Error('No newer version of Vellora has been downloaded.')
    },
  }
}
