const WORD = /[\p{L}\p{N}]+/gu

/** A text's words as written, with their punctuation. */
export function writtenWords(text: string): readonly string[] {
  return text.match(/\S+/g) ?? []
}

/** A text's words normalised for comparing: only letters and digits, in lower case. */
export function plainWords(text: string): readonly string[] {
  return text.toLowerCase().match(WORD) ?? []
}
