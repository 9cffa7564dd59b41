import { platformName } from '@vellora/records/channels/channel.ts'
import { dayWords } from '@vellora/records/core/calendar-days.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { t } from '@vellora/records/core/words.ts'
import { useMemo, useRef, useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { longDayText } from '../kit/controls/month-days.ts'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { useMeasuring } from '../kit/state/use-measuring.ts'
import type { PlacedEntry } from '../logic/calendar.ts'
import {
  BLOCK_MIN_HEIGHT_PX,
  clockText,
  gridHeight,
  HOUR_HEIGHT_PX,
  HOURS_IN_GRID,
  heightOfTime,
  hourAtHeight,
  type TimeGridBlock,
  type TimeGridLayout,
  timeGridLayout,
} from '../logic/time-grid.ts'
import { PostListContext } from '../shared/posts/full-screen-context.ts'
import { type ColumnHead, type GridColumn, hourTarget } from './calendar-columns.ts'
import { type GridContext, guideAnchors } from './entry-open.ts'
import { PageMark } from './PageMark.tsx'
import { type Clock, lookOf, TimeGridEntry, type TimeGridEntryProps } from './TimeGridEntry.tsx'
import {
  IN_ITS_GRID,
  timeGridMinColumnWidth,
  useDrawnDepth,
  useFirstHourScroll,
  useSeenTops,
  useTodayInView,
} from './time-grid-measures.ts'

type TimeGridProps = {
  readonly columns: readonly GridColumn[]
  readonly context: GridContext
  readonly clock: Clock
}

const HOURS = Array.from({ length: HOURS_IN_GRID }, (_, hour) => hour)
const FIRST_HOUR_WHEN_EMPTY = 8
const GAP_ABOVE_FIRST_HOUR_PX = 8

export function TimeGrid({ columns, context, clock }: TimeGridProps) {
  const grid = useRef<HTMLDivElement>(null)
  const heads = useRef<HTMLDivElement>(null)
  /** How far the heads followed the body. The focus scrolls them too, and then the body follows them. */
  const headsFollowed = useRef(0)
  const body = useRef<HTMLElement>(null)
  /** By look. */
  const [heights, setHeights] = useState<Readonly<Record<string, number>>>({})
  const drawn = useMemo(() => columns.flatMap(column => column.placed), [columns])
  const looks = useMemo(() => new Map(drawn.map(each => [each, lookOf(each, clock)])), [drawn, clock])
  const samples = useMemo(() => samplesOf(looks), [looks])
  const anchorOf = useMemo(() => guideAnchors(drawn), [drawn])
  const postList = useMemo(() => ({ listId: 'calendar', posts: coveredPosts(drawn) }), [drawn])

  const { blocks, layout } = useMemo(() => {
    const heightOf = (placed: PlacedEntry) => heights[looks.get(placed) ?? ''] ?? BLOCK_MIN_HEIGHT_PX
    const blocks = columns.map(({ placed }) =>
      placed.map(each => ({ minutes: each.minutes, height: heightOf(each) })),
    )
    return { blocks, layout: timeGridLayout(blocks, HOUR_HEIGHT_PX) }
  }, [columns, looks, heights])
  const firstHour =
    drawn.length > 0 ? Math.floor(Math.min(...drawn.map(each => each.minutes)) / 60) : FIRST_HOUR_WHEN_EMPTY
  const firstTop = heightOfTime(layout, firstHour * 60) - GAP_ABOVE_FIRST_HOUR_PX
  const scroll = useFirstHourScroll(body, firstHour, firstTop)
  const range = drawn.length > 0 && columns[0]?.key
  const drawnTo = firstTop + useDrawnDepth(range, gridHeight(layout) - firstTop)
  const { isSeen, see } = useSeenTops(range)
  // What is in view is known once one of each look has been measured.
  const isMeasured = Object.keys(heights).length > 0
  const isDrawn = (placed: PlacedEntry, top = 0) =>
    samples.has(placed) || (isMeasured && (top < drawnTo || isSeen(top)))

  useMeasuring(grid, columns, element => {
    const boxes = [...element.querySelectorAll<HTMLElement>('[data-sample]')]
    const heads = element.querySelectorAll<HTMLElement>('.cal-head')
    const columnWidth = timeGridMinColumnWidth(boxes, [...heads])
    for (const row of element.querySelectorAll<HTMLElement>('.cal-row'))
      row.style.setProperty('--column-min', `${columnWidth}px`)
    const sampled = [...samples].map(placed => looks.get(placed))
    const measured = Object.fromEntries(boxes.map((box, place) => [sampled[place], box.offsetHeight]))
    setHeights(last => (sameJson(last, measured) ? last : measured))
    scroll.follow()
    followToday()
    seeBody()
  })

  function seeBody() {
    const { scrollTop: top = 0, clientHeight = 0 } = body.current ?? {}
    if (top + clientHeight > drawnTo) see(top)
  }

  // A week that scrolls sideways has today as its first whole day.
  const { followToday } = useTodayInView(
    heads,
    row => {
      // From right to left, Chromium would scroll the first day a little under the hours.
      const today = row.querySelector('.cal-corner + * ~ [aria-current]')
      today?.scrollIntoView({ ...IN_ITS_GRID, inline: 'start' })
      body.current?.scrollTo({ left: today ? row.scrollLeft : 0 })
    },
    [columns[0]?.key, context.todayDue],
  )

  const ofToday = columns.flatMap(({ day, placed }, across) =>
    day === context.today
      ? placed.map(({ minutes }, down) => ({ minutes, top: layout.tops[across]?.[down] ?? 0 }))
      : [],
  )
  const nowTop = heightOfTime(layout, clock.nowMinutes, ofToday)
  return (
    <div ref={grid} className="cal-grid cal-time" style={{ '--columns': columns.length }}>
      <div
        ref={heads}
        className="cal-heads"
        onScroll={({ currentTarget: { scrollLeft: left } }) => {
          if (left !== headsFollowed.current) body.current?.scrollTo({ left })
        }}
      >
        <div className="cal-row">
          <div className="cal-corner" />
          {columns.map(column => (
            <ColumnHeadView key={column.key} column={column} context={context} />
          ))}
        </div>
      </div>
      <section
        ref={body}
        className="cal-scroll"
        aria-label={t('Hours of the day')}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to scroll it
        tabIndex={0}
        {...scroll.handlers}
        onScroll={({ currentTarget: { scrollLeft: left } }) => {
          heads.current?.scrollTo({ left })
          headsFollowed.current = heads.current?.scrollLeft ?? left
          seeBody()
        }}
      >
        <div className="cal-row">
          <div className="cal-hours" aria-hidden="true">
            {HOURS.map(hour => (
              <div key={hour} style={{ height: layout.hours[hour] }}>
                {clockText(hour * 60)}
              </div>
            ))}
          </div>
          <PostListContext value={postList}>
            {columns.map((column, across) => (
              <TimeGridColumn
                key={column.key}
                {...{ column, layout, nowTop, context, clock, anchorOf, samples, isDrawn }}
                blocks={blocks[across] ?? []}
                tops={layout.tops[across] ?? []}
              />
            ))}
          </PostListContext>
        </div>
      </section>
    </div>
  )
}

export function TimeGridColumn({
  layout,
  blocks,
  tops,
  nowTop,
  isDrawn,
  ...shared
}: Omit<TimeGridEntryProps, 'placed' | 'top' | 'height'> & {
  readonly isDrawn: (placed: PlacedEntry, top: number | undefined) => boolean
  readonly layout: TimeGridLayout
  readonly blocks: readonly TimeGridBlock[]
  readonly tops: readonly number[]
  readonly nowTop: number
}) {
  const { column, context } = shared
  const { day, placed } = column
  const targetAt = (hour: number) => hourTarget(column, hour)
  const bottoms = tops.map((top, down) => top + (blocks[down]?.height ?? 0))
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset lays all it holds out anew for each Post that is added
    <div
      role="group"
      className={classNames('cal-column', day < context.today && 'is-past')}
      aria-label={column.head.kind === 'day' ? longDayText(day) : headWords(column.head)}
      data-day={day}
      // A late entry reaches past midnight. There, too, each day takes what is dropped.
      style={{ minHeight: Math.max(0, ...bottoms) }}
      {...context.moving.dropOn(({ clientY, currentTarget }) =>
        targetAt(hourAtHeight(layout, clientY - currentTarget.getBoundingClientRect().top)),
      )}
    >
      {HOURS.map(hour => (
        <div
          key={hour}
          className={classNames('cal-hour', context.moving.isOver(targetAt(hour)) && 'is-over')}
          style={{ height: layout.hours[hour] }}
        />
      ))}
      {day === context.today && <div className="cal-now" style={{ top: nowTop }} />}
      {placed.map(
        (each, down) =>
          isDrawn(each, tops[down]) && (
            <TimeGridEntry
              key={each.entry.key}
              {...shared}
              placed={each}
              top={tops[down]}
              height={blocks[down]?.height}
            />
          ),
      )}
    </div>
  )
}

