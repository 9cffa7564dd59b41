import { tooMany } from './refusal.ts'

export type Limit = { readonly error: string; readonly most: number; readonly withinMs: number }

/** Counts what may happen only so often. The counts live as long as the service runs. */
export type Limits = {
  /** Counts one more, or refuses it with the time to wait. */
  take(limit: Limit, who: string): void
  /** Whether there is room for one more; counts nothing. */
  allows(limit: Limit, who: string): boolean
  clear(limit: Limit, who: string): void
}

export function createLimits(now: () => number): Limits {
  const taken = new Map<string, readonly number[]>()

  function recent(limit: Limit, who: string) {
    return (taken.get(keyOf(limit, who)) ?? []).filter(at => at > now() - limit.withinMs)
  }

  return {
    take(limit, who) {
      const times = recent(limit, who)
      const [oldest] = times
      if (oldest !== undefined && times.length >= limit.most)
        tooMany(limit.error, oldest + limit.withinMs - now())
      taken.set(keyOf(limit, who), [...times, now()])
    },
    allows: (limit, who) => recent(limit, who).length < limit.most,
    clear: (limit, who) => void taken.delete(keyOf(limit, who)),
  }
}

function keyOf(limit: Limit, who: string): string {
  return `${limit.error} ${who}`
}
