import { PLATFORMS, type Platform, platformName } from '../channels/channel.ts'
import { oneLine } from '../core/line-fitting.ts'
import { fieldsOf, isNotBlank, isOneOf, trimmedText, typedText } from '../core/parsed.ts'
import { blockJson, blockText, replyBlock } from '../core/reply-block.ts'
import { t } from '../core/words.ts'
import {
  FORMAT_NAMES,
  formatAllowsPlatform,
  isPictureCount,
  isPipelineFormat,
  PICTURES,
  type PipelineFormat,
} from '../posts/pipeline-format.ts'
import { BUILD_AGAIN_OPEN } from './build-again.ts'
import { PLAN_OPEN } from './planning-block.ts'

/** The fewest ideas that are drawn as cards, and the most that are kept. */
export const CHOICES_MIN = 2
export const CHOICES_MAX = 5

/** The lengths that the AI is asked to keep to; a longer text is still good. */
export const CHOICE_LEAD_MAX = 160
export const CHOICE_TITLE_MAX = 60
export const CHOICE_WHY_MAX = 140
export const CHOICE_TAG_MAX = 24

/** The Member's message that asks for other ideas. */
export const MORE_CHOICES_MESSAGE = 'Give me more options'

const CHOICES_OPEN = '<vellora-choices>'
const CHOICES_CLOSE = '</vellora-choices>'

/** What begins a block of the agent's that the Member never sees as text. */
export const AGENT_BLOCK_TAGS: readonly string[] = [CHOICES_OPEN, PLAN_OPEN, BUILD_AGAIN_OPEN]

const SAMPLE = {
  lead: 'A short line over the options',
  options: [
    {
      title: 'Short name of the idea',
      why: 'One line on why it is worth it.',
      format: 'picture',
      pictures: 6,
      length: '30 s',
      platforms: ['tiktok', 'instagram'],
    },
  ],
}

/** Tells the agent how to offer ideas. */
export const CHOICES_INSTRUCTIONS = [
  'Whenever you offer the Member alternatives to pick from (ideas, directions, names, hooks or anything of the kind), never list them in prose: write them as one block of JSON, which the panel draws as cards to click.',
  `${CHOICES_OPEN}${JSON.stringify(SAMPLE)}${CHOICES_CLOSE}`,
  `Write ${CHOICES_MIN} to ${CHOICES_MAX} options, your best first. "lead" is up to ${CHOICE_LEAD_MAX} characters, "title" up to ${CHOICE_TITLE_MAX}, and "why" is one line of up to ${CHOICE_WHY_MAX}. "format", "pictures", "length" and "platforms" are optional tags. "format" is reel, story or picture; the panel draws it as a label such as "Picture · 6", so keep the Format out of the title. "pictures" is ${PICTURES.min} to ${PICTURES.max}, "length" up to ${CHOICE_TAG_MAX} characters, and "platforms" a list of ${PLATFORMS.join(', ')}.`,
  'Keep the words around the block short, and do not repeat the options in them.',
  `When the Member writes "Let's go with:" and an option's title, go on with that option. "${MORE_CHOICES_MESSAGE}" asks for a new set that repeats nothing you offered before. The Member may also write an idea of their own, or change one by its number ("#2 but for TikTok only"): the options are numbered 1 to ${CHOICES_MAX} in the order you wrote them.`,
].join('\n')

/** An idea that the agent offers. */
export type ChoiceOption = {
  readonly title: string
  /** One line, or empty. */
  readonly why: string
  readonly format?: PipelineFormat
  /** How many pictures a Picture has. */
  readonly pictures?: number
  readonly length?: string
  readonly platforms?: readonly Platform[]
}

/** Ideas to pick from, the agent's best first, with a line over them that may be empty. */
export type ChoiceSet = { readonly lead: string; readonly options: readonly ChoiceOption[] }

/** The Member's message when they pick an idea. */
export function choiceMessage({ title }: Pick<ChoiceOption, 'title'>): string {
  return t("Let's go with: {title}", { title })
}

