/** Removes a listener. */
export type Remove = () => void

/** An event that a listener can cancel, by calling `cancel` before it returns. */
export type CancellableEvent = { readonly cancel: () => void }

export type Listeners<Payload extends readonly unknown[]> = {
  readonly add: (listener: (...payload: Payload) => void) => Remove
  readonly emit: (...payload: Payload) => void
}

export function createListeners<Payload extends readonly unknown[] = []>(): Listeners<Payload> {
  // Each entry is a record of its own, so that one function can listen twice.
  const entries = new Set<{ readonly listener: (...payload: Payload) => void }>()
  return {
    add(listener) {
      const entry = { listener }
      entries.add(entry)
      return () => entries.delete(entry)
    },
    emit(...payload) {
      for (const { listener } of [...entries]) listener(...payload)
    },
  }
}

/** Emits a cancellable event to every listener, and returns whether any of them cancelled it. */
export function isCancelled(listeners: Listeners<[CancellableEvent]>): boolean {
  let cancelled = false
  listeners.emit({
    cancel: () => {
      cancelled = true
    },
  })
  return cancelled
}