/** The first entry of each look. Measuring every entry of a full week takes longer than drawing it. */
function samplesOf(looks: ReadonlyMap<PlacedEntry, string>): ReadonlySet<PlacedEntry> {
  const firsts = new Map([...looks].reverse().map(([placed, look]) => [look, placed]))
  return new Set([...looks.keys()].filter(placed => firsts.get(looks.get(placed) ?? '') === placed))
}

function ColumnHeadView({ column: { head, day }, context }: Pick<TimeGridEntryProps, 'column' | 'context'>) {
  if (head.kind === 'day') {
    const { weekday, date } = dayWords(day)
    return (
      <button
        type="button"
        className="cal-head"
        aria-current={day === context.today ? 'date' : undefined}
        onClick={() => context.onOpenDay(day)}
      >
        {weekday} <b className="cal-date">{date}</b>
      </button>
    )
  }
  const words = headWords(head)
  return (
    <div className="cal-head" title={words}>
      {head.kind === 'page' && <PageMark page={head.page} />}
      {head.kind === 'platform' && <PlatformMark platform={head.platform} size="sm" decorative />}
      <b className="vl-truncate" dir="auto">
        {words}
      </b>
    </div>
  )
}

function headWords(head: Exclude<ColumnHead, { kind: 'day' }>): string {
  if (head.kind === 'page') return head.page.name
  return head.kind === 'platform' ? platformName(head.platform) : head.words
}

/** Each Post once, though it may stand in several columns. */
function coveredPosts(drawn: readonly PlacedEntry[]) {
  return [...new Set(drawn.map(({ entry }) => entry))].flatMap(({ postId: id, pageId, cover, format }) =>
    id && cover ? [{ id, pageId, cover, format }] : [],
  )
}
