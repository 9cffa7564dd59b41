type State = readonly [a: number, b: number, c: number, d: number, e: number]

const BLOCK_BYTES = 64
const START: State = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0]

/** The function and constant of each of the four 20-step rounds. */
const ROUNDS: readonly { readonly add: number; mix(b: number, c: number, d: number): number }[] = [
  { add: 0x5a827999, mix: (b, c, d) => (b & c) | (~b & d) },
  { add: 0x6ed9eba1, mix: (b, c, d) => b ^ c ^ d },
  { add: 0x8f1bbcdc, mix: (b, c, d) => (b & c) | (b & d) | (c & d) },
  { add: 0xca62c1d6, mix: (b, c, d) => b ^ c ^ d },
]

/** The SHA-1 digest of a text's UTF-8 bytes. For ids and cache keys, not for security. */
export function sha1Hex(text: string): string {
  const message = padded(new TextEncoder().encode(text))
  let state = START
  for (let start = 0; start < message.byteLength; start += BLOCK_BYTES) {
    state = withBlock(state, wordsOf(message, start))
  }
  return state.map(word => (word >>> 0).toString(16).padStart(8, '0')).join('')
}

/** SHA-1 padding: a 1 bit, zeros, and the length in bits, up to whole 64-byte blocks. */
function padded(bytes: Uint8Array): DataView {
  const length = Math.ceil((bytes.length + 9) / BLOCK_BYTES) * BLOCK_BYTES
  const message = new Uint8Array(length)
  message.set(bytes)
  message[bytes.length] = 0x80
  const view = new DataView(message.buffer)
  view.setBigUint64(length - 8, BigInt(bytes.length) * 8n)
  return view
}

function wordsOf(message: DataView, start: number): readonly number[] {
  const words = Array.from({ length: 16 }, (_, place) => message.getInt32(start + 4 * place))
  const before = (places: number) => words.at(-places) ?? 0
  while (words.length < 80) words.push(rotated(before(3) ^ before(8) ^ before(14) ^ before(16), 1))
  return words
}

function withBlock(state: State, words: readonly number[]): State {
  let [a, b, c, d, e] = state
  for (const [round, { add, mix }] of ROUNDS.entries()) {
    for (const word of words.slice(20 * round, 20 * round + 20)) {
      const next = (rotated(a, 5) + mix(b, c, d) + e + add + word) | 0
      ;[a, b, c, d, e] = [next, a, rotated(b, 30), c, d]
    }
  }
  return [state[0] + a, state[1] + b, state[2] + c, state[3] + d, state[4] + e]
}

function rotated(word: number, bits: number): number {
  return (word << bits) | (word >>> (32 - bits))
}
