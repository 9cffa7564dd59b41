import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useEffect, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { createReader, type FirstPart, type ReadState } from './reader.ts'

export type { ReadState } from './reader.ts'
export type ReadOptions = {
  /** Read again when the window gets the focus, or the computer its network. */
  readonly refreshOnFocus?: boolean
  /** Read again every so many milliseconds, while the page can be seen. */
  readonly refreshEvery?: number
  /** The names of the window events to read again on, with spaces between them. */
  readonly refreshOn?: string
  /** Keeps the last value under this name for the next screen that reads the same. */
  readonly remember?: string
  /** For a screen that says when it can't be read: the value of an earlier visit goes once a read fails. */
  readonly onlyUntilRead?: boolean
}

/** How soon a failed read is tried again by itself. */
const RECOVERY_MS = 15_000

/** Reads through the bridge: one read a key, refreshed as the options say. */
export function useRead<Value>(
  ask: () => Promise<WindowCallAnswer<Value>>,
  key: string,
  {
    refreshOnFocus = false,
    refreshEvery,
    refreshOn,
    remember,
    onlyUntilRead,
    firstPart,
  }: ReadOptions & { readonly firstPart?: FirstPart<Value> } = {},
): ReadState<Value> {
  const latestAsk = useRef(ask)
  useLayoutEffect(() => {
    latestAsk.current = ask
  })

  const reader = useMemo(
    () => createReader({ ask: () => latestAsk.current(), key, remember, onlyUntilRead, firstPart }),
    [key, remember, onlyUntilRead],
  )
  const state = useSyncExternalStore(reader.onChange, reader.state)

  // Asked before the screen is painted: the answer is on its way meanwhile.
  useLayoutEffect(() => {
    reader.refresh()
    return reader.stop
  }, [reader])

  const mayRecover = state.phase === 'failed' ? state.retryable : state.phase === 'ready' && state.mayBeOld
  const followsFocus = refreshOnFocus || mayRecover
  const every = mayRecover ? RECOVERY_MS : refreshEvery
  useEffect(
    () => (followsFocus ? onEvents(['focus', 'online'], reader.refresh) : undefined),
    [reader, followsFocus],
  )
  useEffect(
    () => (refreshOn ? onEvents(refreshOn.split(' '), reader.refresh) : undefined),
    [reader, refreshOn],
  )
  useEffect(() => {
    if (!every) return
    const timer = setInterval(() => {
      if (document.visibilityState === 'visible') reader.refresh()
    }, every)
    return () => clearInterval(timer)
  }, [reader, every])

  return state
}

function onEvents(names: readonly string[], run: () => void): () => void {
  for (const name of names) window.addEventListener(name, run)
  return () => {
    for (const name of names) window.removeEventListener(name, run)
  }
}
