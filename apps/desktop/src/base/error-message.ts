/** The message of a thrown value, which need not be an `Error`. */
export function messageOf(thrown: unknown): string {
  return thrown instanceof Error ? thrown.message : String(thrown)
}

/** What a person reads of a thrown value: an `Error`'s own words, if it has any. */
export function sentenceOf(thrown: unknown): string {
  return (thrown instanceof Error && thrown.message) || 'Something went wrong.'
}
