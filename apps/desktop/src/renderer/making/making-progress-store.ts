import type { MakingProgress, MakingProgressChange } from '@vellora/records/making/making-progress.ts'
import { useEffect, useState, useSyncExternalStore } from 'react'

type ProgressFamily = {
  readonly current: () => Promise<readonly MakingProgress[]>
  readonly onChange: (listener: (change: MakingProgressChange) => void) => () => void
}

export type MakingProgressStore = {
  readonly get: (postId: string) => MakingProgress | undefined
  /** Whether it is known which Posts have no event. */
  readonly isRead: () => boolean
  readonly subscribe: (listener: () => void) => () => void
}

const TICK_MS = 1000

const store = makingProgressStore({
  current: () => window.vellora.makingProgress.current(),
  onChange: listener => window.vellora.makingProgress.onChange(listener),
})

/** The latest event of a Post that this Computer makes. Other Posts' events cause no render. */
export function useMakingEvent(postId: string): MakingProgress | undefined {
  return useSyncExternalStore(store.subscribe, () => store.get(postId))
}

/** Whether this Computer has yet to begin with a Post; not before that is known. */
export function useIsNotBegun(postId: string): boolean {
  return useSyncExternalStore(store.subscribe, () => store.isRead() && !store.get(postId))
}

/** The time now, each second while `isRunning`. */
export function useMakingClock(isRunning: boolean): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!isRunning) return
    setNow(Date.now())
    const timer = setInterval(() => setNow(Date.now()), TICK_MS)
    return () => clearInterval(timer)
  }, [isRunning])
  return now
}

/** Subscribes only while it has listeners, and is emptied after, so that nothing outlives a sign-out. */
export function makingProgressStore(family: ProgressFamily): MakingProgressStore {
  const listeners = new Set<() => void>()
  const events = new Map<string, MakingProgress>()
  let stop: (() => void) | undefined
  let isRead = false

  function notify() {
    for (const listener of [...listeners]) listener()
  }

  function listen(): () => void {
    const pushed = new Set<string>()
    let isOver = false
    const unsubscribe = family.onChange(change => {
      const postId = change.kind === 'event' ? change.event.postId : change.postId
      if (change.kind === 'event') events.set(postId, change.event)
      else events.delete(postId)
      pushed.add(postId)
      notify()
    })
    family.current().then(
      current => {
        // A pushed change is newer than this answer.
        if (isOver) return
        for (const event of current) if (!pushed.has(event.postId)) events.set(event.postId, event)
        isRead = true
        notify()
      },
      () => {},
    )
    return () => {
      isOver = true
      isRead = false
      unsubscribe()
      events.clear()
    }
  }

  return {
    get: postId => events.get(postId),
    isRead: () => isRead,
    subscribe(listener) {
      listeners.add(listener)
      stop ??= listen()
      return () => {
        listeners.delete(listener)
        if (listeners.size > 0) return
        stop?.()
        stop = undefined
      }
    },
  }
}
