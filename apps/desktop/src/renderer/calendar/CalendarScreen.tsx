/*
 * Shows Posts in a month, week or day grid, for the open Page or for all Pages when none is open.
 * The view and its anchor day decide what is read; the grouping, filters and feed tab only change
 * what is drawn from that data. drawnCalendar makes either cells for the month or columns for the
 * week and day, and the screen draws whichever is there. Each move to another day or view goes
 * through the show function of useRange, which also picks the slide.
 */
import {
  type Calendar,
  type CalendarFilters,
  calendarEntries,
  NO_CALENDAR_FILTERS,
} from '@vellora/records/calendar/calendar.ts'
import { DEFAULT_FEED_TAB, type FeedTab, inFeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { clockInZone, isCalendarDay } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { useContext, useMemo, useRef, useState } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import { useNow } from '../kit/state/use-now.ts'
import {
  type CalendarGrouping,
  type CalendarView,
  inSameRange,
  placedEntry,
  steppedAnchor,
  viewDays,
} from '../logic/calendar.ts'
import { calendarAccessNote } from '../logic/calendar-moves.ts'
import { localTimeZone } from '../logic/dates.ts'
import { FeedTabs } from '../shared/FeedTabs.tsx'
import { useFrame, useScreenTarget } from '../shared/frame/frame-context.ts'
import { SkipButton } from '../shared/frame/SkipButton.tsx'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { PostSheetOpenerContext } from '../shared/posts/post-sheet-opener.ts'
import { ReadProblem } from '../shared/ReadProblem.tsx'
import { CalendarToolbar } from './CalendarToolbar.tsx'
import { dayViewColumns, monthCells, weekColumns } from './calendar-columns.ts'
import { firstPost, moveAmongPosts } from './calendar-keys.ts'
import { useCalendarMoving } from './calendar-moving.ts'
import { useCalendarRead } from './calendar-read.ts'
import { type Slide, useCalendarSlide } from './calendar-slide.ts'
import type { GridContext } from './entry-open.ts'
import { calendarFilterOptions } from './filter-options.ts'
import { MonthGrid } from './MonthGrid.tsx'
import { MoveToast } from './MoveToast.tsx'
import { TimeGrid } from './TimeGrid.tsx'
import './CalendarScreen.css'

/**
 * All the choices that shape the drawing. The time and the time zone are passed beside them.
 */
type Showing = {
  readonly view: CalendarView
  readonly anchor: string
  readonly grouping: CalendarGrouping
  readonly filters: CalendarFilters
  readonly tab: FeedTab
  readonly pageId: string | undefined
}

/**
 * The key mounts the Calendar anew for another Page, so the view, the anchor day and the feed tab
 * also go back to where they start: this week, on the default tab.
 */
export function CalendarScreen() {
  const pageId = useFrame().page?.id
  // Another Page has other Pipelines, so its filters start anew.
  return <PagesCalendar key={pageId} pageId={pageId} />
}

function PagesCalendar({ pageId }: { readonly pageId: string | undefined }) {
  const now = useNow()
  // Asked again whenever now changes, so that a new time zone reaches the grids while the screen
  // is open.
  const timeZone = useMemo(localTimeZone, [now])
  const { day: today, minutes: nowMinutes } = clockInZone(now, timeZone)
  const clock = useMemo(() => ({ now, nowMinutes, timeZone }), [now, nowMinutes, timeZone])
  const { card, view, anchor, show } = useRange(today)
  const [chosenGrouping, setGrouping] = useState<CalendarGrouping>('page')
  const [filters, setFilters] = useState(NO_CALENDAR_FILTERS)
  const [tab, setTab] = useState(DEFAULT_FEED_TAB)
  // Part of todayDue, which thereby changes at each press, even if the view and the anchor stay as
  // they were. After the first press it reads "1 true" while loading and "1 false" afterwards.
  const [todayPresses, setTodayPresses] = useState(0)
  const sheet = useContext(PostSheetOpenerContext)
  const groupings: readonly CalendarGrouping[] = pageId ? ['platform'] : ['page', 'platform']
  // With one Page open there is nothing to tell apart by Page, so the chosen grouping is passed
  // over.
  const grouping = pageId ? 'platform' : chosenGrouping

  // When a read fails, isUnknown tells the two cases below apart: with it the failure takes the
  // place of the grid, without it the last seen Posts stay under a notice.
  const { data, isUnknown, reader, refresh } = useCalendarRead(view, anchor)
  const { pages, options, counts, cells, columns } = useMemo(
    () => drawnCalendar(data, { view, anchor, grouping, filters, tab, pageId }, now, timeZone),
    [data, view, anchor, grouping, filters, tab, pageId, now, timeZone],
  )
  const moving = useCalendarMoving({
    pageOf: id => pages.get(id),
    shown: data,
    ...{ timeZone, grouping, refresh },
  })

  // Pressing the section's entry again leads back to today, but only while today is outside the
  // range shown.
  useRepressEntry(inSameRange(view, anchor, today) ? undefined : { close: () => show(view, today) })
  // A target without a proper calendar day is ignored and leaves the range as it is.
  useScreenTarget(({ day }) => isCalendarDay(day) && show(view, day))

  // Stays undefined when no Page is open, and also while the data doesn't contain the open one.
  const page = pageId === undefined ? undefined : pages.get(pageId)
  const accessNote = page && calendarAccessNote(page.access)
  const context: GridContext = {
    today,
    todayDue: `${todayPresses} ${reader.phase === 'loading'}`,
    pages,
    marksPages: !pageId,
    moving,
    onOpenDay: day => show('day', day),
    onOpenPost: sheet?.open,
  }
  return (
    <div className="calendar screen-fill" aria-busy={reader.phase === 'loading'}>
      <SkipButton words={t('Skip to the Posts. The arrow keys go from day to day.')} to={firstPost} />
      <PageHeader tight title={t('Calendar')} />
      <CalendarToolbar
        {...{ view, anchor, grouping, groupings, filters, options }}
        onToday={() => {
          show(view, today)
          setTodayPresses(presses => presses + 1)
        }}
        onStep={step => show(view, steppedAnchor(view, anchor, step))}
        onView={next => show(next, anchor)}
        onGrouping={setGrouping}
        onFilters={setFilters}
      />
      <FeedTabs tab={tab} counts={reader.phase === 'ready' ? counts : undefined} onTab={setTab} />
      {accessNote && (
        <p className="cal-aside vl-small vl-muted">
          <Icon name="lock" size={13} /> {accessNote}
        </p>
      )}
      {reader.phase === 'failed' && !isUnknown && (
        <ReadProblem
          read={{
            ...reader,
            message: `${reader.message} ${t('These are the Posts as they were last seen.')}`,
          }}
        />
      )}
      {reader.phase === 'failed' && isUnknown ? (
        <FailedBox
          title={t('The Calendar did not open')}
          message={reader.message}
          onRetry={reader.retryable ? reader.reload : undefined}
        />
      ) : (
        // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the Posts in it
        <div ref={card} className="cal-card" onKeyDown={moveAmongPosts}>
          {cells && <MonthGrid cells={cells} context={context} />}
          {columns && <TimeGrid columns={columns} context={context} clock={clock} />}
        </div>
      )}
      {view === 'day' && grouping === 'platform' && (
        <p className="cal-aside vl-small vl-muted">
          {t(
            "Grouped by platform, a Post with three Channels shows three times. Dragging one moves only that Channel's time.",
          )}
        </p>
      )}
      <MoveToast moving={moving} />
    </div>
  )
}

/** The view and the day that it is anchored on. `card` goes on the element around the grid, which slides. */
function useRange(today: string) {
  const card = useRef<HTMLDivElement>(null)
  const [view, setView] = useState<CalendarView>('week')
  // Only the first value of today counts. When midnight passes, the grid stays on the day it was
  // anchored on.
  const [anchor, setAnchor] = useState(today)
  const [slide, setSlide] = useState<Slide>({ count: 0, way: 'fade' })
  const takePicture = useCalendarSlide(card, slide)

  // Picks the movement: another view fades, another range in the same view slides, and a day
  // within the range already shown causes neither.
  function show(nextView: CalendarView, day: string) {
    // Goes up with each slide, so that two steps in the same direction can still be told apart.
    const count = slide.count + 1
    if (nextView !== view) setSlide({ count, way: 'fade' })
    else if (!inSameRange(view, anchor, day)) {
      // Comes before the state changes, while the card still shows the range that is about to
      // leave.
      takePicture()
      // Days are compared as text, which works only for a form whose text order is also the order
      // in time, with the year first and fixed widths.
      setSlide({ count, way: day > anchor ? 'next' : 'previous' })
    }
    setView(nextView)
    // Set even when nothing slides, so a day within the same week still becomes the anchor for the
    // next step or change of view.
    setAnchor(day)
  }

  return { card, view, anchor, show }
}

/**
 * Works only from its arguments, so the caller can keep the result until one of them changes.
 */
function drawnCalendar(data: Calendar, showing: Showing, now: number, timeZone: string) {
  const { view, anchor, grouping, filters, tab, pageId } = showing
  const options = calendarFilterOptions(data, pageId)
  const entries = calendarEntries(data, now, { pageId, filters })
  const days = new Set(viewDays(view, anchor))
  // An entry's day depends on the time zone: late evening in one is the next morning in another.
  // So entries are placed first and then held against the days shown.
  const inRange = entries
    .map(entry => placedEntry(entry, entry.at, timeZone))
    .filter(({ day }) => days.has(day))
  const inTab = (which: FeedTab) => inRange.filter(({ entry }) => inFeedTab(entry.format, which))
  // Counted after the filters but before the feed tab, so switching tabs doesn't change the
  // numbers on them.
  const common = {
    cells: undefined,
    columns: undefined,
    options,
    pages: new Map(data.pages.map(page => [page.id, page])),
    counts: { all: inRange.length, feed: inTab('feed').length, stories: inTab('stories').length },
  }
  if (view === 'month') return { ...common, cells: monthCells(inTab(tab), anchor) }
  if (view === 'week') return { ...common, columns: weekColumns(inTab(tab), anchor) }
  // The day view starts from the entries before they were narrowed to the range and passes the
  // time zone along, leaving the placing to dayViewColumns. Grouped by platform, a Post appears
  // once for each Channel, and a Channel can be moved to a time of its own, so the Post's single
  // time would not be enough to choose by.
  const narrowed = entries.filter(({ format }) => inFeedTab(format, tab))
  return { ...common, columns: dayViewColumns(narrowed, anchor, grouping, options, timeZone) }
}
