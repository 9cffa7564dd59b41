import {
  CHANNEL_STATES,
  type ChannelState,
  PLATFORMS,
  type Platform,
  platformName,
} from '../channels/channel.ts'
import { isXAllowance, type XAllowance } from '../channels/x-month.ts'
import { isCalendarDay } from '../core/calendar-days.ts'
import {
  fieldsOf,
  isCount,
  isOneOf,
  isRecord,
  isText,
  isTime,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { type AddProblem, isComplete, readFields } from '../core/read-fields.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { isMemberAccess, type MemberAccess, normalizeTimeZone } from '../people/page.ts'
import { type FormatSettings, readFormatSettings } from '../posts/pipeline-format.ts'
import { type Autonomy, isAutonomy, isPostState, type PostState } from '../posts/post-states.ts'
import {
  type PostCoverRef,
  type PostPicturesRef,
  readPostCoverRef,
  readPostPicturesRef,
} from '../posts/post-thumbnail.ts'
import { type ExampleId, isExampleId } from '../recipes/examples.ts'
import { type Cadence, checkCadence, type Weekday } from './cadence/cadence.ts'
import { isPipelineMadeFrom } from './new-pipeline.ts'
import { type NoteTip, readNoteTip } from './note-tip.ts'
import { PIPELINE_STATES, type PipelineState } from './pipeline.ts'
import { type PipelineSuggestion, readPipelineSuggestion } from './pipeline-suggestion.ts'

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

export type PipelineChannel = {
  readonly id: string
  readonly platform: Platform
  readonly name: string
  readonly state: ChannelState
}

export type PipelinePost = {
  readonly id: string
  readonly state: PostState
  readonly slotAt: string
  readonly cover?: PostCoverRef
  /** In place of a cover. */
  readonly pictures?: PostPicturesRef
  /** Whether a Post that nobody has holds work already, so that a new Cadence leaves it alone. */
  readonly madeWork?: true
  readonly deleted?: true
}

export type PipelineEntry = FormatSettings & {
  readonly id: string
  readonly name: string
  readonly goal: string
  readonly state: PipelineState
  readonly autonomy: Autonomy
  readonly channels: readonly PipelineChannel[]
  readonly cadence: Cadence
  readonly endsOn: string | null
  readonly posts: readonly PipelinePost[]
  readonly publishedPosts: number
  readonly recipeExample: ExampleId | null
  /** Its Recipe only began as that Example, and makes something else. */
  readonly builtFresh?: true
  /** Absent for a Pipeline made from a Recipe. */
  readonly madeFrom?: 'clips'
  readonly suggestion?: PipelineSuggestion
  readonly noteTip?: NoteTip
}

export type PipelinesList = {
  readonly pageId: string
  readonly pageName: string
  readonly pageTimeZone: string
  readonly access: MemberAccess
  readonly xAllowance?: XAllowance
  readonly pipelines: readonly PipelineEntry[]
}

export function readPipelinesList(body: unknown, pageId: string): ReadResult<PipelinesList> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a list of Pipelines."))
  const { pageName, access, pipelines, xAllowance } = body
  const read = readFields(addProblem => ({
    pageId:
      body.pageId === pageId
        ? pageId
        : addProblem(t('The online service answered with another Page than the one asked for.')),
    pageName: isText(pageName) ? pageName : addProblem(t('The answer does not name the Page.')),
    pageTimeZone:
      normalizeTimeZone(body.pageTimeZone) ?? addProblem(t("The answer does not give the Page's time zone.")),
    access: isMemberAccess(access)
      ? access
      : addProblem(t('The answer does not say what the person may do on the Page.')),
    pipelines: Array.isArray(pipelines)
      ? readEntries(pipelines, addProblem)
      : addProblem(t("The answer does not list the Page's Pipelines.")),
  }))
  if (!read.ok || !isXAllowance(xAllowance)) return read
  return { ok: true, value: { ...read.value, xAllowance } }
}

