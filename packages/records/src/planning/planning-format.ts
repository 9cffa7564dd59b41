import { PLATFORM_NAMES, type Platform } from '../channels/channel.ts'
import { SWIPE_PICTURES } from '../compositions/pictures/swipe-pictures.ts'
import { joinedWithAnd, joinedWithOr } from '../core/joined-words.ts'
import { oneLine } from '../core/line-fitting.ts'
import { spokenIn, t } from '../core/words.ts'
import { wantsLaunchFilm } from '../launch-film/film-requests.ts'
import {
  FILM_FRAME,
  FORMAT_NAMES,
  FORMAT_PLATFORMS,
  formatAllowsPlatform,
  isPipelineFormat,
  PIPELINE_FORMATS,
  type PipelineFormat,
  STORY_SECONDS,
} from '../posts/pipeline-format.ts'
import type { AgentPlan } from './agent-plan.ts'
import { examplesForFormat } from './example-formats.ts'
import { PLAN_CLOSE, PLAN_OPEN } from './planning-block.ts'

/** How far a planning chat is with the first thing that it settles. */
export type FormatStage =
  { readonly stage: 'unasked' | 'asked' } | { readonly stage: 'chosen'; readonly format: PipelineFormat }

/** What the Format needs to know of a chat's message. */
export type FormatMessage = {
  readonly role: 'person' | 'agent'
  readonly text: string
  readonly problem?: boolean
  readonly plan?: AgentPlan
}

/** The line under each Format that a Member picks from. */
export const FORMAT_CARD_LINES: Readonly<Record<PipelineFormat, () => string>> = {
  reel: () => t('An upright video, posted as a Reel, a Short or a TikTok video.'),
  story: () =>
    t('One picture or a {min} to {max} s video, gone 24 hours after it is out. No caption.', STORY_SECONDS),
  picture: () => t('One picture, or {min} to {max} that people swipe through (a carousel).', SWIPE_PICTURES),
  film: () => t('A wide film, {width}×{height}, posted to YouTube as a regular video and to X.', FILM_FRAME),
}

/** With this the agent asks the Format; Vellora draws the question. */
export const ASK_FORMAT_BLOCK = `${PLAN_OPEN}{"askFormat":true}${PLAN_CLOSE}`

export const FORMAT_LINE_PROMISES_NOTHING =
  'That line of words only says, neutrally, that you start with the Format, never whether Vellora can make the request, which is checked after that.'

/** The words that name a Format without being asked. A Film is named by the words for a launch film. */
const FORMAT_WORDS: readonly (readonly [format: PipelineFormat, words: RegExp])[] = [
  [
    'reel',
    /\breels?\b|\byoutube\s+shorts?\b|\blyrics?\s+videos?\b|רילס|רילז|(?:^|\s)ריל(?=\s|$)|(?:קליפי|קליפים)\s+עם\s+ה?מילים/i,
  ],
  [
    'picture',
    /\bcarousels?\b|\bswipe\s+(?:post|picture)s?\b|\bquote\s+(?:picture|image|card)s?\b|קרוסלה|קרוסלות/i,
  ],
  ['story', /\b(?:instagram|facebook|ig)\s+(?:story|stories)\b|סטורי/i],
]

/** The Format whose name a message is, in either language. */
export function formatOfWords(text: string): PipelineFormat | undefined {
  const word = oneLine(text)
    .toLowerCase()
    .replace(/[\s.!]+$/, '')
  if (isPipelineFormat(word)) return word
  return PIPELINE_FORMATS.find(format => spokenIn('he', () => t(FORMAT_NAMES[format])) === word)
}

/** Where a chat stands with its Format: an answer to the question, else what the Member's words name. */
export function planningFormat(messages: readonly FormatMessage[]): FormatStage {
  const question = messages.findLastIndex(
    ({ role, problem, plan }) => role === 'agent' && !problem && plan?.askFormat,
  )
  if (question < 0) return chosen(plannedFormat(messages) ?? namedFormat(messages)) ?? { stage: 'unasked' }
  const answer = messages[question + 1]
  return chosen(answer?.role === 'person' ? formatOfWords(answer.text) : undefined) ?? { stage: 'asked' }
}

