import type { CalendarEntry } from '@vellora/records/calendar/calendar.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { TONE_ICONS } from '../kit/display/tone.ts'
import { postStateTone } from '../logic/posts/post-kinds.ts'

/** Colours alone would not tell the states apart. Scheduled is the plain one, and nobody's has a dashed edge. */
export function EntryStateMark({ state }: Pick<CalendarEntry, 'state'>) {
  if (!state || state === 'scheduled' || state === 'unclaimed') return null
  return (
    <span className="cal-state" aria-hidden="true">
      <Icon name={TONE_ICONS[postStateTone(state)]} size={12} strokeWidth={2.5} />
    </span>
  )
}
