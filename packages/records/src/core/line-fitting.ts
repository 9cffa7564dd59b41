import { textStart } from './cut-text.ts'

/** A text on one line: every run of white space is one space. */
export function oneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim()
}

/** A text on one line, cut at a word end where it can be; a single long word is cut inside. */
export function fitLine(text: string, most: number): string {
  const line = oneLine(text)
  if (line.length <= most) return line
  const wordEnd = line.lastIndexOf(' ', most)
  return (wordEnd > 0 ? line.slice(0, wordEnd) : textStart(line, most)).trimEnd()
}
