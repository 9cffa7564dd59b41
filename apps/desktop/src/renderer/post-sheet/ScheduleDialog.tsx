import { platformsNamed } from '@vellora/records/channels/channel-login.ts'
import { clockInZone, type ZoneClock } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { ALL_DISCONNECTED } from '@vellora/records/post-sheet/changes/approval-rules.ts'
import { loginEnded, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import { SCHEDULE_DEFAULT_LEAD_MS } from '@vellora/records/posts/schedule-time.ts'
import { useEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { DateField } from '../kit/controls/DateField.tsx'
import { TimeField } from '../kit/controls/TimeField.tsx'
import { useNow } from '../kit/state/use-now.ts'
import { useRead } from '../kit/state/use-read.ts'
import { localTimeZone } from '../logic/dates.ts'
import { checkScheduleTime, firstScheduleTime } from '../logic/posts/post-approval.ts'
import { dayAndTime } from '../logic/posts/post-channels.ts'
import { SheetDialog } from './SheetDialog.tsx'

type ScheduleProps = {
  readonly pageId: string
  readonly words: Readonly<Record<'title' | 'intro' | 'confirm', string>>
  readonly leadMs?: number
  /** The time that it has now. */
  readonly from?: string
  readonly channels: readonly PostChannel[]
  /** Whether it goes out then without anybody doing more. */
  readonly goesOut?: boolean
  readonly busy: boolean
  readonly refusal: { readonly title: string; readonly text: string } | undefined
  readonly onPick: (at: string) => void
  readonly onEdit: () => void
  readonly onClose: () => void
}

/** A time is picked on the Page's clock, or on this Computer's when the Page can't be read. */
export function ScheduleDialog(props: ScheduleProps) {
  const page = useRead(() => window.vellora.pageSettings.read(props.pageId), props.pageId)
  if (page.phase === 'loading') return null
  return <ScheduleForm {...props} zone={page.phase === 'ready' ? page.value.timeZone : localTimeZone()} />
}

function ScheduleForm({
  words,
  leadMs = SCHEDULE_DEFAULT_LEAD_MS,
  from,
  channels,
  goesOut = false,
  zone,
  busy,
  refusal,
  onPick,
  onEdit,
  onClose,
}: ScheduleProps & { readonly zone: string }) {
  const [refusedAt, setRefusedAt] = useState(0)
  const now = Math.max(useNow(), refusedAt)
  const [picked, setPicked] = useState<Pick<ZoneClock, 'day' | 'time'>>(() =>
    from && Date.parse(from) > now ? clockInZone(from, zone) : firstScheduleTime(now, zone, leadMs),
  )
  const { day, time } = picked
  const { at, problem, dayProblem } = checkScheduleTime(day, time, now, zone)
  const clock = clockInZone(now, zone)

  // The confirming button is disabled by then, and has lost the focus.
  const status = useRef<HTMLParagraphElement>(null)
  useEffect(() => {
    if (refusal?.text || refusedAt > 0) status.current?.closest<HTMLElement>('[role=dialog]')?.focus()
  }, [refusal?.text, refusedAt])

  function edit(changed: Partial<typeof picked>): void {
    setPicked({ ...picked, ...changed })
    onEdit()
  }

  function submit(): void {
    const checked = checkScheduleTime(day, time, Date.now(), zone)
    if (checked.at) onPick(checked.at)
    else setRefusedAt(Date.now())
  }

  return (
    <SheetDialog
      title={words.title}
      text={words.intro}
      problem={
        refusal && (
          <>
            <b>{refusal.title}</b>
            <p>{refusal.text}</p>
          </>
        )
      }
      busy={busy}
      onClose={onClose}
      onSubmit={submit}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {t('Cancel')}
          </Button>
          <Button variant="primary" type="submit" disabled={busy || !at} aria-busy={busy}>
            {words.confirm}
          </Button>
        </>
      }
    >
      <DateField
        label={t('Day')}
        value={day}
        today={clock.day}
        earliest={clock.day}
        error={dayProblem}
        disabled={busy}
        onChange={next => edit({ day: next })}
      />
      <TimeField
        label={t('Time')}
        value={time}
        hint={
          clock.time !== clockInZone(now, localTimeZone()).time &&
          t("On the Page's clock ({zone}).", { zone })
        }
        error={problem}
        disabled={busy}
        onChange={next => edit({ time: next })}
      />
      <p ref={status} role="status" className="vl-small vl-muted">
        {at && summary(dayAndTime(at, now, zone), channels, goesOut)}
      </p>
    </SheetDialog>
  )
}

function summary(when: string, channels: readonly PostChannel[], goesOut: boolean): string {
  if (!goesOut) return t('It goes out {when} if it is made and approved by then.', { when })
  const ticked = channels.filter(({ included }) => included)
  if (ticked.length === 0) return t('It goes out {when}.', { when })
  const reached = ticked.filter(channel => !loginEnded(channel)).map(({ platform }) => platform)
  return reached.length === 0
    ? t(ALL_DISCONNECTED)
    : t('It goes out {when} on {platforms}.', { when, platforms: platformsNamed(reached) })
}
