import { useEffect, useState } from 'react'

type Replaced<Value> = {
  /** What was shown before the last change, while it is leaving. */
  readonly leaving: Value | undefined
  readonly changes: number
  /** For the end of the leaving copy's animation. */
  readonly drop: () => void
}

/** For a copy whose animation never runs, as in a hidden tab. */
const DROP_AFTER_MS = 400

/** Keeps the value that a change of `key` replaced, so that it can be animated away. */
export function useReplaced<Value>(value: Value, key: string): Replaced<Value> {
  const [shown, setShown] = useState<{ key: string; value: Value; before?: Value; changes: number }>({
    key,
    value,
    changes: 0,
  })
  const [dropped, setDropped] = useState(0)
  const { changes } = shown
  if (shown.key !== key) setShown({ key, value, before: shown.value, changes: changes + 1 })

  useEffect(() => {
    const timer = changes > 0 ? setTimeout(() => setDropped(changes), DROP_AFTER_MS) : undefined
    return () => clearTimeout(timer)
  }, [changes])

  return { leaving: dropped === changes ? undefined : shown.before, changes, drop: () => setDropped(changes) }
}
