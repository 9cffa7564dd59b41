import type { FileHandle } from 'node:fs/promises'
import type { PartLink } from './part-links.ts'

export type PlacedPart = PartLink & { readonly start: number }
export type PartReader = (part: PlacedPart) => Promise<Uint8Array<ArrayBuffer>>

/** Gives each part its offset in the file. */
export function placeParts(parts: readonly PartLink[]): readonly PlacedPart[] {
  let start = 0
  return parts.map(part => {
    const at = start
    start += part.size
    return { ...part, start: at }
  })
}

/** Reads one part at a time into the same buffer. Throws `tooShort()` when the file ends early. */
export function partReader(file: FileHandle, parts: readonly PartLink[], tooShort: () => Error): PartReader {
  const buffer = new Uint8Array(Math.max(...parts.map(({ size }) => size)))
  return async ({ start, size }) => {
    let filled = 0
    while (filled < size) {
      const { bytesRead } = await file.read(buffer, filled, size - filled, start + filled)
      if (bytesRead === 0) throw tooShort()
      filled += bytesRead
    }
    return buffer.subarray(0, size)
  }
}
