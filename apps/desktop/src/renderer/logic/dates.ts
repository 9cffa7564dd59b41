import { HEARTBEAT_EVERY_SECONDS } from '@vellora/records/accounts/computers.ts'
import {
  addDays,
  clockInZone,
  DAY_MS,
  daysBetweenInZone,
  dayWords,
  HOUR_MS,
  MINUTE_MS,
  weekdayOf,
  weekdaysDrawn,
} from '@vellora/records/core/calendar-days.ts'
import { isTime } from '@vellora/records/core/parsed.ts'
import { t, wordsLanguage } from '@vellora/records/core/words.ts'

/** A Computer may miss one heartbeat, and send the next a little late, and still count as online. */
const ONLINE_NOW_MS = 2.5 * HEARTBEAT_EVERY_SECONDS * 1000
const MOST_DAYS_AGO = 6
const CLOCK_OF = 'שעון '

type Time = string | number

let zoneHere = { zone: '', askedAt: Number.NEGATIVE_INFINITY }

/** By zone alone: the language is fixed for a run of the window. */
const formatters = new Map<string, Intl.DateTimeFormat>()

/** This Computer's time zone. A screen asks for it often, and the browser takes long to answer: once a minute is enough. */
export function localTimeZone(): string {
  const now = Date.now()
  if (Math.abs(now - zoneHere.askedAt) >= MINUTE_MS) {
    zoneHere = { zone: Intl.DateTimeFormat().resolvedOptions().timeZone, askedAt: now }
  }
  return zoneHere.zone
}

/** Said where a screen keeps the Page's clock, which is not this Computer's. */
export function pageClockLine(zone: string, now: number, here = localTimeZone()): string | undefined {
  return clockInZone(now, zone).time === clockInZone(now, here).time
    ? undefined
    : t("Times are on the Page's clock ({zone}).", { zone: zoneInSentence(zone) })
}

/** English sentences name a zone whole: "America/New_York". */
export function zoneInSentence(zone: string): string {
  return wordsLanguage() === 'he' ? zoneName(zone) : zone
}

/** The city of an IANA zone: "New York". */
export function zoneName(timeZone: string): string {
  if (wordsLanguage() === 'he') return hebrewZoneName(timeZone)
  return cityOf(timeZone)
}

/** Hebrew clocks go by the country where that says enough: "בריטניה", "ניו יורק". */
function hebrewZoneName(timeZone: string): string {
  const parts = new Intl.DateTimeFormat('he', { timeZone, timeZoneName: 'shortGeneric' }).formatToParts()
  const clock = parts.find(({ type }) => type === 'timeZoneName')?.value
  return clock?.startsWith(CLOCK_OF) ? clock.slice(CLOCK_OF.length) : cityOf(timeZone)
}

function cityOf(timeZone: string): string {
  return timeZone.slice(timeZone.lastIndexOf('/') + 1).replaceAll('_', ' ')
}

export function calendarRangeTitle(view: 'day' | 'week' | 'month', anchor: string): string {
  const { weekdayLong, date, month, monthLong, year } = dayWords(anchor)
  if (view === 'day') return `${weekdayLong} ${dateWords(date, month)}`
  if (view === 'month') return `${monthLong} ${year}`

  const week = weekOf(anchor)
  const first = dayWords(week[0] ?? anchor)
  const last = dayWords(week.at(-1) ?? anchor)
  const from = [first.date, first.month !== last.month && first.month, first.year !== last.year && first.year]
  return `${from.filter(Boolean).join(' ')} – ${last.date} ${last.month} ${last.year}`
}

/** The seven days of the week that holds a day, in the order in which they are drawn. */
export function weekOf(day: string): readonly string[] {
  const drawn = weekdaysDrawn()
  const place = drawn.indexOf(weekdayOf(day))
  return drawn.map((_, index) => addDays(day, index - place))
}

/** "5 Mar", with the year when it is not this one; empty for what is no time. */
export function shortDateInZone(time: Time, now: number, zone: string): string {
  const { day, month, year } = datePartsInZone(time, zone)
  if (day === '') return ''
  const words = dateWords(day, month)
  return year === datePartsInZone(now, zone).year ? words : `${words} ${year}`
}

/** "5 Mar", "5 במרץ" */
function dateWords(day: string | number, month: string): string {
  return wordsLanguage() === 'he' ? `${day} ב${month}` : `${day} ${month}`
}

/** An unknown zone counts as UTC. */
export function datePartsInZone(
  time: Time,
  zone: string,
): Readonly<Record<'day' | 'month' | 'year', string>> {
  const date = new Date(time)
  const parts = Number.isNaN(date.getTime()) ? [] : formatterIn(zone).formatToParts(date)
  const part = (type: string) => parts.find(each => each.type === type)?.value ?? ''
  return { day: part('day'), month: part('month'), year: part('year') }
}

export function onlineAgoWords(lastSeen: string | null, now: number, zone: string): string | null {
  if (!isTime(lastSeen)) return null
  const age = now - Date.parse(lastSeen)
  if (age <= ONLINE_NOW_MS) return t('Online now')
  if (age < HOUR_MS) return t('Online {minutes} min ago', { minutes: Math.floor(age / MINUTE_MS) })
  if (age < DAY_MS) return t('Online {hours} h ago', { hours: Math.floor(age / HOUR_MS) })
  const days = daysBetweenInZone(lastSeen, now, zone)
  if (days <= 1) return t('Online yesterday')
  if (days <= MOST_DAYS_AGO) return t('Online {days} days ago', { days })
  return t('Online {memberDate}', { memberDate: shortDateInZone(lastSeen, now, zone) })
}

function formatterIn(timeZone: string): Intl.DateTimeFormat {
  // Not en-GB, which writes "Sept".
  const locale = wordsLanguage() === 'he' ? 'he-IL' : 'en-US'
  try {
    const formatter =
      formatters.get(timeZone) ??
      new Intl.DateTimeFormat(locale, { timeZone, day: 'numeric', month: 'short', year: 'numeric' })
    formatters.set(timeZone, formatter)
    return formatter
  } catch {
    return formatterIn('UTC')
  }
}
