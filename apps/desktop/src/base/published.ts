import { createListeners, type Remove } from './listeners.ts'

/** A keeper's state, with those who follow it. */
export type Published<State> = {
  readonly state: () => State
  /** A listener that fails keeps nobody else from hearing. */
  readonly onChange: (listener: (state: State) => void) => Remove
  /** Takes the state and tells everybody, also when it is the same. */
  readonly set: (next: State) => void
  /** Takes the state and tells everybody, unless it says the same as the one before. */
  readonly change: (next: State) => void
}

export function createPublished<State>(first: State): Published<State> {
  const listeners = createListeners<[State]>()
  let state = first

  function set(next: State) {
    state = next
    listeners.tell(next)
  }

  return {
    state: () => state,
    onChange: listener =>
      listeners.add(next => {
        try {
          listener(next)
        } catch {
          // The others are told all the same.
        }
      }),
    set,
    change: next => {
      if (JSON.stringify(next) !== JSON.stringify(state)) set(next)
    },
  }
}
