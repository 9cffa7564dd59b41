import type { MakingProgress, MakingProgressChange } from '@vellora/records/making/making-progress.ts'
import { createListeners, type Remove } from '../base/listeners.ts'

export type MakingProgressKeeper = {
  /** Takes the next progress event of a job. */
  readonly report: (event: MakingProgress) => void
  /** The Post's job has ended. */
  readonly over: (postId: string) => void
  readonly current: () => readonly MakingProgress[]
  readonly onChange: (listener: (change: MakingProgressChange) => void) => Remove
}

/** The latest progress event of each Post that is being made on this Computer. */
export function createMakingProgress(): MakingProgressKeeper {
  const latest = new Map<string, MakingProgress>()
  const listeners = createListeners<[MakingProgressChange]>()
  return {
    report(event) {
      latest.set(event.postId, event)
      listeners.emit({ kind: 'event', event })
    },
    over(postId) {
      const last = latest.get(postId)
      // The window goes on showing why a Post stopped.
      if (!last || stoppedIn(last)) return
      latest.delete(postId)
      listeners.emit({ kind: 'over', postId })
    },
    current: () => [...latest.values()],
    onChange: listener =>
      listeners.add(change => {
        try {
          listener(change)
        } catch {
          // The other listeners are called all the same.
        }
      }),
  }
}

function stoppedIn({ phase, wait, outcome }: MakingProgress): boolean {
  return phase === 'waiting' ? wait !== 'retry' : phase === 'ended' && outcome === 'failed'
}
