import { DAY_MS } from '../core/calendar-days.ts'
import { isRecord, isText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { accessAtLeast, type MemberAccess } from '../people/page.ts'
import { approvalEndsAt } from '../posts/post-slot.ts'
import { BY_HAND_STATES, type PostState } from '../posts/post-states.ts'

/** How long before it goes out a Post may be taken over. */
export const TAKE_OVER_BEFORE_MS = DAY_MS
export const TAKE_OVER_ACCESS = 'editor' satisfies MemberAccess

/** The Post sheet's button, and the note under it. */
export const TAKE_OVER_BUTTON = 'Take over'
export const TAKE_OVER_NOTE =
  'You become its Maker and choose: carry on where they left off, or start over. It is made on this computer.'

/** The Member whose Computer makes a Post. */
export type PostMaker = {
  readonly id: string
  readonly username: string
  readonly you: boolean
  readonly offline: boolean
  /** Whether they are making it again. */
  readonly remake?: true
  readonly photo?: string
}

/** What the take-over rules ask of a Post. */
export type TakeOverPost = {
  readonly autopilot?: boolean
  readonly state: PostState
  /** There when its making failed. */
  readonly failure?: unknown
  readonly maker: PostMaker | null
  readonly slotAt: string
  readonly publishAt: string | null
}

export function isTakeOverState(state: PostState): boolean {
  return state === 'failed' || BY_HAND_STATES.includes(state)
}

export function canBeTakenOver(state: PostState, makingFailed: boolean): boolean {
  return state === 'failed' ? makingFailed : isTakeOverState(state)
}

export function takeOverWindow(
  post: Pick<TakeOverPost, 'slotAt' | 'publishAt'>,
  now: number,
): 'open' | 'early' | 'closed' {
  const left = Date.parse(approvalEndsAt({ slotAt: post.slotAt, publishAt: post.publishAt })) - now
  if (!(left > 0)) return 'closed'
  return left <= TAKE_OVER_BEFORE_MS ? 'open' : 'early'
}

/** Whether a Member may become the Maker in place of one whose Computer is offline. */
export function canTakeOver(post: TakeOverPost, access: MemberAccess, now: number): boolean {
  const { maker } = post
  if (post.autopilot || !maker || maker.remake || maker.you || !maker.offline) return false
  return (
    accessAtLeast(access, TAKE_OVER_ACCESS) &&
    canBeTakenOver(post.state, Boolean(post.failure)) &&
    takeOverWindow(post, now) === 'open'
  )
}

export function readPostMaker(value: unknown): PostMaker | null {
  if (!isRecord(value)) return null
  const { id, username, you, offline, remake, photo } = value
  if (!isRecordId(id) || !isText(username) || typeof you !== 'boolean' || typeof offline !== 'boolean') {
    return null
  }
  return {
    id,
    username,
    you,
    offline,
    ...(remake === true && { remake }),
    ...(isRecordId(photo) && { photo }),
  }
}
