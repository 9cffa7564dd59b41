import { textStart } from './cut-text.ts'

/** A text on one line: every run of white space is one space. */
export function oneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim()
}

/** A text on one line, cut at a word end where it can be; a single long word is cut inside. */
export function fitLine(text: string, most: number): string {
  return cutAtWord(oneLine(text), most)
}

/** Cuts at a word end like `fitLine`, but keeps the text's white space. */
export function cutAtWord(text: string, most: number): string {
  if (text.length <= most) return text
  const wordEnd = text.lastIndexOf(' ', most)
  return (wordEnd > 0 ? text.slice(0, wordEnd) : textStart(text, most)).trimEnd()
}
