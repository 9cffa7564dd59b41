import { textStart } from '../../core/cut-text.ts'
import { isOneOf } from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { TALKING_ICONS_ACTION } from './talking.ts'
import { TALKING_PICTURE_SOURCES, type TalkingPictureSource } from './talking-style.ts'

/** The pictures that Higgsfield makes for a Talking Post: their look, their usual number, the credits of one. */
export const TALKING_MADE = {
  look: { model: 'flux_2', variant: 'pro', resolution: '1k', aspectRatio: '1:1' },
  pictures: 6,
  credits: 1.5,
} as const

const WORDS_MOST = 60
const HIDDEN_CHARACTERS = /[\p{Cc}\p{Cf}]/gu
const ARTICLE = /^(?:an?|the)\s+/i

/** The pictures that a paid tool could make, and what may be spent on them. */
export type MadePictures = {
  readonly names: readonly string[]
  /** The names that were paid for before; to collect them costs nothing. */
  readonly paidFor: ReadonlySet<string>
  /** The credits of one picture. */
  readonly price: number
  readonly spent: number
  /** The credits that a person OK'd for the Post. */
  readonly approved?: number
  /** The Pipeline's Credit cap. */
  readonly cap?: number
}

/** Where a Talking Post's pictures come from. */
export function talkingPicturesSource(settings?: Readonly<Record<string, unknown>>): TalkingPictureSource {
  return isOneOf(TALKING_PICTURE_SOURCES, settings?.pictures) ? settings.pictures : 'icons'
}

/** Whether a Recipe's step has its pictures made, which costs credits. */
export function isMadePicturesStep(step: {
  readonly kind: string
  readonly settings: Readonly<Record<string, unknown>>
}): boolean {
  const { kind, settings } = step
  return (
    kind === 'built_in' &&
    settings.action === TALKING_ICONS_ACTION &&
    talkingPicturesSource(settings) === 'made'
  )
}

/** The name of a topic's own picture, from the place of its word in the clip. */
export function talkingTopicName(word: number): string {
  return `topic_${word}`
}

export function talkingTopicFile(word: number): string {
  return `${talkingTopicName(word)}.png`
}

/** What the paid tool is asked for, from the few words that say what a topic shows. */
export function madePicturePrompt(what: string): string {
  const words = what.replace(HIDDEN_CHARACTERS, ' ').replace(/\s+/g, ' ').trim().replace(ARTICLE, '')
  const thing = textStart(words, WORDS_MOST).trim() || 'object'
  return `A single ${thing}, as a glossy 3D render with soft studio light, centred and whole in the frame, on a plain white background. No text, no people, no shadow on the ground.`
}

/** Which pictures are ordered, and which topics keep their icon because the credits don't reach. */
export function madePicturesToOrder({ names, paidFor, price, spent, approved, cap }: MadePictures): {
  readonly order: readonly string[]
  readonly icons: readonly string[]
} {
  const room = approved === undefined || cap === undefined ? 0 : Math.min(approved, cap) - spent
  const affordable = price > 0 && room > 0 ? Math.floor(rounded(room / price)) : 0
  const fresh = new Set(names.filter(name => !paidFor.has(name)).slice(0, affordable))
  const isOrdered = (name: string) => paidFor.has(name) || fresh.has(name)
  return { order: names.filter(isOrdered), icons: names.filter(name => !isOrdered(name)) }
}
