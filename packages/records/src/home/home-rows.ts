import { PLATFORMS, type Platform } from '../channels/channel.ts'
import { type Fields, fieldsOf, isOneOf, isText, isTime, recordsIn } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { type ClipSummary, readClipSummary } from '../footage/clip/clip.ts'
import { type PostMaker, readPostMaker } from '../making/take-over.ts'
import { isMemberAccess, type MemberAccess } from '../people/page.ts'
import { isPipelineFormat, type PipelineFormat } from '../posts/pipeline-format.ts'
import { type PublishOutcome, readPublishOutcome } from '../posts/post-channels.ts'
import { isPostState, type PostState } from '../posts/post-states.ts'
import {
  type PostCoverRef,
  type PostPicturesRef,
  readPostCoverRef,
  readPostPicturesRef,
} from '../posts/post-thumbnail.ts'
import { type HomeFixFacts, homeStuck, readHomeFixFacts } from './home-fix-facts.ts'

/** One of the person's Pages. */
export type HomePageRow = {
  readonly id: string
  readonly name: string
  readonly colour: string
  readonly logo: string | null
  readonly timeZone: string
  readonly access: MemberAccess
  /** Whether this Computer makes its Posts. */
  readonly making: boolean
}

/** A Post that may have a card. */
export type HomePostRow = {
  readonly id: string
  readonly pageId: string
  readonly pipelineId: string
  readonly pipelineName: string
  readonly slotAt: string
  readonly publishAt: string | null
  readonly state: PostState
  /** The platforms whose Channel must be connected again. */
  readonly reconnect: readonly Platform[]
  readonly failure?: { readonly step: string; readonly why: string }
  readonly outcome?: PublishOutcome
  readonly publishNow?: true
  readonly maker: PostMaker | null
  /** It is made by hand. */
  readonly manual: boolean
  readonly autopilot?: true
  /** Why Autopilot held it back, in a line. */
  readonly heldBack?: { readonly short: string }
  readonly cover?: PostCoverRef
  readonly format?: PipelineFormat
  readonly pictures?: PostPicturesRef
  /** When a Story that waits expires. */
  readonly expiresAt?: string
  readonly alsoStory?: true
  /** The Clip that it is made from. */
  readonly clip?: ClipSummary
  readonly clipAt?: string
  readonly fixFacts?: HomeFixFacts
  /** It has things left for the person to fix. */
  readonly needsFix?: true
}

export type Home = { readonly pages: readonly HomePageRow[]; readonly posts: readonly HomePostRow[] }

/** `unreachable` is only for a Home that was not read since the person signed in. */
export type HomeState =
  | { readonly phase: 'idle' }
  | { readonly phase: 'loading' }
  | { readonly phase: 'unreachable' }
  /** `isOld` while it can't be read again. */
  | ({ readonly phase: 'ready'; readonly isOld?: true } & Home)

/** Reads the answer about Home; a row that does not read is left out. */
export function readHome(body: unknown): Home | undefined {
  const { pages, posts } = fieldsOf(body)
  if (!Array.isArray(pages) || !Array.isArray(posts)) return undefined
  return {
    pages: recordsIn(pages).flatMap(row => readPage(row) ?? []),
    posts: recordsIn(posts).flatMap(row => readPost(row) ?? []),
  }
}

function readPage(row: Fields): HomePageRow | undefined {
  const { id, name, colour, logo, timeZone, access, making } = row
  if (!isText(id) || !isText(name) || !isText(colour) || !isText(timeZone)) return undefined
  if (!isMemberAccess(access)) return undefined
  return {
    id,
    name,
    colour,
    logo: isRecordId(logo) ? logo : null,
    timeZone,
    access,
    making: making !== false,
  }
}

function readPost(row: Fields): HomePostRow | undefined {
  const { id, pageId, pipelineId, pipelineName, slotAt, publishAt, state, reconnect } = row
  if (!isText(id) || !isText(pageId) || !isText(pipelineId) || !isText(pipelineName)) return undefined
  if (!isTime(slotAt) || !isPostState(state)) return undefined
  const { step, why } = fieldsOf(row.failure)
  const { short } = fieldsOf(row.heldBack)
  const outcome = readPublishOutcome(row.outcome)
  const cover = readPostCoverRef(row.cover)
  const pictures = readPostPicturesRef(row.pictures)
  const clip = readClipSummary(row.clip)
  const fixFacts = state === 'needs_approval' ? readHomeFixFacts(row.fixFacts) : undefined
  return {
    id,
    pageId,
    pipelineId,
    pipelineName,
    slotAt,
    publishAt: isTime(publishAt) ? publishAt : null,
    state,
    reconnect: Array.isArray(reconnect) ? reconnect.filter(platform => isOneOf(PLATFORMS, platform)) : [],
    ...(isText(step) && isText(why) && { failure: { step, why } }),
    ...(outcome && { outcome }),
    ...(row.publishNow === true && { publishNow: true }),
    maker: readPostMaker(row.maker),
    manual: row.manual === true,
    ...(row.autopilot === true && { autopilot: true }),
    ...(isText(short) && { heldBack: { short } }),
    ...(cover && { cover }),
    ...(isPipelineFormat(row.format) && { format: row.format }),
    ...(pictures && { pictures }),
    ...(isTime(row.expiresAt) && { expiresAt: row.expiresAt }),
    ...(row.alsoStory === true && { alsoStory: true }),
    ...(clip && { clip, ...(isTime(row.clipAt) && { clipAt: row.clipAt }) }),
    ...(fixFacts && { fixFacts, ...(homeStuck(state, fixFacts) && { needsFix: true }) }),
  }
}
