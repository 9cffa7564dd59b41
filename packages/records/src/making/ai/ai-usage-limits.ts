import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../core/calendar-days.ts'
import { t } from '../../core/words.ts'
import type { PostState } from '../../posts/post-states.ts'

/** Why the online service takes no report that AI usage ran out or came back. */
export const AI_USAGE_REFUSALS = ['not_making', 'not_waiting', 'not_maker'] as const
export type AiUsageRefusal = (typeof AI_USAGE_REFUSALS)[number]

/** That a coding agent's usage ran out, and when it comes back if the tool said so. */
export type UsageLimit = { readonly resetsAt?: number }

/** Left after a reset before the next try. */
const USAGE_RESET_MARGIN_MS = MINUTE_MS
const USAGE_RECHECK_MS = 30 * MINUTE_MS
/** A reset further away is not believed. */
const USAGE_LONGEST_WAIT_MS = 8 * DAY_MS

const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
const WEEKDAYS = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat']

const TIME_STAMP = /limit reached\s*\|\s*(\d{13}|\d{10})\b/i
/** Looks ahead, so that a keyword further on in the line is found too. */
const AFTER_KEYWORD = /\b(?:resets?|try again|retry)\b(?=([^\n]{0,80}))/gi
const RELATIVE = /\b(?:in|after)\s+((?:\d+\s*(?:days?|d|hours?|hrs?|h|minutes?|mins?|m)\b(?:[\s,]|and\s)*)+)/i
const AMOUNT = /(\d+)\s*([dhm])/gi
const CLOCK_12 = /\b(\d{1,2})(?::([0-5]\d))?\s*([ap])\.?m\b/i
const CLOCK_24 = /\b([01]?\d|2[0-3]):([0-5]\d)\b/
const DATE = new RegExp(
  `\\b(${MONTHS.join('|')})[a-z]*\\.?\\s+(\\d{1,2})(?:st|nd|rd|th)?\\b(?:,?\\s+(\\d{4})\\b)?`,
  'i',
)
const WEEKDAY =
  /\b(sun(?:day)?|mon(?:day)?|tue(?:s(?:day)?)?|wed(?:nesday)?|thu(?:r(?:s(?:day)?)?)?|fri(?:day)?|sat(?:urday)?)\b/i

const UNIT_MS: Readonly<Record<string, number>> = { d: DAY_MS, h: HOUR_MS, m: MINUTE_MS }

const ALREADY_MADE = 'This Post is already made.'
const NOT_MAKING_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  unclaimed: 'This Post was let go, so it is not being made.',
  expired: 'This Post Expired, so it is not being made.',
  failed: 'This Post Failed, so it is not being made.',
  needs_approval: ALREADY_MADE,
  scheduled: ALREADY_MADE,
  publishing: ALREADY_MADE,
  published: ALREADY_MADE,
}
const REFUSAL_TEXTS: Readonly<Record<AiUsageRefusal, string>> = {
  not_making: 'This Post is not being made on this computer, so it cannot wait for AI usage.',
  not_waiting: 'This Post is not Waiting for AI usage, so there is nothing to carry on.',
  not_maker: "Only the Post's Maker's computer can say that its AI usage ran out or came back.",
}

type Clock = { readonly hour: number; readonly minute: number }

/** When a step that ran out of AI usage tries again. */
export function usageResumeAt(resetsAt: number | undefined, now: number): number {
  const isBelieved = resetsAt !== undefined && resetsAt - now <= USAGE_LONGEST_WAIT_MS
  return isBelieved ? Math.max(resetsAt, now) + USAGE_RESET_MARGIN_MS : now + USAGE_RECHECK_MS
}

/** The time at which usage comes back, read from a tool's words in this Computer's time zone. */
export function readResetTime(words: string, now: number): number | undefined {
  const stamp = TIME_STAMP.exec(words)?.[1]
  if (stamp !== undefined) return Number(stamp) * (stamp.length === 10 ? 1000 : 1)
  for (const [, rest = ''] of words.matchAll(AFTER_KEYWORD)) {
    const at = relativeOf(rest, now) ?? absoluteOf(rest, now)
    if (at !== undefined && !Number.isNaN(new Date(at).getTime())) return at
  }
  return undefined
}

export function aiUsageRefusalText(refusal: AiUsageRefusal, state?: PostState): string {
  const known = refusal === 'not_making' && state !== undefined ? NOT_MAKING_TEXTS[state] : undefined
  return t(known ?? REFUSAL_TEXTS[refusal])
}

/** The time that "in 2 hours 30 minutes" names. */
function relativeOf(text: string, now: number): number | undefined {
  const amounts = RELATIVE.exec(text)?.[1] ?? ''
  let total = 0
  for (const [, count, unit = ''] of amounts.matchAll(AMOUNT)) {
    total += Number(count) * (UNIT_MS[unit.toLowerCase()] ?? 0)
  }
  return total === 0 ? undefined : now + total
}

/** The next time that a date, a weekday or a clock time names. A weekday alone is not enough. */
function absoluteOf(text: string, now: number): number | undefined {
  const clock = clockOf(text)
  const date = DATE.exec(text)
  if (date) return dateOf(date, clock ?? { hour: 0, minute: 0 }, now)
  if (!clock) return undefined
  const weekday = WEEKDAY.exec(text)?.[1]?.slice(0, 3).toLowerCase()
  const today = new Date(now)
  for (let ahead = 0; ahead <= 7; ahead += 1) {
    const day = today.getDate() + ahead
    const at = new Date(today.getFullYear(), today.getMonth(), day, clock.hour, clock.minute)
    const isDay = weekday === undefined || WEEKDAYS[at.getDay()] === weekday
    if (isDay && !hasPassed(at.getTime(), now)) return at.getTime()
  }
  return undefined
}

/** A date without a year is the next one. */
function dateOf([, month = '', day, year]: RegExpExecArray, clock: Clock, now: number): number {
  const inYear = (one: number) =>
    new Date(one, MONTHS.indexOf(month.toLowerCase()), Number(day), clock.hour, clock.minute).getTime()
  if (year !== undefined) return inYear(Number(year))
  const thisYear = new Date(now).getFullYear()
  const at = inYear(thisYear)
  return hasPassed(at, now) ? inYear(thisYear + 1) : at
}

/** The tools drop the seconds, so a clock time has passed only once its minute is over. */
function hasPassed(at: number, now: number): boolean {
  return at + MINUTE_MS <= now
}

function clockOf(text: string): Clock | undefined {
  const [, hour12, minute = '0', half] = CLOCK_12.exec(text) ?? []
  if (half !== undefined) {
    const hour = Number(hour12)
    if (hour < 1 || hour > 12) return undefined
    return { hour: (hour % 12) + (half.toLowerCase() === 'p' ? 12 : 0), minute: Number(minute) }
  }
  const time = CLOCK_24.exec(text)
  return time ? { hour: Number(time[1]), minute: Number(time[2]) } : undefined
}
