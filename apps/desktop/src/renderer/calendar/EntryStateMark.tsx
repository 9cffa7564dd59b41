import type { CalendarEntry } from '@vellora/records/calendar/calendar.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { TONE_ICONS } from '../kit/display/tone.ts'
import { toneOf } from './entry-open.ts'

/** Colours alone would not tell the states apart. Scheduled is the plain one, and nobody's has a dashed edge. */
export function EntryStateMark({ entry }: { readonly entry: CalendarEntry }) {
  const tone = toneOf(entry)
  if (!tone || entry.state === 'scheduled' || entry.state === 'unclaimed') return null
  return (
    <span className="cal-state" aria-hidden="true">
      <Icon name={TONE_ICONS[tone]} size={12} strokeWidth={2.5} />
    </span>
  )
}
