import type { Calendar } from '@vellora/records/calendar/calendar.ts'
import { daysWindow, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { type ReadState, useRead } from '../kit/state/use-read.ts'
import { type CalendarView, viewDays } from '../logic/calendar.ts'

type CalendarRead = {
  readonly data: Calendar
  /** The days can't be read, and `data` is not what was last seen of them. */
  readonly isUnknown: boolean
  readonly reader: ReadState<Calendar>
  readonly refresh: () => void
}

const EMPTY_CALENDAR: Calendar = { pages: [], pipelines: [], posts: [], slots: [] }
/** A burst of pushed changes costs one read. */
const QUIET_MS = 250
const READ_EVERY_MS = 5 * MINUTE_MS

export function calendarQuestion(view: CalendarView, anchor: string) {
  const days = viewDays(view, anchor)
  const { from, until } = daysWindow(days[0] ?? anchor, days.at(-1) ?? anchor)
  return {
    ask: () => window.vellora.calendar.read(from, until),
    key: `${from} ${until}`,
    remember: 'calendar',
  }
}

export function useCalendarRead(view: CalendarView, anchor: string): CalendarRead {
  const { ask, key, remember } = calendarQuestion(view, anchor)
  const reader = useRead(ask, key, { refreshOnFocus: true, remember, onlyUntilRead: true })

  const [drawn, setDrawn] = useState(EMPTY_CALENDAR)
  const [drawnKey, setDrawnKey] = useState<string>()
  const isOtherRange = drawnKey !== key
  if (reader.phase === 'ready' && isOtherRange) setDrawnKey(key)
  const isUnknown = reader.phase === 'failed' && isOtherRange
  const read = reader.phase === 'ready' ? reader.value : isUnknown ? EMPTY_CALENDAR : drawn

  const [hasFailed, setHasFailed] = useState(false)
  const fails = reader.phase === 'failed' || (reader.phase === 'ready' && reader.mayBeOld === true)
  if (reader.phase !== 'loading' && fails !== hasFailed) setHasFailed(fails)
  // Pictures that failed as well are asked for again once their Posts are drawn anew.
  const isNew = isOtherRange || (hasFailed && !fails)
  // Most later reads of a range bring what is drawn already, and a full month takes long to draw.
  const data = useMemo(
    () => (read === drawn || (!isNew && JSON.stringify(read) === JSON.stringify(drawn)) ? drawn : read),
    [read, drawn, isNew],
  )
  if (data !== drawn) setDrawn(data)

  const reload =
    reader.phase === 'ready' || (reader.phase === 'failed' && reader.retryable) ? reader.reload : undefined
  const [isReadDue, setReadDue] = useState(false)
  useEffect(() => {
    if (!isReadDue || !reload) return
    setReadDue(false)
    reload()
  }, [isReadDue, reload])

  const readIfFree = useEffectEvent(() => reload?.())
  useEffect(() => {
    let quiet: ReturnType<typeof setTimeout> | undefined
    const period = setInterval(() => readIfFree(), READ_EVERY_MS)
    const stop = window.vellora.calendar.onChanged(() => {
      clearTimeout(quiet)
      quiet = setTimeout(() => setReadDue(true), QUIET_MS)
    })
    return () => {
      stop()
      clearTimeout(quiet)
      clearInterval(period)
    }
  }, [])

  return { data, isUnknown, reader, refresh: () => setReadDue(true) }
}
