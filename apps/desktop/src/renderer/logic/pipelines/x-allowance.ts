import type { Platform } from '@vellora/records/channels/channel.ts'
import type { XAllowance } from '@vellora/records/channels/x-month.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { ordinalWords, t } from '@vellora/records/core/words.ts'
import {
  type Cadence,
  type CadenceRow,
  WEEKDAYS,
  type Weekday,
} from '@vellora/records/pipelines/cadence/cadence.ts'
import { slotsAMonth } from '@vellora/records/pipelines/cadence/slots-a-month.ts'
import { rowDaysWords } from './cadence.ts'

export type XFit = { readonly cadence: Cadence; readonly needed: number; readonly text: string }

export type XWarning = {
  readonly text: string
  readonly needed: number
  readonly has: number
  readonly fit: XFit | null
}

/** How many days each row keeps. */
type Plan = readonly number[]

const ONE_SLOT_A_WEEK: Cadence = [{ period: 'week', days: ['mon'], time: '', channelTimes: [] }]

export function xPostsNeededAMonth(cadence: Cadence, xChannels: number): number {
  return slotsAMonth(cadence) * xChannels
}

export function xAllowanceWarning(
  cadence: Cadence,
  platforms: readonly Platform[],
  allowance: XAllowance | null | undefined,
  slotsLeft = Infinity,
): XWarning | null {
  const has = allowance?.ofAMonth ?? null
  const xChannels = platforms.filter(platform => platform === 'x').length
  const needed = xChannels && Math.min(xPostsNeededAMonth(cadence, xChannels), slotsLeft * xChannels)
  if (has === null || needed <= has) return null
  const fit = xAllowanceFit(cadence, xChannels, has)
  if (has === 0) {
    const text = t(
      "This Pipeline posts to X, but the Page's allowance holds no X posts, so its X Posts wait.",
    )
    return { text, needed, has, fit }
  }
  const over = t("This Cadence needs {needed} X posts a month, and the Page's allowance is {has}.", {
    needed,
    has,
  })
  const wait = t('The X Posts after the {nth} wait for the 1st of the next month.', {
    nth: ordinalWords(has),
  })
  const hopeless = fit
    ? ''
    : t(
        ' Even one Slot a week needs {xPostsNeededAMonth} X posts a month, so trimming the Cadence cannot make it fit.',
        {
          xPostsNeededAMonth: xPostsNeededAMonth(ONE_SLOT_A_WEEK, xChannels),
        },
      )
  return { text: `${over} ${wait}${hopeless}`, needed, has, fit }
}

/** The Cadence that uses most of the allowance: rows are dropped from the end, then days from the fullest rows. */
export function xAllowanceFit(typed: Cadence, xChannels: number, allowance: number): XFit | null {
  if (xPostsNeededAMonth(typed, xChannels) <= allowance) return null
  const cadence = withoutRepeats(typed)
  const needOf = (plan: Plan) => xPostsNeededAMonth(built(cadence, plan), xChannels)
  const fits = (plan: Plan) => needOf(plan) <= allowance

  const candidates = [...cadence.entries()].filter(([, row]) => dayCount(row) > 0).map(([index]) => index)
  const oneDayEach = (rows: readonly number[]) => cadence.map((_, index) => (rows.includes(index) ? 1 : 0))
  let kept = candidates
  while (kept.length > 0 && !fits(oneDayEach(kept))) kept = kept.slice(0, -1)
  if (kept.length === 0) return null

  const full = cadence.map((row, index) => (kept.includes(index) ? dayCount(row) : 0))
  const monthRows = kept.filter(index => cadence[index]?.period === 'month')
  const weekRows = kept.filter(index => !monthRows.includes(index))
  let best: { plan: Plan; needed: number } = { plan: oneDayEach(kept), needed: 0 }
  for (let weekDays = totalOf(full, weekRows); weekDays >= weekRows.length; weekDays--) {
    const withMonthDays = (days: number) => trimmed(trimmed(full, weekRows, weekDays), monthRows, days)
    if (!fits(withMonthDays(monthRows.length))) continue
    const plan = withMonthDays(
      largest(monthRows.length, totalOf(full, monthRows), days => fits(withMonthDays(days))),
    )
    if (needOf(plan) > best.needed) best = { plan, needed: needOf(plan) }
  }
  const fitted = built(cadence, best.plan)
  return {
    cadence: fitted,
    needed: best.needed,
    text: fitText(best.needed, cadenceWords(fitted), cadenceWords(typed)),
  }
}

/** Of rows that meet, the first makes the Slot. Once trimmed, the others could bring nothing, and would not save. */
function withoutRepeats(cadence: Cadence): Cadence {
  return cadence.flatMap((row, place): CadenceRow[] => {
    const before = cadence.slice(0, place).filter(({ time }) => time === row.time)
    const taken: readonly unknown[] = before.flatMap(daysOf)
    const days = daysOf(row).filter(day => !taken.includes(day))
    if (days.length === dayCount(row)) return [row]
    if (days.length === 0) return []
    return row.period === 'month'
      ? [{ ...row, days: row.days.filter(day => days.includes(day)) }]
      : [{ ...row, period: 'week', days: WEEKDAYS.filter(day => days.includes(day)) }]
  })
}

function daysOf(row: CadenceRow): readonly (Weekday | number)[] {
  return row.period === 'day' ? WEEKDAYS : row.days
}

function dayCount(row: CadenceRow): number {
  return daysOf(row).length
}

function built(cadence: Cadence, plan: Plan): Cadence {
  return cadence.flatMap((row, index): CadenceRow[] => {
    const count = plan[index] ?? 0
    if (count === dayCount(row)) return [row]
    if (count === 0) return []
    if (row.period === 'month') return [{ ...row, days: spread(row.days, count) }]
    return [{ ...row, period: 'week', days: spread(row.period === 'day' ? WEEKDAYS : row.days, count) }]
  })
}

/** So many of the days, as evenly apart as they can be. */
function spread<Day>(days: readonly Day[], count: number): Day[] {
  const places = Array.from({ length: count }, (_, place) => Math.floor((place * days.length) / count))
  return days.filter((_, place) => places.includes(place))
}

function totalOf(plan: Plan, rows: readonly number[]): number {
  return sumOf(rows.map(index => plan[index] ?? 0))
}

/** Takes one day at a time from the fullest of the rows, the later on a tie, until they hold the total. */
function trimmed(plan: Plan, rows: readonly number[], total: number): Plan {
  const counts = [...plan]
  for (let over = totalOf(plan, rows) - total; over > 0; over--) {
    const most = Math.max(...rows.map(index => counts[index] ?? 0))
    const fullest = rows.findLast(index => counts[index] === most)
    if (fullest !== undefined) counts[fullest] = most - 1
  }
  return counts
}

/** Binary search; `least` is known to fit. */
function largest(least: number, most: number, fits: (value: number) => boolean): number {
  if (least >= most) return least
  const middle = Math.ceil((least + most) / 2)
  return fits(middle) ? largest(middle, most, fits) : largest(least, middle - 1, fits)
}

function cadenceWords(cadence: Cadence): string {
  return cadence.flatMap(row => rowDaysWords(row) ?? []).join('; ')
}

function fitText(needed: number, now: string, was: string): string {
  return t('X now posts {needed} {posts} a month{change}{rest}.', {
    needed,
    posts: needed === 1 ? t('time') : t('times'),
    change: now && `: ${now}`,
    rest: was && t(' (was {was})', { was }),
  })
}
