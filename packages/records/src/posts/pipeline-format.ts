import { PLATFORM_NAMES, type Platform } from '../channels/channel.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { type CheckResult, type FieldProblem, isBoolean, isRecord } from '../core/parsed.ts'
import { oneOf, optional, type Read, readerOf, wholeBetween } from '../core/shape.ts'
import { t, tn } from '../core/words.ts'

export const PIPELINE_FORMATS = ['reel', 'story', 'picture', 'film'] as const
export type PipelineFormat = (typeof PIPELINE_FORMATS)[number]
export const isPipelineFormat = oneOf(PIPELINE_FORMATS)

export const DEFAULT_PIPELINE_FORMAT: PipelineFormat = 'reel'

export const FORMAT_NAMES: Readonly<Record<PipelineFormat, string>> = {
  reel: 'Reel',
  story: 'Story',
  picture: 'Picture',
  film: 'Film',
}

export const TEST_POST_NAMES: Readonly<Record<PipelineFormat, string>> = {
  reel: 'test reel',
  story: 'test Story',
  picture: 'test picture',
  film: 'test film',
}

export const FORMAT_PLATFORMS: Readonly<Record<PipelineFormat, readonly Platform[]>> = {
  reel: ['instagram', 'facebook', 'tiktok', 'youtube', 'x'],
  story: ['instagram', 'facebook'],
  picture: ['instagram', 'facebook', 'tiktok', 'x'],
  film: ['youtube', 'x'],
}

export const FORMAT_LEAVES_OUT: Readonly<Record<PipelineFormat, string | null>> = {
  reel: null,
  story: 'Only Instagram and Facebook take Stories.',
  picture: 'YouTube takes no pictures.',
  film: 'A Film is wide, and Instagram, Facebook and TikTok take upright video.',
}

export const FILM_FRAME = { width: 1920, height: 1080 } as const

export const STORY_KINDS = ['picture', 'video'] as const
export type StoryKind = (typeof STORY_KINDS)[number]
export const isStoryKind = oneOf(STORY_KINDS)

export const STORY_SECONDS = { min: 3, max: 60 } as const

export const STORY_KIND_NAMES: Readonly<Record<StoryKind, string>> = {
  picture: 'A picture',
  video: `A video, ${STORY_SECONDS.min} to ${STORY_SECONDS.max} s`,
}

/** How many pictures a Post may have, and how many of them X shows. */
export const PICTURES = { min: 1, max: 20, onX: 4 } as const
export const isPictureCount = wholeBetween(PICTURES.min, PICTURES.max)

const readGiven = readerOf({
  format: optional(isPipelineFormat),
  picturesFrom: optional(isPictureCount),
  picturesTo: optional(isPictureCount),
  storyKind: optional(isStoryKind),
  /** Whether a Reel's video also goes out as a Story. */
  alsoStory: optional(isBoolean),
})
type FormatFields = Read<typeof readGiven>
/** What a Pipeline's Posts are. Every Pipeline carries all five, whatever its Format. */
export type FormatSettings = Required<FormatFields>

export const DEFAULT_FORMAT_SETTINGS: FormatSettings = {
  format: DEFAULT_PIPELINE_FORMAT,
  picturesFrom: 1,
  picturesTo: 1,
  storyKind: 'picture',
  alsoStory: false,
}

export type FormatProblem = FieldProblem<
  keyof FormatSettings | 'bestTime',
  'invalid' | 'range_order' | 'reel_only' | 'no_best_time'
>

export function formatAllowsPlatform(format: PipelineFormat, platform: Platform): boolean {
  return FORMAT_PLATFORMS[format].includes(platform)
}

export function formatHasBestTime(format: PipelineFormat): boolean {
  return format !== 'story'
}

/** What a Pipeline's test Post is called. */
export function testPostName(format?: PipelineFormat | null): string {
  return t(TEST_POST_NAMES[format ?? DEFAULT_PIPELINE_FORMAT])
}

/** The Format fields that were given: the sound ones, and what is wrong with the others. */
export function checkFormatFields(typed: Readonly<Record<string, unknown>>): {
  readonly fields: FormatFields
  readonly problems: readonly FormatProblem[]
} {
  const fields = readGiven(typed) ?? {}
  const wrong = FORMAT_FIELDS.filter(field => typed[field] !== undefined && !Object.hasOwn(fields, field))
  return { fields, problems: wrong.map(field => ({ field, rule: 'invalid' })) }
}

const FORMAT_FIELDS = ['format', 'picturesFrom', 'picturesTo', 'storyKind', 'alsoStory'] as const

