/** Reads something of a Page once for all who ask, until the Page changes. */
export function createPageReads<Answer extends { readonly ok: boolean }>(
  ask: (pageId: string) => Promise<Answer>,
) {
  const reads = new Map<string, Promise<Answer>>()
  return {
    read(pageId: string): Promise<Answer> {
      const known = reads.get(pageId)
      if (known) return known
      const read = ask(pageId)
      reads.set(pageId, read)
      void read.then(({ ok }) => {
        if (!ok && reads.get(pageId) === read) reads.delete(pageId)
      })
      return read
    },
    /** An answer that is still on its way may be older than the change, and isn't kept either. */
    changed: (pageId: string) => reads.delete(pageId),
    forget: () => reads.clear(),
  }
}
