const PNG = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]
const JPEG = [0xff, 0xd8, 0xff]

/** What kind of picture a file is, by its first bytes; the rest is not read. */
export function pictureType(bytes: Uint8Array): 'image/png' | 'image/jpeg' | undefined {
  if (hasBytesAt(bytes, 0, PNG)) return 'image/png'
  return hasBytesAt(bytes, 0, JPEG) ? 'image/jpeg' : undefined
}

export function hasBytesAt(bytes: Uint8Array, start: number, expected: readonly number[]): boolean {
  return expected.every((byte, place) => bytes[start + place] === byte)
}