/** The Format of a new Pipeline; what was not typed takes its usual value. */
export function checkNewPipelineFormat(
  typed: Readonly<Record<string, unknown>>,
): CheckResult<FormatSettings, FormatProblem> {
  const { fields, problems } = checkFormatFields(typed)
  if (problems.length > 0) return { ok: false, problems }
  const settings = { ...DEFAULT_FORMAT_SETTINGS, ...fields }
  const value =
    fields.picturesTo === undefined && settings.picturesFrom > settings.picturesTo
      ? { ...settings, picturesTo: settings.picturesFrom }
      : settings
  const apart = formatSettingsProblems({ ...value, bestTime: typed.bestTime })
  return apart.length > 0 ? { ok: false, problems: apart } : { ok: true, value }
}

/** Where settings that are sound one by one don't fit together. */
export function formatSettingsProblems(
  settings: FormatSettings & { readonly bestTime?: unknown },
): readonly FormatProblem[] {
  const problems: FormatProblem[] = []
  if (settings.picturesFrom > settings.picturesTo) problems.push({ field: 'picturesTo', rule: 'range_order' })
  if (settings.alsoStory && settings.format !== 'reel')
    problems.push({ field: 'alsoStory', rule: 'reel_only' })
  if (settings.bestTime === true && !formatHasBestTime(settings.format)) {
    problems.push({ field: 'bestTime', rule: 'no_best_time' })
  }
  return problems
}

export function formatProblemText({ field, rule }: FormatProblem): string {
  switch (field) {
    case 'format': {
      const joined = joinedWithAnd(PIPELINE_FORMATS.map(format => t(FORMAT_NAMES[format])))
      return t("A Pipeline's Format is {joined}.", { joined })
    }
    case 'storyKind':
      return t('A Story is a picture or a video.')
    case 'alsoStory':
      return rule === 'reel_only'
        ? t('Only a Reel Pipeline can also share each video as a Story.')
        : t('Also share as a Story is on or off.')
    case 'bestTime':
      return t(
        'A Story Pipeline has no Best time: Stories count in no Engagement rate, which is what Best time learns from.',
      )
    case 'picturesFrom':
    case 'picturesTo':
      return rule === 'range_order'
        ? t('The most pictures in a Post cannot be fewer than the fewest.')
        : t('Pictures in each Post is a whole number from {min} to {max}.', {
            min: PICTURES.min,
            max: PICTURES.max,
          })
  }
}

/** The settings after a change; a Pipeline that is no longer a Reel stops sharing its videos as Stories. */
export function withFormatChange(current: FormatSettings, change: FormatFields): FormatSettings {
  const { format, picturesFrom, picturesTo, storyKind, alsoStory } = { ...current, ...givenFields(change) }
  const keepsStory = format === 'reel' || change.alsoStory !== undefined
  return { format, picturesFrom, picturesTo, storyKind, alsoStory: keepsStory && alsoStory }
}

/** The Format settings at the top of an answer. A Pipeline from before there were Formats makes Reels. */
export function readFormatSettings(
  body: unknown,
): { readonly ok: true; readonly value: FormatSettings } | { readonly ok: false; readonly problem: string } {
  if (!isRecord(body)) return { ok: false, problem: t('Its Format settings are not an object.') }
  if (FORMAT_FIELDS.every(field => body[field] === undefined))
    return { ok: true, value: DEFAULT_FORMAT_SETTINGS }
  const { fields } = checkFormatFields(body)
  if (!hasAll(fields)) {
    return { ok: false, problem: t('It has a Format or Format setting this app does not know.') }
  }
  return formatSettingsProblems(fields).length > 0
    ? { ok: false, problem: t('Its Format settings do not fit together.') }
    : { ok: true, value: fields }
}

function hasAll(fields: FormatFields): fields is FormatSettings {
  return FORMAT_FIELDS.every(field => fields[field] !== undefined)
}

/** Which of the Channels a Format can't post to, and a sentence that says so; null when it can post to all. */
export function formatChannelsRefusal(
  format: PipelineFormat,
  channels: readonly { readonly id: string; readonly platform: Platform }[],
): { readonly channelIds: readonly string[]; readonly text: string } | null {
  const refused = channels.filter(({ platform }) => !formatAllowsPlatform(format, platform))
  if (refused.length === 0) return null
  const names = new Set(refused.map(({ platform }) => PLATFORM_NAMES[platform]))
  const why = FORMAT_LEAVES_OUT[format]
  const text = t('A {format} Pipeline cannot post to {platforms}. {problem}', {
    format: t(FORMAT_NAMES[format]),
    platforms: joinedWithAnd([...names]),
    problem: why === null ? '' : t(why),
  }).trim()
  return { channelIds: refused.map(({ id }) => id), text }
}

export function picturesWords(count: number): string {
  return tn(count, '1 picture', '{count} pictures')
}

export function picturesRangeWords(from: number, to: number): string {
  if (from === to) return picturesWords(to)
  return t('{from} to {picturesWords}', { from, picturesWords: picturesWords(to) })
}

function givenFields(change: FormatFields): FormatFields {
  return Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined))
}
