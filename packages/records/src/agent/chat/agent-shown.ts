import { type Asking, SCREEN_NAME } from '../../actions/action-asking.ts'
import type { ActionScreen } from '../../actions/action-list-entries.ts'
import {
  fieldsOf,
  firstRead,
  isCount,
  isNotNegative,
  isNumber,
  isOneOf,
  jsonText,
  typedText,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { by, oneOf, optional, orNull, type Read, readerOf, stringUpTo } from '../../core/shape.ts'
import { type HelpSourceBlock, readHelpSource } from '../../help/help-source.ts'
import { isPipelineFormat } from '../../posts/pipeline-format.ts'
import { readPostCoverRef, readPostPicturesRef } from '../../posts/post-thumbnail.ts'
import { CHANGE_DIRECTIONS, STATS_PERIODS } from '../../stats/stats-headline.ts'
import { type AnyShownChange, readChangeShown } from '../changes/agent-changes.ts'
import { arePlatforms } from '../changes/goes-out-shown.ts'

/** The most blocks that stand beside one message. */
export const AGENT_SHOWN_MAX = 6
export const REFUSAL_REASONS = ['access', 'not_moved_yet', 'never', 'unknown', 'rule'] as const

const REFUSAL_SENTENCE_MAX = 400
/** The longest title of a Post in a block. */
export const SHOWN_TITLE_MAX = 300

/** The screens that are not one Page's. */
const SCREENS_OF_NO_PAGE: readonly ActionScreen[] = ['settings', 'connections', 'addons']
const LETTER_OR_DIGIT = /[\p{L}\p{N}]/u
const ENDS_IN_WORD = /[\p{L}\p{N}]$/u

const readShownNumber = readerOf({
  value: isNotNegative,
  change: orNull(by(readerOf({ value: isNumber, direction: oneOf(CHANGE_DIRECTIONS) }))),
})
export type ShownNumber = Read<typeof readShownNumber>

const readBestPost = readerOf({
  postId: isRecordId,
  title: stringUpTo(SHOWN_TITLE_MAX),
  platforms: arePlatforms,
  views: orNull(isCount),
  cover: optional(by(readPostCoverRef)),
  pictures: optional(by(readPostPicturesRef)),
  format: optional(isPipelineFormat),
})
export type BestPost = Read<typeof readBestPost>

export const readPageNumbers = readerOf({
  kind: oneOf(['page_numbers']),
  pageId: isRecordId,
  days: oneOf(STATS_PERIODS),
  posts: isCount,
  views: orNull(by(readShownNumber)),
  engagement: orNull(by(readShownNumber)),
  best: orNull(by(readBestPost)),
})
export type PageNumbersBlock = Read<typeof readPageNumbers>

/** Why something was not done, in the Member's language, and where they can do it themselves. */
export type RefusalBlock = {
  readonly kind: 'refusal'
  readonly why: (typeof REFUSAL_REASONS)[number]
  readonly sentence: string
  readonly screen?: ActionScreen
  readonly page?: string
  /** The Member had Vellora tell its team of it. */
  readonly told?: true
}

/** What Vellora itself shows beside a message of the agent's. */
export type AgentShownBlock = HelpSourceBlock | PageNumbersBlock | RefusalBlock | AnyShownChange

const SHOWN_READERS: readonly ((value: unknown) => AgentShownBlock | undefined)[] = [
  readHelpSource,
  readPageNumbers,
  readRefusal,
  readChangeCard,
]

/** A message's blocks as they are stored. One that does not read is left out. */
export function readAgentShown(value: unknown): readonly AgentShownBlock[] | undefined {
  if (!Array.isArray(value)) return undefined
  const blocks: AgentShownBlock[] = []
  for (const entry of value) {
    const block = readShownBlock(entry)
    if (block) blocks.push(block)
    if (blocks.length === AGENT_SHOWN_MAX) break
  }
  return blocks.length > 0 ? blocks : undefined
}

export function readShownBlock(value: unknown): AgentShownBlock | undefined {
  return firstRead(SHOWN_READERS, value)
}

export function readRefusal(value: unknown): RefusalBlock | undefined {
  const { kind, why, sentence: stored, screen, page, told } = fieldsOf(value)
  const sentence = typedText(stored).replace(/\s+/g, ' ').trim()
  if (kind !== 'refusal' || !isOneOf(REFUSAL_REASONS, why)) return undefined
  if (sentence === '' || sentence.length > REFUSAL_SENTENCE_MAX) return undefined
  return {
    kind,
    why,
    sentence,
    ...(isScreen(screen) && { screen, ...(isRecordId(page) && { page }) }),
    ...(why === 'unknown' && told === true && { told }),
  }
}

/** The blocks after one more was shown. A change card takes the place of its earlier self. */
export function withShown(
  blocks: readonly AgentShownBlock[],
  block: AgentShownBlock,
): readonly AgentShownBlock[] {
  const earlier = blocks.findIndex(
    shown => shown.kind === 'change' && block.kind === 'change' && shown.id === block.id,
  )
  if (earlier !== -1) return blocks.with(earlier, block)
  const text = jsonText(block)
  const isThere = blocks.some(shown => jsonText(shown) === text)
  return isThere || blocks.length >= AGENT_SHOWN_MAX ? [...blocks] : [...blocks, block]
}

/** The block for a refusal of the Action list. */
export function refusalShown(
  { why, sentence, screen }: Extract<Asking, { readonly may: false }>,
  pageId?: string,
): RefusalBlock {
  if (why === 'unknown' || screen === null) return { kind: 'refusal', why, sentence }
  const hasPage = pageId !== undefined && !SCREENS_OF_NO_PAGE.includes(screen)
  return { kind: 'refusal', why, sentence, screen, ...(hasPage && { page: pageId }) }
}

/** Whether Vellora opens the refusal's screen by itself. */
export function refusalOpensScreen({ why, screen }: RefusalBlock): boolean {
  return (why === 'not_moved_yet' || why === 'never') && screen !== undefined
}

/** The agent's words without the refusals that stand beside them already. */
export function wordsBesideRefusals(text: string, shown: readonly AgentShownBlock[]): string {
  return wordsLeft(text, withoutSentences(text, refusalSentences(shown)))
}

/** The same while the words are still being written, when one may have begun. */
export function wordsBesideRefusalsSoFar(text: string, shown: readonly AgentShownBlock[]): string {
  const sentences = refusalSentences(shown)
  return wordsLeft(text, sentences.reduce(withoutBeginning, withoutSentences(text, sentences)))
}

function readChangeCard(value: unknown): AnyShownChange | undefined {
  return fieldsOf(value).kind === 'change' ? readChangeShown(value) : undefined
}

function isScreen(value: unknown): value is ActionScreen {
  return typeof value === 'string' && Object.hasOwn(SCREEN_NAME, value)
}

function refusalSentences(shown: readonly AgentShownBlock[]): readonly string[] {
  return shown.flatMap(block => (block.kind === 'refusal' ? [block.sentence] : []))
}

function withoutSentences(text: string, sentences: readonly string[]): string {
  return sentences.reduce((left, sentence) => left.replace(sentence, () => ''), text)
}

/** Cuts off the longest beginning of a sentence that the text ends with, unless it stands inside a word. */
function withoutBeginning(text: string, sentence: string): string {
  for (let length = Math.min(sentence.length - 1, text.length); length > 0; length -= 1) {
    const before = text.slice(0, -length)
    if (text.endsWith(sentence.slice(0, length)) && !ENDS_IN_WORD.test(before.slice(-2))) return before
  }
  return text
}

/** What is left of a text; empty when it says nothing any more. */
function wordsLeft(text: string, left: string): string {
  if (left === text) return text
  return LETTER_OR_DIGIT.test(left) ? left.trim() : ''
}
