/** A trimmed text that ends as a sentence does. */
export function wholeSentence(text: string): string {
  const trimmed = text.trim()
  return /[.!?]$/.test(trimmed) ? trimmed : `${trimmed}.`
}

/** What is wrong and where, as one sentence. */
export function findingSentence(finding: { readonly problem: string; readonly where?: string }): string {
  const sentence = wholeSentence(finding.problem)
  return finding.where ? `${sentence} (${finding.where})` : sentence
}
