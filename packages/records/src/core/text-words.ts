const WORD = /[\p{L}\p{N}]+/gu

/** The words of a text as they are written, with all that stands at them. */
export function writtenWords(text: string): readonly string[] {
  return text.match(/\S+/g) ?? []
}

/** The words of a text as they are compared: letters and digits alone, in small letters. */
export function plainWords(text: string): readonly string[] {
  return text.toLowerCase().match(WORD) ?? []
}
