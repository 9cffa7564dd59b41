import { useRef, useState } from 'react'

/** The keys whose work is under way. `run` drops work for a key that is still pending. */
export function usePending<Key>() {
  const latest = useRef(new Set<Key>())
  const [pending, setPending] = useState<ReadonlySet<Key>>(new Set())

  async function run(keys: readonly Key[], work: () => Promise<void>): Promise<void> {
    if (keys.some(key => latest.current.has(key))) return
    for (const key of keys) latest.current.add(key)
    setPending(new Set(latest.current))
    try {
      await work()
    } finally {
      for (const key of keys) latest.current.delete(key)
      setPending(new Set(latest.current))
    }
  }

  return { pending, run }
}
