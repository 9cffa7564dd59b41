import { crc32 } from 'node:zlib'

/** Something written beforehand that an answer is made from. */
export type Piece = {
  readonly title: string
  /** Words of a Pipeline's goal or of a note that it suits. */
  readonly suits?: RegExp
}

type Choosing = {
  readonly prompt: string
  /** The titles that earlier calls chose. */
  readonly used: readonly (string | undefined)[]
  /** Makes Posts differ when no calls are remembered. */
  readonly seed?: string | undefined
}

const HEBREW_LETTER = /[\u05D0-\u05EA]/

/** In the language asked for and without the words that a fix forbids: the least used, and of those one that suits. */
export function choosePiece<Chosen extends Piece>(
  pieces: readonly Chosen[],
  { prompt, used, seed }: Choosing,
): Chosen {
  const wantsHebrew = HEBREW_LETTER.test(prompt) || /\bHebrew\b/.test(prompt)
  const forbidden = (/Write it again without (.+)/.exec(prompt)?.[1] ?? '').match(/(?<=")[^",]+(?=")/g) ?? []
  const wishes = wishesIn(prompt)
  const uses = ({ title }: Chosen) => used.filter(other => other === title).length
  const fewestUses = (left: readonly Chosen[]) => Math.min(...left.map(uses))
  const preferences: readonly ((piece: Chosen, left: readonly Chosen[]) => boolean)[] = [
    ({ title }) => HEBREW_LETTER.test(title) === wantsHebrew,
    piece => !forbidden.some(word => JSON.stringify(piece).toLowerCase().includes(word.toLowerCase())),
    (piece, left) => uses(piece) === fewestUses(left),
    ({ suits }) => suits?.test(wishes) === true,
  ]
  const left = preferences.reduce((left, prefers) => {
    const preferred = left.filter(piece => prefers(piece, left))
    return preferred.length > 0 ? preferred : left
  }, pieces)
  const chosen = left[seed === undefined ? 0 : crc32(seed) % left.length]
  if (!chosen) throw new Error('There is nothing to choose from.')
  return chosen
}

/** What is particular to this Post: the Pipeline's line, and a note at the end. A one-paragraph prompt counts whole. */
function wishesIn(prompt: string): string {
  const paragraphs = prompt.split('\n\n')
  const example = paragraphs.findLastIndex(text => text.startsWith('For example:'))
  const pipeline = paragraphs.filter(text => text.startsWith('This is the Pipeline'))
  return [...pipeline, ...paragraphs.slice(example + 1)].join('\n')
}