/** A finished reply without its blocks of ideas, and the first set of ideas that can be drawn. */
export function readChoices(
  reply: string,
  {
    format,
    ideas = true,
  }: {
    /** The Format that the chat has settled on. */
    readonly format?: PipelineFormat
    /** Whether the chat offers ideas at all. */
    readonly ideas?: boolean
  } = {},
): { readonly text: string; readonly choices?: ChoiceSet } {
  const shown: string[] = []
  let choices: ChoiceSet | undefined
  let rest = reply
  for (let block = nextBlock(rest); block; block = nextBlock(rest)) {
    shown.push(block.before)
    const set = ideas && !choices ? readSet(blockJson(block.inside), format) : undefined
    if (set) choices = set
    else if (ideas) shown.push('\n\n', fallbackMarkdown(block.inside), '\n\n')
    rest = block.after ?? ''
  }
  const text = [...shown, rest]
    .join('')
    .replaceAll(CHOICES_CLOSE, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
  return { text, ...(choices && { choices }) }
}

/** Reads ideas as a chat keeps them. */
export function readChoiceSet(value: unknown): ChoiceSet | undefined {
  return readSet(value)
}

/** What to show of a reply while it is written: no block, and no beginning of a tag. */
export function agentWritingText(reply: string): string {
  const starts = AGENT_BLOCK_TAGS.map(tag => reply.indexOf(tag)).filter(start => start >= 0)
  if (starts.length > 0) return reply.slice(0, Math.min(...starts)).trim()
  const tagStart = reply.lastIndexOf('<')
  const isTag = tagStart >= 0 && AGENT_BLOCK_TAGS.some(tag => tag.startsWith(reply.slice(tagStart)))
  return isTag ? reply.slice(0, tagStart).trim() : reply
}

/** Ideas that were offered, as the agent reads them in the chat so far. */
export function choicesHistoryLine({ lead, options }: ChoiceSet): string {
  const lines = options.map(
    (option, place) => `${place + 1}. ${option.title}${dashed(option.why)}${tagsOf(option)}`,
  )
  return `[Options offered${lead && `: ${lead}`}\n${lines.join('\n')}]`
}

/** A Format as a label, with the count of a carousel's pictures: "Picture · 6". */
export function formatLabel(format: PipelineFormat, pictures = 1): string {
  const name = t(FORMAT_NAMES[format])
  return format === 'picture' && pictures > 1 ? t('{name} · {pictures}', { name, pictures }) : name
}

function nextBlock(text: string) {
  return replyBlock(text, CHOICES_OPEN, CHOICES_CLOSE)
}

function readSet(value: unknown, chosen?: PipelineFormat): ChoiceSet | undefined {
  const { lead, options: typed } = fieldsOf(value)
  const options = readOptions(typed, chosen)
  return options.length < CHOICES_MIN ? undefined : { lead: oneLine(typedText(lead)), options }
}

/** The first ideas that read, each title once. */
function readOptions(value: unknown, chosen?: PipelineFormat): readonly ChoiceOption[] {
  const options = new Map<string, ChoiceOption>()
  for (const entry of Array.isArray(value) ? value : []) {
    const option = readOption(entry, chosen)
    const key = option?.title.toLowerCase()
    if (option && key !== undefined && !options.has(key)) options.set(key, option)
    if (options.size === CHOICES_MAX) break
  }
  return [...options.values()]
}

function readOption(value: unknown, chosen?: PipelineFormat): ChoiceOption | undefined {
  const { title, why, pictures, length, ...fields } = fieldsOf(value)
  if (!isNotBlank(title)) return undefined
  const format = chosen ?? readFormatWord(fields.format)
  const platforms = readPlatforms(fields.platforms, chosen)
  return {
    title: oneLine(title),
    why: oneLine(typedText(why)),
    ...(format && { format }),
    ...(format === 'picture' && isPictureCount(pictures) && { pictures }),
    ...(isNotBlank(length) && { length: oneLine(length) }),
    ...(platforms.length > 0 && { platforms }),
  }
}

function readFormatWord(value: unknown): PipelineFormat | undefined {
  const word = trimmedText(value).toLowerCase()
  return isPipelineFormat(word) ? word : undefined
}

function readPlatforms(value: unknown, chosen?: PipelineFormat): readonly Platform[] {
  const words = Array.isArray(value) ? value.map(word => trimmedText(word).toLowerCase()) : []
  const platforms = words.filter(word => isOneOf(PLATFORMS, word))
  return [...new Set(platforms)].filter(platform => !chosen || formatAllowsPlatform(chosen, platform))
}

/** A block that can't be drawn, as a Markdown list. Half-written JSON shows nothing. */
function fallbackMarkdown(inside: string): string {
  const written = blockText(inside)
  const value = blockJson(inside)
  if (value === undefined) return /^[[{]/.test(written) ? '' : written
  const { lead, options } = fieldsOf(value)
  const lines = readOptions(Array.isArray(value) ? value : options).map(
    ({ title, why }) => `- **${title}**${dashed(why)}`,
  )
  return [oneLine(typedText(lead)), lines.join('\n')].filter(part => part !== '').join('\n\n')
}

function dashed(why: string): string {
  return why && ` — ${why}`
}

function tagsOf({ format, pictures, length, platforms = [] }: ChoiceOption): string {
  const tags = [
    ...(format ? [formatLabel(format, pictures)] : []),
    ...(length ? [length] : []),
    ...(platforms.length > 0 ? [platforms.map(platformName).join(', ')] : []),
  ]
  return tags.length > 0 ? ` (${tags.join('; ')})` : ''
}
