import { dayWords } from '@vellora/records/core/calendar-days.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { useRef } from 'react'
import { classNames } from '../kit/class-names.ts'
import { useMeasuring } from '../kit/state/use-measuring.ts'
import type { PlacedEntry } from '../logic/calendar.ts'
import type { MonthCell } from './calendar-columns.ts'
import { EntryStateMark } from './EntryStateMark.tsx'
import {
  entryOpenName,
  entryOpenProps,
  type GridContext,
  guideAnchors,
  stateNameOf,
  toneOf,
} from './entry-open.ts'
import { PageMark } from './PageMark.tsx'
import { IN_ITS_GRID, monthMinColumnWidth, useTodayInView } from './time-grid-measures.ts'

type Shared = { readonly context: GridContext; readonly anchorOf: ReturnType<typeof guideAnchors> }

const COUNT_SHOWN_ABOVE = 3

export function MonthGrid({
  cells,
  context,
}: {
  readonly cells: readonly MonthCell[]
  readonly context: GridContext
}) {
  const grid = useRef<HTMLDivElement>(null)
  useMeasuring(grid, cells, month => {
    month.style.gridTemplateColumns = `repeat(7, minmax(${monthMinColumnWidth(month)}px, 1fr))`
    followToday()
  })
  const { followToday } = useTodayInView(
    grid,
    month => {
      month.scrollTo({ top: 0 })
      month.querySelector('.cal-cell:has([aria-current])')?.scrollIntoView(IN_ITS_GRID)
    },
    [cells[0]?.day, context.todayDue],
  )

  const anchorOf = guideAnchors(cells.flatMap(({ shown, open }) => [...shown, ...open]))
  return (
    <div className="cal-grid">
      <div ref={grid} className="cal-scroll cal-month">
        {cells.slice(0, 7).map(({ day }) => (
          <div key={day} className="cal-head" aria-hidden="true">
            {dayWords(day).weekday}
          </div>
        ))}
        {cells.map(cell => (
          <MonthCellView key={cell.day} {...{ cell, context, anchorOf }} />
        ))}
      </div>
    </div>
  )
}

export function MonthEntry({ placed, context, anchorOf }: Shared & { readonly placed: PlacedEntry }) {
  const { entry, time } = placed
  const tone = toneOf(entry)
  return (
    <div
      className="cal-entry cal-line"
      data-entry={entry.kind}
      data-tone={tone}
      data-time={time}
      title={[entry.title, stateNameOf(entry)].filter(Boolean).join(' · ')}
      {...anchorOf(placed)}
      {...entryOpenProps(entry, context.onOpenPost, entryOpenName(placed))}
      {...context.moving.pickUp({ placed })}
    >
      {context.marksPages && <PageMark page={context.pages.get(entry.pageId)} />}
      {/* A month has no room for a tick on every past Post. Its edge is whole, and a coming one's dashed. */}
      {tone !== 'published' && <EntryStateMark entry={entry} />}
      <bdi className="cal-title vl-truncate">{entry.title}</bdi>
    </div>
  )
}

function MonthCellView({ cell, context, anchorOf }: Shared & { readonly cell: MonthCell }) {
  const { day, inMonth, count, shown, more, open } = cell
  const { weekdayLong: weekday, date, monthLong: month } = dayWords(day)
  const { moving, today, onOpenDay } = context
  return (
    <div
      className={classNames('cal-cell', !inMonth && 'is-outside', moving.isOver({ day }) && 'is-over')}
      data-day={day}
      {...moving.dropOn(() => ({ day }))}
    >
      <div className="cal-cell-head">
        <button
          type="button"
          aria-current={day === today ? 'date' : undefined}
          aria-label={t('Open {weekday} {date} {month}', { weekday, date, month })}
          onClick={() => onOpenDay(day)}
        >
          <b className="cal-date">{date}</b>
        </button>
        {count > COUNT_SHOWN_ABOVE && <span className="vl-count">{count}</span>}
      </div>
      {shown.map(placed => (
        <MonthEntry key={placed.entry.key} {...{ placed, context, anchorOf }} />
      ))}
      {more > 0 && (
        <button type="button" className="cal-more" onClick={() => onOpenDay(day)}>
          {t('+{count} more', { count: more })}
        </button>
      )}
      {open[0] && (
        <div
          className="cal-entry cal-line"
          data-entry="slot"
          title={open.map(({ time, entry }) => `${time} ${entry.title}`).join('\n')}
          {...anchorOf(open[0])}
        >
          <span className="vl-truncate">{tn(open.length, '{count} open Slot', '{count} open Slots')}</span>
        </div>
      )}
    </div>
  )
}
