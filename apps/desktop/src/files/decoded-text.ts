/**
 * A text that others wrote: UTF-16 by its byte-order mark, else UTF-8, else the encoding that is given for it or the
 * Windows code page that fits, the Hebrew or the Western one.
 */
export function decodedText(
  bytes: Uint8Array,
  { isCut = false, otherwise }: { readonly isCut?: boolean; readonly otherwise?: string } = {},
): string {
  const [first, second] = bytes
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  try {
    // A stream may end inside a character.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes, { stream: isCut })
  } catch {
    return otherwise === undefined ? windowsText(bytes) : decoderOf(otherwise).decode(bytes)
  }
}

/** Western letters come out as Hebrew ones in Latin words, as vowel points without a letter, or as U+FFFD. */
function windowsText(bytes: Uint8Array): string {
  const text = new TextDecoder('windows-1255').decode(bytes)
  const inLatinWords =
    text.match(
      /[a-z][\p{Script=Hebrew}\uFFFD]|[\p{Script=Hebrew}\uFFFD][a-z]|(?<!\p{Script=Hebrew})\p{Mn}/giu,
    ) ?? []
  // Some are a prefix before a name, as in "בInstagram".
  const hebrewWords = text.match(/(?<!\p{L})[א-ת]\p{Script=Hebrew}*[\p{Script=Hebrew}A-Z]/gu) ?? []
  return inLatinWords.length > hebrewWords.length ? new TextDecoder('windows-1252').decode(bytes) : text
}

function decoderOf(encoding: string): TextDecoder {
  try {
    return new TextDecoder(encoding)
  } catch {
    return new TextDecoder()
  }
}
