/** How long a step waits before its second try and before its third. */
export const RETRY_DELAYS_MS = [60_000, 300_000] as const

export type Retry = { readonly retry: false } | { readonly retry: true; readonly afterMs: number }

/** Whether a step is tried again after it has failed so many times in this run. */
export function retryAfterFailure({
  failures,
  permanent = false,
}: {
  readonly failures: number
  readonly permanent?: boolean
}): Retry {
  const afterMs = permanent ? undefined : RETRY_DELAYS_MS[failures - 1]
  return afterMs === undefined ? { retry: false } : { retry: true, afterMs }
}
