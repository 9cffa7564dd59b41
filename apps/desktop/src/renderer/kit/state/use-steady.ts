import { useCallback, useLayoutEffect, useRef } from 'react'

/** A function that stays the same and runs the latest one given, so that it draws no memoised component again. */
export function useSteady<Args extends readonly unknown[], Result>(
  run: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(run)
  useLayoutEffect(() => {
    latest.current = run
  })
  return useCallback((...args) => latest.current(...args), [])
}
