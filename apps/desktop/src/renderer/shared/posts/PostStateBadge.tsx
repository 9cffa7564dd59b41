/*
 * Shows a Post's state as a coloured badge. `postStateChip` picks the tone and words, and the
 * badge passes its other props on untouched.
 */
import { POST_STATE_NAMES } from '@vellora/records/calendar/calendar.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MakingOutlook } from '@vellora/records/posts/making-outlook.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import { Badge, type BadgeProps } from '../../kit/controls/Chip.tsx'
import type { Tone } from '../../kit/display/tone.ts'
import { postStateTone } from '../../logic/posts/post-kinds.ts'

type ShownState = { readonly state: PostState; readonly outlook?: MakingOutlook | undefined }

export function PostStateBadge({
  state,
  outlook,
  ...badge
}: Omit<BadgeProps, 'tone' | 'children'> & ShownState) {
  const { tone, label } = postStateChip({ state, outlook })
  return (
    <Badge {...badge} tone={tone}>
      {label}
    </Badge>
  )
}

/** A state's colour and name; also the props of its `StateMark`. */
export function postStateChip({ state, outlook }: ShownState): {
  readonly tone: Tone
  readonly label: string
} {
  // The outlook wins over the state: whatever `state` is, a Post with 'waits_for_resume' reads On
  // hold. Other outlooks change nothing here.
  return outlook === 'waits_for_resume'
    ? { tone: 'waiting', label: t('On hold') }
    : { tone: postStateTone(state), label: t(POST_STATE_NAMES[state]) }
}
