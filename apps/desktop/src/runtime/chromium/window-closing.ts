import { type CancellableEvent, createListeners, isCancelled, type Remove } from '../../base/listeners.ts'

/** The end of a window, whoever brings it about. */
export type WindowClosing = {
  readonly isClosed: () => boolean
  /** Closes the window as its close button does. False when a listener cancelled that. */
  readonly close: () => boolean
  /** Closes the window without asking the listeners. */
  readonly destroy: () => void
  /** To be called when the window has gone without us. */
  readonly closedByItself: () => void
  readonly onClose: (listener: (event: CancellableEvent) => void) => Remove
  readonly onClosed: (listener: () => void) => Remove
}

export function createWindowClosing(removeWindow: () => void): WindowClosing {
  const close = createListeners<[CancellableEvent]>()
  const closed = createListeners()
  let isClosed = false

  function destroy() {
    if (isClosed) return
    isClosed = true
    removeWindow()
    closed.emit()
  }

  return {
    isClosed: () => isClosed,
    close() {
      if (isClosed) return true
      if (isCancelled(close)) return false
      destroy()
      return true
    },
    destroy,
    /** A crashed page closes without asking; a caller that waits for the question is still notified. */
    closedByItself() {
      if (isClosed) return
      isClosed = true
      isCancelled(close)
      closed.emit()
    },
    onClose: close.add,
    onClosed: closed.add,
  }
}
