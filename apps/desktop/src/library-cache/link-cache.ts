/** A link is not used in the last minute before it ends. */
export const MARGIN_MS = 60_000
export const MOST_LINKS = 60

export type LinkCache<Links> = {
  /** The cached links of `key`, else what `read` returns. Callers share a pending read. */
  readonly get: (key: string, read: () => Promise<Links | undefined>) => Promise<Links | undefined>
  /** With `stale`, an earlier result of `get`, a newer entry under the same key stays. */
  readonly forget: (key: string, stale?: Promise<Links | undefined>) => void
}

/** Signed links by key, least recently used first out. Failed and empty reads are not kept. */
export function createLinkCache<Links>(
  expiryOf: (links: Links) => number,
  now: () => number = Date.now,
): LinkCache<Links> {
  const entries = new Map<string, { until: number; readonly links: Promise<Links | undefined> }>()

  function forget(key: string, stale?: Promise<Links | undefined>) {
    if (!stale || entries.get(key)?.links === stale) entries.delete(key)
  }

  function newEntry(key: string, links: Promise<Links | undefined>) {
    const entry = { until: Number.POSITIVE_INFINITY, links }
    links.then(
      read => {
        if (read === undefined) forget(key, links)
        else entry.until = expiryOf(read) - MARGIN_MS
      },
      () => forget(key, links),
    )
    return entry
  }

  return {
    forget,
    get(key, read) {
      const cached = entries.get(key)
      const entry = cached && cached.until > now() ? cached : newEntry(key, read())
      entries.delete(key)
      entries.set(key, entry)
      const [oldest] = entries.keys()
      if (entries.size > MOST_LINKS && oldest !== undefined) entries.delete(oldest)
      return entry.links
    },
  }
}
