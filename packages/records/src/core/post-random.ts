/** A whole number from 0 up to 2^32 that a text always gives (FNV-1a over UTF-16 units). */
export function seedHash(text: string): number {
  let hash = 2_166_136_261
  for (let index = 0; index < text.length; index += 1) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16_777_619)
  }
  return hash >>> 0
}

/** Draws numbers from 0 up to 1, the same ones for the same seed (Mulberry32), so that a Post made again comes out alike. */
export function postRandom(seed: string): () => number {
  return seededRandom(seedHash(seed))
}

/** Mulberry32 from a 32-bit seed. */
export function seededRandom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
