import { forgetReads } from '../kit/state/reader.ts'

const stores = [forgetReads]

/** Every store that outlives its screens calls this once, beside its definition, with what empties it. */
export function forgetWithPerson(forget: () => void): void {
  stores.push(forget)
}

/** Empties what the window remembers for the signed-in person. */
export function forgetPerson(): void {
  for (const forget of stores) forget()
}
