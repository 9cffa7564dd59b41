import type { ShellCalls } from '../../runtime/runtime.ts'

/** Shows the Dock icon of macOS while the window is open. Elsewhere it does nothing. */
export type DockKeeper = {
  /** Returns a promise to await when the icon has to be shown again first. */
  windowShown: () => Promise<void> | undefined
  windowHidden: () => void
}

/** macOS loses the icon for good when it is hidden again sooner. */
const DOCK_HIDE_GAP_MS = 1_100

export function createDockKeeper(dock: ShellCalls['dock']): DockKeeper {
  let isWanted = true
  let isShown = true
  let lastHidden = Number.NEGATIVE_INFINITY
  let laterHide: NodeJS.Timeout | undefined

  function hideWhenUnwanted() {
    laterHide = undefined
    if (!dock || isWanted || !isShown) return
    const wait = lastHidden + DOCK_HIDE_GAP_MS - performance.now()
    if (wait > 0) {
      laterHide = setTimeout(hideWhenUnwanted, wait)
      return
    }
    isShown = false
    lastHidden = performance.now()
    dock.hide()
  }

  return {
    windowShown() {
      isWanted = true
      if (!dock || isShown) return undefined
      isShown = true
      return dock.show()
    },
    windowHidden() {
      isWanted = false
      if (!laterHide) hideWhenUnwanted()
    },
  }
}
