/** Decides after each crash whether to reload the page. A page that keeps crashing is not reloaded. */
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