/** The platforms on which a Pipeline has a Channel that is not connected. */
export function pipelineNeeds(channels: readonly PipelineChannel[]): readonly string[] {
  const needed = channels.filter(({ state }) => state !== 'connected')
  return [...new Set(needed.map(({ platform }) => platformName(platform)))]
}

function readEntries(entries: readonly unknown[], addProblem: AddProblem): readonly PipelineEntry[] {
  return Array.from(entries, (entry, index) => readEntry(entry, index, addProblem)).filter(
    entry => entry !== undefined,
  )
}

function readEntry(entry: unknown, index: number, addProblem: AddProblem): PipelineEntry | undefined {
  const where = t('Pipeline {value}', { value: index + 1 })
  if (!isRecord(entry)) return addProblem(t('{where} is not a Pipeline.', { where }))
  const { id, name, goal, state, autonomy, publishedPosts, endsOn = null, recipeExample = null } = entry
  const { madeFrom = 'recipe' } = entry
  const format = readFormatSettings(entry)
  const fields = {
    id: isRecordId(id) ? id : addProblem(t('{where} has no usable id.', { where })),
    name: isText(name) ? name : addProblem(t('{where} has no name.', { where })),
    goal:
      typeof goal === 'string'
        ? goal
        : addProblem(t('{where} has no goal (an empty one is written "").', { where })),
    state: isOneOf(PIPELINE_STATES, state)
      ? state
      : addProblem(t('{where} is in a state this app does not know.', { where })),
    autonomy: isAutonomy(autonomy)
      ? autonomy
      : addProblem(t('{where} has an Autonomy this app does not know.', { where })),
    publishedPosts: isCount(publishedPosts)
      ? publishedPosts
      : addProblem(t('{where} does not say how many Posts it published.', { where })),
    endsOn:
      endsOn === null || isCalendarDay(endsOn)
        ? endsOn
        : addProblem(t('{where} has an end date that is not a day.', { where })),
    recipeExample:
      recipeExample === null || isExampleId(recipeExample)
        ? recipeExample
        : addProblem(t('{where} started its Recipe from an Example this app does not know.', { where })),
    madeFrom: isPipelineMadeFrom(madeFrom)
      ? madeFrom
      : addProblem(t('{where} is made from something this app does not know.', { where })),
    format: format.ok ? format.value : addProblem(`${where}: ${format.problem}`),
    ...readPostsAndCadence(entry, where, addProblem),
  }
  if (!isComplete(fields)) return undefined
  const { format: settings, madeFrom: source, ...facts } = fields
  const suggestion = readPipelineSuggestion(entry.suggestion)
  const noteTip = readNoteTip(entry.noteTip)
  return {
    ...settings,
    ...facts,
    ...(entry.builtFresh === true && { builtFresh: true }),
    ...(source === 'clips' && { madeFrom: source }),
    ...(suggestion && { suggestion }),
    ...(noteTip && { noteTip }),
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

function readChannel(value: unknown): PipelineChannel | undefined {
  const { id, platform, name, state } = fieldsOf(value)
  if (!isRecordId(id) || !isOneOf(PLATFORMS, platform) || typeof name !== 'string') return undefined
  return isOneOf(CHANNEL_STATES, state) ? { id, platform, name, state } : undefined
}

function readPost(value: unknown): PipelinePost | undefined {
  const { id, state, slotAt, cover, pictures, madeWork, deleted } = fieldsOf(value)
  if (!isRecordId(id) || !isPostState(state) || !isTime(slotAt)) return undefined
  const readCover = readPostCoverRef(cover)
  const readPictures = readPostPicturesRef(pictures)
  return {
    id,
    state,
    slotAt,
    ...(readCover && { cover: readCover }),
    ...(readPictures && { pictures: readPictures }),
    ...(madeWork === true && state === 'unclaimed' && { madeWork }),
    ...(deleted === true && { deleted }),
  }
}
