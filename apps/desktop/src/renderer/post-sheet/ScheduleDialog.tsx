import { dayInZone } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { SCHEDULE_DEFAULT_LEAD_MS } from '@vellora/records/posts/schedule-time.ts'
import { useState } from 'react'
import { Button } from '../kit/Button.tsx'
import { DateField } from '../kit/DateField.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { Field } from '../kit/Field.tsx'
import { useNow } from '../kit/use-now.ts'
import { localTimeZone } from '../logic/dates.ts'
import { checkScheduleTime, firstScheduleTime } from '../logic/posts/post-approval.ts'
import { dayAndTime } from '../logic/posts/post-channels.ts'

type ScheduleProps = {
  readonly busy: boolean
  readonly onPick: (at: string) => void
  readonly onClose: () => void
}

export function ScheduleDialog({ busy, onPick, onClose }: ScheduleProps) {
  const zone = localTimeZone()
  const [pressedAt, setPressedAt] = useState(0)
  const now = Math.max(useNow(), pressedAt)
  const [{ day, time }, setPicked] = useState(() => firstScheduleTime(now, zone, SCHEDULE_DEFAULT_LEAD_MS))
  const { at, problem } = checkScheduleTime(day, time, now, zone)
  const today = dayInZone(now, zone)

  function submit(): void {
    setPressedAt(Date.now())
    const checked = checkScheduleTime(day, time, Date.now(), zone)
    if (checked.at && !busy) onPick(checked.at)
  }

  return (
    <Dialog
      title={t('Schedule this Post')}
      text={t('Scheduling approves it for the time you pick.')}
      busy={busy}
      onClose={onClose}
      onSubmit={submit}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {t('Cancel')}
          </Button>
          <Button variant="primary" type="submit" disabled={busy || !at}>
            {t('Schedule')}
          </Button>
        </>
      }
    >
      <DateField
        label={t('Day')}
        value={day}
        today={today}
        earliest={today}
        disabled={busy}
        onChange={next => setPicked({ day: next, time })}
      />
      <Field
        type="time"
        label={t('Time')}
        value={time}
        error={problem}
        disabled={busy}
        onChange={event => setPicked({ day, time: event.target.value })}
      />
      <p role="status" className="vl-small vl-muted">
        {at && t('It goes out {when}.', { when: dayAndTime(at, now, zone) })}
      </p>
    </Dialog>
  )
}
