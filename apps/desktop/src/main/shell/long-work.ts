/** Work that a quit or a restart would cut short, in the order in which the question lists it. */
export const LONG_WORK_KINDS = ['library-upload', 'download', 'addon'] as const
export type LongWorkKind = (typeof LONG_WORK_KINDS)[number]

const counts: Record<LongWorkKind, number> = { 'library-upload': 0, download: 0, addon: 0 }

/** Counts a piece of long work until the returned function is called. */
export function longWorkBegun(kind: LongWorkKind): () => void {
  let going = true
  counts[kind]++
  return () => {
    if (going) counts[kind]--
    going = false
  }
}

/** Counts a piece of long work while it runs, however it ends. */
export async function asLongWork<Result>(kind: LongWorkKind, work: () => Promise<Result>): Promise<Result> {
  const end = longWorkBegun(kind)
  try {
    return await work()
  } finally {
    end()
  }
}

/** A switch that counts one piece of work for as long as it is on. */
export function longWorkWhile(kind: LongWorkKind): (going: boolean) => void {
  let end: (() => void) | undefined
  return going => {
    if (!going) end?.()
    end = going ? (end ?? longWorkBegun(kind)) : undefined
  }
}

export function longWorkKinds(): readonly LongWorkKind[] {
  return LONG_WORK_KINDS.filter(kind => counts[kind] > 0)
}

export function longWorkGoing(): boolean {
  return longWorkKinds().length > 0
}
