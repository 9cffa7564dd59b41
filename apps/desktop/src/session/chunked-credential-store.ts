import { setTimeout as waitFor } from 'node:timers/promises'

/** A store of short texts by key. */
export type CredentialBackend = {
  readonly read: (key: string) => Promise<string | undefined>
  readonly write: (key: string, text: string) => Promise<void>
  readonly remove: (key: string) => Promise<void>
}

/** Secrets of any length by name. */
export type SecretStore = {
  readonly get: (name: string) => Promise<string | undefined>
  readonly set: (name: string, value: string) => Promise<void>
  readonly delete: (name: string) => Promise<void>
}

export const PIECE_LENGTH = 1000

const TORN_READ_WAIT_MS = 50
const MOST_READS = 5

/** "3|" before the first piece of a value of three. */
const HEAD = /^(\d+)\|/

type Pieces = readonly (string | undefined)[]

/**
 * Keeps values in pieces that fit an entry of the operating system's store. The first piece stands under the
 * value's own name, after the number of pieces; the others under "name#1", "name#2" and so on.
 */
export function chunkedCredentialStore(backend: CredentialBackend, pieceLength = PIECE_LENGTH): SecretStore {
  async function readPieces(name: string): Promise<Pieces> {
    const head = await backend.read(name)
    const count = countOf(head)
    if (head === undefined || count === 0) return []
    const pieces: (string | undefined)[] = [head.replace(HEAD, '')]
    for (let number = 1; number < count; number++) pieces.push(await backend.read(keyOf(name, number)))
    return pieces
  }

  /** The head goes last, so that whoever sees it finds the other pieces in place. */
  async function writePieces(name: string, pieces: readonly string[]) {
    for (const [number, piece] of [...pieces.entries()].reverse()) {
      await backend.write(keyOf(name, number), number === 0 ? `${pieces.length}|${piece}` : piece)
    }
  }

  async function removePieces(name: string, from: number, until: number) {
    for (let number = from; number < until; number++) await backend.remove(keyOf(name, number))
  }

  async function putBack(name: string, old: Pieces, triedCount: number) {
    if (!isWhole(old)) return removePieces(name, 0, Math.max(old.length, triedCount))
    await writePieces(name, old)
    await removePieces(name, old.length, triedCount)
  }

  return {
    /** Another process may write meanwhile, so a value of several pieces counts once two reads agree. */
    async get(name) {
      let last = await readPieces(name)
      for (let reads = 1; reads < MOST_READS; reads++) {
        if (last.length < 2) return last[0]
        const next = await readPieces(name)
        if (isWhole(next) && isSame(next, last)) return next.join('')
        await waitFor(TORN_READ_WAIT_MS)
        last = next
      }
      return undefined
    },

    async set(name, value) {
      const old = await readPieces(name)
      const pieces = cut(value, pieceLength)
      try {
        await writePieces(name, pieces)
      } catch (error) {
        await putBack(name, old, pieces.length).catch(() => {})
        throw error
      }
      await removePieces(name, pieces.length, old.length)
    },

    async delete(name) {
      const count = countOf(await backend.read(name))
      for (let number = count - 1; number >= 0; number--) await backend.remove(keyOf(name, number))
    },
  }
}

function keyOf(name: string, number: number): string {
  return number === 0 ? name : `${name}#${number}`
}

function countOf(head: string | undefined): number {
  return Number(head?.match(HEAD)?.[1] ?? 0)
}

/** Cuts between characters: the store would spoil half of one that takes two text units. */
function cut(value: string, pieceLength: number): readonly string[] {
  const pieces: string[] = []
  let from = 0
  do {
    const until = from + pieceLength
    const isInside =
      /[\uD800-\uDBFF]/.test(value.charAt(until - 1)) && /[\uDC00-\uDFFF]/.test(value.charAt(until))
    pieces.push(value.slice(from, isInside ? until - 1 : until))
    from = isInside ? until - 1 : until
  } while (from < value.length)
  return pieces
}

function isWhole(pieces: Pieces): pieces is readonly string[] {
  return pieces.length > 0 && !pieces.includes(undefined)
}

function isSame(pieces: Pieces, others: Pieces): boolean {
  return pieces.length === others.length && pieces.every((piece, number) => piece === others[number])
}
