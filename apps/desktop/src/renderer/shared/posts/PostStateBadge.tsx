import { POST_STATE_NAMES } from '@vellora/records/calendar/calendar.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import { Badge, type BadgeProps } from '../../kit/controls/Chip.tsx'
import type { Tone } from '../../kit/display/tone.ts'
import { postStateTone } from '../../logic/posts/post-kinds.ts'

export function PostStateBadge({
  state,
  ...badge
}: Omit<BadgeProps, 'tone' | 'children'> & { readonly state: PostState }) {
  const { tone, label } = postStateChip(state)
  return (
    <Badge {...badge} tone={tone}>
      {label}
    </Badge>
  )
}

/** A state's colour and name; also the props of its `StateMark`. */
export function postStateChip(state: PostState): { readonly tone: Tone; readonly label: string } {
  return { tone: postStateTone(state), label: t(POST_STATE_NAMES[state]) }
}
