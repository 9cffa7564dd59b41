/** Removes a listener. */
export type Remove = () => void

/** An event that a listener can cancel, by calling `hold` before it returns. */
export type Held = { readonly hold: () => void }

export type Listeners<Told extends readonly unknown[]> = {
  readonly add: (listener: (...told: Told) => void) => Remove
  readonly tell: (...told: Told) => void
}

export function createListeners<Told extends readonly unknown[] = []>(): Listeners<Told> {
  const entries = new Set<{ readonly hear: (...told: Told) => void }>()
  return {
    add(hear) {
      const entry = { hear }
      entries.add(entry)
      return () => entries.delete(entry)
    },
    tell(...told) {
      for (const { hear } of [...entries]) hear(...told)
    },
  }
}

/** Emits a cancellable event to every listener, and returns whether any of them cancelled it. */
export function isHeldBy(listeners: Listeners<[Held]>): boolean {
  let isHeld = false
  listeners.tell({
    hold: () => {
      isHeld = true
    },
  })
  return isHeld
}
