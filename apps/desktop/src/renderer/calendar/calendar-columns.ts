import type { CalendarEntry, CalendarPage } from '@vellora/records/calendar/calendar.ts'
import type { Platform } from '@vellora/records/channels/channel.ts'
import { dayWords } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  type CalendarGrouping,
  calendarColumns,
  inDrawnOrder,
  inSameRange,
  type PlacedEntry,
  viewDays,
} from '../logic/calendar.ts'
import type { DropTarget } from '../logic/calendar-moves.ts'
import type { CalendarFilterOptions } from './filter-options.ts'

export type ColumnHead =
  | { readonly kind: 'day' }
  | { readonly kind: 'page'; readonly page: CalendarPage }
  | { readonly kind: 'platform'; readonly platform: Platform }
  | { readonly kind: 'words'; readonly words: string }

export type GridColumn = {
  readonly key: string
  readonly day: string
  readonly head: ColumnHead
  readonly placed: readonly PlacedEntry[]
  /** A drop into another column is refused. */
  readonly keepsPosts?: boolean
  readonly platform?: Platform | null
}

export type MonthCell = {
  readonly day: string
  readonly inMonth: boolean
  readonly count: number
  readonly shown: readonly PlacedEntry[]
  readonly more: number
  readonly open: readonly PlacedEntry[]
}

const POSTS_IN_CELL = 3

export function weekColumns(placed: readonly PlacedEntry[], anchor: string): readonly GridColumn[] {
  return viewDays('week', anchor).map(day => ({
    key: day,
    day,
    head: { kind: 'day' },
    placed: ofDay(placed, day),
  }))
}

export function monthCells(placed: readonly PlacedEntry[], anchor: string): readonly MonthCell[] {
  return viewDays('month', anchor).map(day => {
    const all = ofDay(placed, day)
    const posts = all.filter(({ entry }) => entry.kind === 'post')
    return {
      day,
      inMonth: inSameRange('month', day, anchor),
      count: all.length,
      shown: posts.slice(0, POSTS_IN_CELL),
      more: Math.max(0, posts.length - POSTS_IN_CELL),
      open: all.filter(({ entry }) => entry.kind === 'slot'),
    }
  })
}

export function dayViewColumns(
  entries: readonly CalendarEntry[],
  day: string,
  grouping: CalendarGrouping,
  { pages, platforms }: CalendarFilterOptions,
  timeZone: string,
): readonly GridColumn[] {
  if (pages.length === 0)
    return [{ key: day, day, head: { kind: 'words', words: dayWords(day).weekdayLong }, placed: [] }]
  return calendarColumns({ entries, day, grouping, pages, platforms, timeZone }).map(
    ({ key, pageId, platform, placed }) => ({
      key,
      day,
      head: headOf(
        pages.find(({ id }) => id === pageId),
        platform,
      ),
      placed,
      platform,
      keepsPosts: true,
    }),
  )
}

/** A drop on an hour of the column. */
export function hourTarget({ day, key, keepsPosts }: GridColumn, hour: number): DropTarget {
  return { day, hour, column: keepsPosts ? key : undefined }
}

function headOf(page: CalendarPage | undefined, platform: Platform | null): ColumnHead {
  if (page) return { kind: 'page', page }
  return platform ? { kind: 'platform', platform } : { kind: 'words', words: t('No Channel') }
}

function ofDay(placed: readonly PlacedEntry[], day: string): readonly PlacedEntry[] {
  return inDrawnOrder(placed.filter(each => each.day === day))
}
