import { readChannelTime } from '../calendar/calendar.ts'
import { CHANNEL_STATES, PLATFORMS, platformName } from '../channels/channel.ts'
import { isXAllowance } from '../channels/x-month.ts'
import { isCalendarDay } from '../core/calendar-days.ts'
import {
  allRead,
  isCount,
  isRecord,
  isString,
  isText,
  isTextList,
  isTime,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../core/read-fields.ts'
import { isRecordId } from '../core/record-id.ts'
import {
  by,
  ifAbsent,
  listOf,
  needs,
  nullIfAbsent,
  oneOf,
  optional,
  type Read,
  readerOf,
  resultReaderFor,
  within,
} from '../core/shape.ts'
import { t } from '../core/words.ts'
import { isMemberAccess, normalizeTimeZone } from '../people/page.ts'
import { type FormatSettings, readFormatSettings } from '../posts/pipeline-format.ts'
import { type Autonomy, isAutonomy, isPostState } from '../posts/post-states.ts'
import { readPostCoverRef, readPostPicturesRef } from '../posts/post-thumbnail.ts'
import { isExampleId } from '../recipes/examples.ts'
import { type Cadence, checkCadence, type Weekday } from './cadence/cadence.ts'
import { isPipelineMadeFrom } from './new-pipeline.ts'
import { readNoteTip } from './note-tip.ts'
import { PIPELINE_STATES, type PipelineState } from './pipeline.ts'
import { readTestUnderWay } from './pipeline-builds.ts'
import { readPipelineSuggestion } from './pipeline-suggestion.ts'

/** The names of what a Pipeline can be, English texts for `t`. */
export const PIPELINE_STATE_NAMES: Readonly<Record<PipelineState, string>> = {
  draft: 'Draft',
  trial: 'Tested',
  live: 'Live',
  paused: 'Paused',
  ended: 'Ended',
}

export const AUTONOMY_NAMES: Readonly<Record<Autonomy, string>> = {
  approve_first: 'Approve first',
  manual: 'Manual',
  autopilot: 'Autopilot',
}

export const WEEKDAY_NAMES: Readonly<Record<Weekday, string>> = {
  mon: 'Mon',
  tue: 'Tue',
  wed: 'Wed',
  thu: 'Thu',
  fri: 'Fri',
  sat: 'Sat',
  sun: 'Sun',
}

const readChannel = readerOf({
  id: isRecordId,
  platform: oneOf(PLATFORMS),
  name: isString,
  state: oneOf(CHANNEL_STATES),
})
export type PipelineChannel = Read<typeof readChannel>

const readPostFields = readerOf({
  id: isRecordId,
  state: isPostState,
  slotAt: isTime,
  /** The time that a person gave it in place of its Slot's. */
  publishAt: optional(isTime),
  /** When it next goes out; absent once it does so on all its Channels. */
  goesOutAt: optional(isTime),
  cover: optional(by(readPostCoverRef)),
  /** In place of a cover. */
  pictures: optional(by(readPostPicturesRef)),
  /** Whether a Post that nobody has holds work already, so that a new Cadence leaves it alone. */
  madeWork: optional(oneOf([true])),
  /** Picked up, and nothing of it made or ordered yet, so that a pause lets it wait. */
  notBegun: optional(oneOf([true])),
  /** The Channels on which it goes out. */
  channelIds: optional(isTextList),
  /** The times that some of these have for themselves. */
  channelTimes: optional(listOf(readChannelTime)),
  /** Out on a Channel already, ahead of its Slot. */
  out: optional(oneOf([true])),
  deleted: optional(oneOf([true])),
})
export type PipelinePost = Read<typeof readPostFields>

/** What is wrong with an entry is said with its place. */
const readFacts = resultReaderFor((where: string) => ({
  id: needs(isRecordId, () => t('{where} has no usable id.', { where })),
  name: needs(isText, () => t('{where} has no name.', { where })),
  goal: needs(isString, () => t('{where} has no goal (an empty one is written "").', { where })),
  state: needs(oneOf(PIPELINE_STATES), () => t('{where} is in a state this app does not know.', { where })),
  autonomy: needs(isAutonomy, () => t('{where} has an Autonomy this app does not know.', { where })),
  publishedPosts: needs(isCount, () => t('{where} does not say how many Posts it published.', { where })),
  /** The Posts that still wait for approval after their time. */
  lateApprovals: optional(isCount),
  /** How many Posts are out on a Channel, and not on all of theirs yet. */
  partlyOut: optional(isCount),
  endsOn: needs(nullIfAbsent(isCalendarDay), () =>
    t('{where} has an end date that is not a day.', { where }),
  ),
  recipeExample: needs(nullIfAbsent(isExampleId), () =>
    t('{where} started its Recipe from an Example this app does not know.', { where }),
  ),
  /** Absent for a Pipeline made from a Recipe. */
  madeFrom: needs(ifAbsent(isPipelineMadeFrom, 'recipe'), () =>
    t('{where} is made from something this app does not know.', { where }),
  ),
  /** Its Recipe only began as that Example, and makes something else. */
  builtFresh: optional(oneOf([true])),
  suggestion: optional(by(readPipelineSuggestion)),
  noteTip: optional(by(readNoteTip)),
  test: optional(by(readTestUnderWay)),
}))

export type PipelineEntry = FormatSettings &
  Omit<Read<typeof readFacts>, 'madeFrom'> & {
    readonly channels: readonly PipelineChannel[]
    readonly cadence: Cadence
    readonly posts: readonly PipelinePost[]
    /** Absent for a Pipeline made from a Recipe. */
    readonly madeFrom?: 'clips'
  }

export const readPipelinesList = resultReaderFor(
  (pageId: string) => ({
    pageId: needs(oneOf([pageId]), () =>
      t('The online service answered with another Page than the one asked for.'),
    ),
    pageName: needs(isText, () => t('The answer does not name the Page.')),
    pageTimeZone: needs(by(normalizeTimeZone), () => t("The answer does not give the Page's time zone.")),
    access: needs(isMemberAccess, () => t('The answer does not say what the person may do on the Page.')),
    pipelines: within(readEntries),
    xAllowance: optional(isXAllowance),
  }),
  () => t("The online service's answer is not a list of Pipelines."),
)
export type PipelinesList = Read<typeof readPipelinesList>

/** The platforms on which a Pipeline has a Channel that is not connected. */
export function pipelineNeeds(channels: readonly PipelineChannel[]): readonly string[] {
  const needed = channels.filter(({ state }) => state !== 'connected')
  return [...new Set(needed.map(({ platform }) => platformName(platform)))]
}

function readEntries(entries: unknown): ReadResult<readonly PipelineEntry[]> {
  return Array.isArray(entries)
    ? allRead(Array.from(entries, readEntry))
    : unreadable(t("The answer does not list the Page's Pipelines."))
}

function readEntry(entry: unknown, index: number): ReadResult<PipelineEntry> {
  const where = t('Pipeline {number}', { number: index + 1 })
  if (!isRecord(entry)) return unreadable(t('{where} is not a Pipeline.', { where }))
  const read = readFields(addProblem => {
    const facts = readFacts(entry, where)
    const format = readFormatSettings(entry)
    return {
      facts: unwrap(facts, addProblem),
      format: format.ok ? format.value : addProblem(`${where}: ${format.problem}`),
      ...readPostsAndCadence(entry, where, addProblem),
    }
  })
  if (!read.ok) return read
  const { facts, format, ...lists } = read.value
  const { madeFrom, ...named } = facts
  return {
    ok: true,
    value: { ...format, ...named, ...lists, ...(madeFrom === 'clips' && { madeFrom }) },
  }
}

/** A Cadence is only read against Channels that are known. */
function readPostsAndCadence(
  entry: Readonly<Record<string, unknown>>,
  where: string,
  addProblem: AddProblem,
) {
  const channels = readAll(entry.channels, readChannel, t('The Channels of {where}', { where }), addProblem)
  const posts = readAll(entry.posts, readPost, t('The Posts of {where}', { where }), addProblem)
  const ids = channels?.map(({ id }) => id)
  const cadence = ids && checkCadence(entry.cadence, ids)
  if (cadence?.ok === false) addProblem(t('The Cadence of {where} is not one this app can show.', { where }))
  return { channels, posts, cadence: cadence?.ok ? cadence.value : undefined }
}

function readAll<Item>(
  value: unknown,
  read: (item: unknown) => Item | undefined,
  what: string,
  addProblem: AddProblem,
): readonly Item[] | undefined {
  if (!Array.isArray(value)) return addProblem(t('{what} are not a list.', { what }))
  const items = Array.from(value, read).filter(item => item !== undefined)
  return items.length === value.length
    ? items
    : addProblem(t('{what} include one this app cannot show.', { what }))
}

function readPost(value: unknown): PipelinePost | undefined {
  const post = readPostFields(value)
  if (!post?.madeWork || post.state === 'unclaimed') return post
  const { madeWork: _madeWork, ...rest } = post
  return rest
}
