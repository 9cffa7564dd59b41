import { createListeners, type Remove } from './listeners.ts'

/** A keeper's state and its subscribers. */
export type Observable<State> = {
  readonly state: () => State
  /** A listener that throws does not stop the others from being called. */
  readonly onChange: (listener: (state: State) => void) => Remove
  /** Sets the state and always notifies. */
  readonly set: (next: State) => void
  /** Sets the state and notifies, unless its JSON is unchanged. */
  readonly change: (next: State) => void
}

/** `listenerFailed` is called with what a listener threw. */
export function createObservable<State>(
  first: State,
  listenerFailed?: (error: unknown) => void,
): Observable<State> {
  const listeners = createListeners<[State]>()
  let state = first

  function set(next: State) {
    state = next
    listeners.emit(next)
  }

  return {
    state: () => state,
    onChange: listener =>
      listeners.add(next => {
        try {
          listener(next)
        } catch (error) {
          // One listener's failure must not keep the state from the others.
          listenerFailed?.(error)
        }
      }),
    set,
    change: next => {
      if (JSON.stringify(next) !== JSON.stringify(state)) set(next)
    },
  }
}
