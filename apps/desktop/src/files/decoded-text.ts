/**
 * A text that others wrote: UTF-16 by its byte-order mark, else UTF-8, else the encoding that is given for it or the
 * Hebrew Windows code page.
 */
export function decodedText(
  bytes: Uint8Array,
  {
    isCut = false,
    otherwise = 'windows-1255',
  }: { readonly isCut?: boolean; readonly otherwise?: string } = {},
): string {
  const [first, second] = bytes
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  try {
    // A stream may end inside a character.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes, { stream: isCut })
  } catch {
    return decoderOf(otherwise).decode(bytes)
  }
}

function decoderOf(encoding: string): TextDecoder {
  try {
    return new TextDecoder(encoding)
  } catch {
    return new TextDecoder()
  }
}
