const SPECIAL = /[\^$\\.*+?()[\]{}|]/g

/** The source of a pattern that matches a text as it stands. */
export function exactPattern(text: string): string {
  return text.replace(SPECIAL, '\\$&')
}
