import { t } from '@vellora/records/core/words.ts'
import { SLOTS_KEPT_FILLED } from '@vellora/records/pipelines/cadence/slot-fill.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import type { PlannedSlotRow } from '../../logic/pipelines/cadence.ts'
import './PlannedSlotList.css'

type PlannedSlotListProps = {
  readonly slots: readonly PlannedSlotRow[]
  readonly head: { readonly state: PipelineState }
}

const PLACES = Array.from({ length: SLOTS_KEPT_FILLED }, (_, place) => place)

export function PlannedSlotList({ slots, head }: PlannedSlotListProps) {
  return (
    <ol className="planned-slots" aria-label={slotsTitle(head.state)}>
      {PLACES.map(place => {
        const slot = slots[place]
        return (
          <li
            key={place}
            className={slot ? 'vl-card' : 'vl-dashed'}
            {...(place === 0 && slot && guideTarget('builder.slots'))}
          >
            {slot ? (
              <Slot {...slot} />
            ) : (
              <>
                <Icon name="clockOff" size={20} />
                {t('No Slot')}
              </>
            )}
          </li>
        )
      })}
    </ol>
  )
}

export function slotsTitle(state: PipelineState): string {
  return state === 'draft' || state === 'trial' ? t('Planned Slots') : t('Next Slots')
}

function Slot({ day, time, remark, channels }: PlannedSlotRow) {
  return (
    <>
      <b className="vl-title-2 vl-tabular">{time}</b>
      <span className="vl-small vl-muted">{remark ? `${day} · ${remark}` : day}</span>
      {channels.length > 0 && (
        <ul
          className="vl-small"
          aria-label={t('When each Channel publishes on {day} at {time}', { day, time })}
        >
          {channels.map(channel => (
            <li key={channel.channelId}>
              <PlatformMark platform={channel.platform} size="sm" decorative />
              <span className="vl-truncate" dir="auto" title={channel.label}>
                {channel.label}
              </span>
              <b className="vl-tabular">{channel.time}</b>
              {channel.note && <span className="planned-slot-note vl-muted">{channel.note}</span>}
            </li>
          ))}
        </ul>
      )}
    </>
  )
}
