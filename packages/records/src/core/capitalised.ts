/** Upper-cases the first letter and leaves the rest unchanged. */
export function capitalised(text: string): string {
  const [first = ''] = text
  return first.toUpperCase() + text.slice(first.length)
}
