import { joinedWithAnd } from '../../core/joined-words.ts'
import { t } from '../../core/words.ts'

/** What a person looks at before a press on a Post, and how a sentence names it. */
const SEEN_PARTS = {
  captions: 'its captions',
  pictures: 'its pictures',
  cover: 'its cover',
  channels: 'its Channels',
  times: 'its time',
  choices: 'its choices for a platform',
  music: 'its music',
} as const
export type SeenPart = keyof typeof SEEN_PARTS

const PARTS = Object.keys(SEEN_PARTS).filter((part): part is SeenPart => Object.hasOwn(SEEN_PARTS, part))
const BETWEEN = '.'

/** What a person saw of a Post when they pressed. Whoever asks for it takes the press for that alone. */
export type SeenPost = {
  readonly version: number
  /** That of the Version on the screen. */
  readonly stamp: string | undefined
  /** Whether the screen said that the Post's time had come, so that an approval sends it out at once. */
  readonly late?: boolean | undefined
}

/** A Version's stamp: a hash of each part, so that it also tells which of them changed. */
export function stampOf(hashes: Readonly<Record<SeenPart, string>>): string {
  return PARTS.map(part => hashes[part]).join(BETWEEN)
}

/** Changes with that part alone. */
export function stampPart(stamp: string, part: SeenPart): string {
  return stamp.split(BETWEEN)[PARTS.indexOf(part)] ?? ''
}

/** A stamp that says nothing of that part. */
export function stampWithout(stamp: string, part: SeenPart): string {
  const hashes = stamp.split(BETWEEN)
  return hashes.map((hash, place) => (PARTS[place] === part ? '' : hash)).join(BETWEEN)
}

/** What is another than the person saw. An earlier Vellora's stamp has no parts, or leaves some out. */
export function changedSince(seen: string, now: string): readonly SeenPart[] {
  const [before, after] = [seen.split(BETWEEN), now.split(BETWEEN)]
  if (before.length !== after.length) return PARTS
  return PARTS.filter((_, place) => before[place] !== '' && before[place] !== after[place])
}

export function readSeenParts(value: unknown): readonly SeenPart[] {
  return Array.isArray(value) ? PARTS.filter(part => value.includes(part)) : []
}

/** For the sentences that say why a press was refused: "its time and its Channels". */
export function seenPartNames(parts: readonly SeenPart[]): string {
  // What a platform would be told comes and goes with its Channel.
  const named = parts.includes('channels') ? parts.filter(part => part !== 'choices') : parts
  return joinedWithAnd(named.map(part => t(SEEN_PARTS[part], { sense: 'post' })))
}