/**
 * The Format that the agent has planned in since the Member named it: what they write afterwards may name another in
 * passing.
 */
function plannedFormat(messages: readonly FormatMessage[]): PipelineFormat | undefined {
  const [first] = messages.flatMap(({ role, problem, plan }, at) =>
    role === 'agent' && !problem && plan ? (namedFormat(messages.slice(0, at)) ?? []) : [],
  )
  return first
}

function namedFormat(messages: readonly FormatMessage[]): PipelineFormat | undefined {
  return onlyOne(
    messages.filter(({ role }) => role === 'person').flatMap(({ text }) => formatInWords(text) ?? []),
  )
}

/** The one Format that a Member's words name. */
function formatInWords(text: string): PipelineFormat | undefined {
  if (wantsLaunchFilm(text)) return 'film'
  return onlyOne(FORMAT_WORDS.filter(([, words]) => words.test(text)).map(([format]) => format))
}

/** Tells the planning agent what to do about the Format. */
export function formatLine(stage: FormatStage, channels: readonly { readonly platform: Platform }[]): string {
  const askIt = `at most one short line of words, then ${ASK_FORMAT_BLOCK} and nothing else. ${FORMAT_LINE_PROMISES_NOTHING}`
  switch (stage.stage) {
    case 'unasked':
      return `The Member has not chosen the Format yet, so ask it first. Reply with ${askIt} Ask no other question and offer no idea or Pipeline until they have chosen.`
    case 'asked':
      return `You asked the Format, and the Member has not chosen one yet: they tap a card, or send its name (${joinedWithOr(Object.values(FORMAT_NAMES))}). Ask it again the same way until they have: ${askIt}`
    case 'chosen':
      return spokenIn('en', () => chosenLine(stage.format, channels))
  }
}

function chosenLine(format: PipelineFormat, channels: readonly { readonly platform: Platform }[]): string {
  const examples = examplesForFormat(format)
  return [
    `The Member chose the Format ${FORMAT_NAMES[format]} (${FORMAT_CARD_LINES[format]().replace(/\.$/, '')}). Every idea and Pipeline you offer is of this Format. Vellora writes the Format on them, so you do not. When the Member wants another Format, reply with one short line of words, then ${ASK_FORMAT_BLOCK} and nothing else.`,
    channelsLine(format, channels),
    ...(examples.length > 0
      ? [
          `Its Pipeline starts its Recipe only from these Examples: ${joinedWithAnd(examples)}; or it copies the Recipe of a Pipeline that started from one of them. A proposal that names another Example is refused.`,
        ]
      : []),
  ].join(' ')
}

function channelsLine(format: PipelineFormat, channels: readonly { readonly platform: Platform }[]): string {
  const fitting = channels.flatMap(({ platform }, place) =>
    formatAllowsPlatform(format, platform) ? [`${place + 1}`] : [],
  )
  if (fitting.length === 0) {
    const platforms = joinedWithOr(FORMAT_PLATFORMS[format].map(platform => PLATFORM_NAMES[platform]))
    return `None of the Page's Channels can take it, so no Pipeline can be proposed: say so, and tell the Member to connect one that can (${platforms}).`
  }
  const others = new Set(
    channels.flatMap(({ platform }) =>
      formatAllowsPlatform(format, platform) ? [] : [PLATFORM_NAMES[platform]],
    ),
  )
  const notOn = others.size > 0 ? `, and not to ${joinedWithAnd([...others])}` : ''
  return `It can post to ${fitting.length === 1 ? 'Channel' : 'Channels'} ${joinedWithAnd(fitting)}${notOn}; a proposal that names another Channel is refused.`
}

function onlyOne(formats: readonly PipelineFormat[]): PipelineFormat | undefined {
  return new Set(formats).size === 1 ? formats[0] : undefined
}

function chosen(format: PipelineFormat | undefined): FormatStage | undefined {
  return format && { stage: 'chosen', format }
}
