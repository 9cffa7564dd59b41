import { PLATFORMS, type Platform } from '../../channels/channel.ts'
import { isNotBlank, isOneOf, isRecord } from '../../core/parsed.ts'
import { creditMissingText } from '../../footage/clip/clip-credit.ts'
import { BEFORE_APPROVAL_STATES, type PostState } from '../../posts/post-states.ts'

export const CLIP_NO_FREE_SLOT_LINE =
  'This Pipeline has no time left in its Cadence to post this Clip. Pick a time, or post it now.'

export const CLIP_APPROVE_ANYWAY = 'Approve anyway'

/** Why a Post made from a Clip is not approved; `text` is shown as it is. */
export type ClipApproveRefusal =
  | { readonly kind: 'no_free_slot'; readonly text: string }
  | {
      readonly kind: 'credit_missing'
      /** The platforms whose captions do not name the Creator. */
      readonly platforms: readonly Platform[]
      readonly creator: string
      readonly text: string
    }

/** Whether approving posts at once. A Clip goes to its Pipeline's next free time instead. */
export function approvalPostsNow({
  missed,
  clip,
}: {
  readonly missed: boolean
  readonly clip: boolean
}): boolean {
  return missed && !clip
}

/** Until a Clip Post is approved, its `slotAt` is only the time at which it is let go. */
export function waitsForFreeSlot({
  clip,
  state,
  failure,
}: {
  readonly clip?: object
  readonly state: PostState
  /** Why its making stopped. One that only failed to go out has its Slot. */
  readonly failure?: object | undefined
}): boolean {
  return clip !== undefined && (failure !== undefined || BEFORE_APPROVAL_STATES.includes(state))
}

export function readClipApproveRefusal(body: unknown): ClipApproveRefusal | null {
  if (!isRecord(body)) return null
  const { error, text } = body
  if (error === 'no_free_slot') {
    return { kind: error, text: isNotBlank(text) ? text : CLIP_NO_FREE_SLOT_LINE }
  }
  if (error !== 'credit_missing') return null
  const listed = Array.isArray(body.platforms) ? Array.from(body.platforms) : []
  const platforms = listed.filter(platform => isOneOf(PLATFORMS, platform))
  const creator = typeof body.creator === 'string' ? body.creator : ''
  return {
    kind: error,
    platforms,
    creator,
    text: isNotBlank(text) ? text : creditMissingText(platforms, creator || 'the Creator'),
  }
}
