import { createListeners } from '../../base/listeners.ts'

/** How long to wait for full screen to end: the desktop may be slow, and a crashed page never reports it. */
const LEAVES_WITHIN_MS = 2_000

export type FullScreen = {
  readonly isOn: () => boolean
  /** To be called when the page reports it. */
  readonly changed: (isOn: boolean) => void
  readonly leave: () => Promise<void>
}

/** Whether a window fills the screen. `askToLeave` gives it its former size. */
export function createFullScreen(askToLeave: () => void): FullScreen {
  const change = createListeners()
  let isOn = false
  return {
    isOn: () => isOn,
    changed(isNowOn) {
      isOn = isNowOn
      change.emit()
    },
    async leave() {
      if (!isOn) return
      const hasLeft = Promise.withResolvers<void>()
      const remove = change.add(hasLeft.resolve)
      const tooLong = setTimeout(hasLeft.resolve, LEAVES_WITHIN_MS)
      askToLeave()
      await hasLeft.promise
      clearTimeout(tooLong)
      remove()
    },
  }
}
