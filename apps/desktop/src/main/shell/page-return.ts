/** Says, each time a page has ended, whether it may come back. A page that keeps ending stays gone. */
export function createPageReturn(now: () => number = Date.now): () => boolean {
  let returns: readonly number[] = []
  return () => {
    returns = returns.filter(time => Math.abs(now() - time) <= PAGE_RETURN_WITHIN_MS)
    if (returns.length >= PAGE_RETURN_TIMES) return false
    returns = [...returns, now()]
    return true
  }
}

const PAGE_RETURN_WITHIN_MS = 60_000
const PAGE_RETURN_TIMES = 3
