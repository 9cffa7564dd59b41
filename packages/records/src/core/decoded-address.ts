/** A part of an address in plain letters; nothing when it is not encoded as one. */
export function decodedAddress(part: string): string | undefined {
  try {
    return decodeURIComponent(part)
  } catch {
    return undefined
  }
}
