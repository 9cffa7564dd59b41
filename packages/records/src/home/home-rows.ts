import { PLATFORMS } from '../channels/channel.ts'
import { isText, isTime } from '../core/parsed.ts'
import { by, listOf, oneOf, onlyIf, optional, orElse, type Read, readerOf } from '../core/shape.ts'
import { readClipSummary } from '../footage/clip/clip.ts'
import { readPostMaker } from '../making/take-over.ts'
import { isMemberAccess } from '../people/page.ts'
import { readPageLogo } from '../people/page-logo.ts'
import { isMakingOutlook } from '../posts/making-outlook.ts'
import { isPipelineFormat } from '../posts/pipeline-format.ts'
import { readPublishOutcome } from '../posts/post-channels.ts'
import { isPostState } from '../posts/post-states.ts'
import { readPostCoverRef, readPostPicturesRef } from '../posts/post-thumbnail.ts'
import { homeStuck, readHomeFixFacts } from './home-fix-facts.ts'

/** One of the person's Pages. */
const readPage = readerOf({
  id: isText,
  name: isText,
  colour: isText,
  logo: by(readPageLogo),
  timeZone: isText,
  access: isMemberAccess,
  /** Whether this Computer makes its Posts. */
  making: by(value => value !== false),
})
export type HomePageRow = Read<typeof readPage>

/** A Post that may have a card. */
const readPostFields = readerOf({
  id: isText,
  pageId: isText,
  pipelineId: isText,
  pipelineName: isText,
  slotAt: isTime,
  publishAt: orElse(isTime, null),
  state: isPostState,
  /** The platforms whose Channel must be connected again. */
  reconnect: orElse(listOf(onlyIf(oneOf(PLATFORMS))), []),
  failure: optional(by(readerOf({ step: isText, why: isText, whyHe: optional(isText) }))),
  outcome: optional(by(readPublishOutcome)),
  publishNow: optional(oneOf([true])),
  maker: orElse(by(readPostMaker), null),
  /** It is made by hand. */
  manual: orElse(oneOf([true]), false),
  autopilot: optional(oneOf([true])),
  outlook: optional(isMakingOutlook),
  /** Its making waits for the Maker's OK to what a new version costs. */
  asksOk: optional(oneOf([true])),
  /** Why Autopilot held it back, in a line. */
  heldBack: optional(by(readerOf({ short: isText }))),
  /** It was approved, and the online service was away at its time. */
  wasMissed: optional(oneOf([true])),
  cover: optional(by(readPostCoverRef)),
  format: optional(isPipelineFormat),
  pictures: optional(by(readPostPicturesRef)),
  /** When a Story that waits expires. */
  expiresAt: optional(isTime),
  alsoStory: optional(oneOf([true])),
  /** The Clip that it is made from. */
  clip: optional(by(readClipSummary)),
  clipAt: optional(isTime),
  fixFacts: optional(by(readHomeFixFacts)),
})
/** A Post that may have a card. */
export type HomePostRow = Read<typeof readPostFields> & {
  /** It has things left for the person to fix. */
  readonly needsFix?: true
}

/** Reads the answer about Home; a row that does not read is left out. */
export const readHome = readerOf({ pages: listOf(readPage), posts: listOf(readPost) })
export type Home = Read<typeof readHome>

/** `unreachable` is only for a Home that was not read since the person signed in. */
export type HomeState =
  | { readonly phase: 'idle' }
  | { readonly phase: 'loading' }
  | { readonly phase: 'unreachable' }
  /** `isOld` while it can't be read again. */
  | ({ readonly phase: 'ready'; readonly isOld?: true } & Home)

function readPost(row: unknown): HomePostRow | undefined {
  const read = readPostFields(row)
  if (!read) return undefined
  const { clipAt, fixFacts, ...post } = read
  return {
    ...post,
    ...(post.clip && clipAt !== undefined && { clipAt }),
    ...(fixFacts &&
      post.state === 'needs_approval' && {
        fixFacts,
        ...(homeStuck(post.state, fixFacts) && { needsFix: true }),
      }),
  }
}
