import { forgetReads } from '../kit/use-read.ts'

/** Empties what the window remembers for the signed-in person. Every store that outlives its screens stands here. */
const STORES: readonly (() => void)[] = [forgetReads]

export function forgetPerson(): void {
  for (const forget of STORES) forget()
}
