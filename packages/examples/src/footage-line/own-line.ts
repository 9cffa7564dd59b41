import { fieldsOf, isNotBlank, isNumber, isPositive, jsonText } from '@vellora/records/core/parsed.ts'
import { parseClipRules } from '@vellora/records/footage/lyric/lyric-parts.ts'
import type { LinePlan } from '@vellora/records/footage/lyric/lyric-plan.ts'
import {
  loudestStretches,
  ownLineSeconds,
  readOwnLinePlan,
  type SongStretch,
  stretchFor,
} from '@vellora/records/footage/lyric/own-line.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { fillPlaces } from '../lyric-motion/fill-places.ts'
import { usableValue } from '../usable-value.ts'

/** What a Pipeline's own line is written from. */
export type OwnLineFacts = {
  /** What the record of the Sources step holds. */
  readonly sources: unknown
  /** The Post's id. */
  readonly seed: string
  /** Whether the AI can be shown pictures. */
  readonly sees: boolean
  readonly page?: string
  /** The lines of the Pipeline's earlier Posts, newest first. */
  readonly earlier?: readonly string[]
  /** What a Member asked for. */
  readonly idea?: string
  /** What the video ends with, from a shop's page. */
  readonly cards?: readonly string[]
}

/** The picture in the folder of the sources that shows frames of all the footage. */
export const FOOTAGE_SHEET = 'sheet.jpg'
export const EARLIER_SHOWN = 12

/** Prepares the step that writes a line of the Pipeline's own. Errors go on from the step's name. */
export function prepareOwnLine({
  prompt,
  settings,
  facts,
}: {
  readonly prompt: string
  readonly settings: Step['settings']
  readonly facts: OwnLineFacts
}): {
  readonly prompt: string
  /** The part of the song that the video has. */
  readonly stretch: SongStretch
  readonly finish: (answer: unknown) => LinePlan
} {
  const seconds = ownLineSeconds(usableValue(parseClipRules(settings.clip)))
  const song = songOf(facts.sources)
  const fromStart = settings.songPart === 'start'
  const stretches = loudestStretches(fromStart ? [] : song.loudness, song.seconds, seconds)
  const stretch = stretchFor(stretches, facts.seed) ?? { start: 0, seconds }
  const cards = (facts.cards ?? []).filter(isNotBlank)
  const filled = fillPlaces(prompt, {
    page: isNotBlank(facts.page) ? `About the Page the video is posted on:\n${facts.page.trim()}` : '',
    footage: facts.sees
      ? `Look at the picture sources/${FOOTAGE_SHEET} first (read it): numbered frames from all through the footage this video is cut from. Write about what is really in them: the place, the people, what they are doing, the mood.`
      : "You cannot be shown the footage, so write a line that suits the Pipeline's goal and does not say what is in the picture.",
    song: `The video is ${stretch.seconds} seconds of the song, from its ${fromStart ? 'start' : 'loudest part'}. `,
    earlier: earlierNotes(facts),
  })
  return {
    prompt: cards.length > 0 ? `${filled}\n\n${cardsNote(cards)}` : filled,
    stretch,
    finish: answer =>
      usableValue(readOwnLinePlan(answer, stretch, { cards }), 'wrote lines that cannot be drawn: '),
  }
}

function songOf(sources: unknown): { readonly seconds: number; readonly loudness: readonly number[] } {
  const { songSeconds: seconds, loudness } = fieldsOf(sources)
  if (!isPositive(seconds)) {
    throw new Error(
      'cannot tell how long the song is: the Sources step did not measure it. Make the Post again from Sources.',
    )
  }
  return { seconds, loudness: Array.isArray(loudness) ? loudness.filter(isNumber) : [] }
}

function earlierNotes({ earlier = [], idea }: OwnLineFacts): string {
  const shown = earlier.filter(isNotBlank).slice(0, EARLIER_SHOWN)
  const used =
    shown.length > 0 &&
    `Earlier videos of this Pipeline already used these, so write something new, not a copy or a close variation:\n${shown.map(line => `- ${line}`).join('\n')}`
  const asked = isNotBlank(idea) && `A Member asked for this video to be about: ${idea.trim()}`
  const notes = [used, asked].filter(isNotBlank)
  return notes.length > 0 ? `${notes.join('\n')}\n\n` : ''
}

function cardsNote(cards: readonly string[]): string {
  const [these, them] = cards.length === 1 ? ['this card', 'it'] : ['these cards', 'them']
  return `After your lines Vellora ends the video with ${these}, read from the shop's own page, which you do not write: ${cards.map(jsonText).join(', ')}. Your lines lead up to ${them}. Never write a price, a product's name or a shop's address of your own.`
}
