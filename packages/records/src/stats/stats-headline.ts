/*
 * Turns what somebody picks for Stats into a checked request, works out the days to compare, and
 * reads the service's answer into four cards. checkStatsAsk fills the gaps before it validates.
 * readStatsView holds the answer against the request and builds its result from the request's own
 * values, so an answer to another question is refused instead of shown. The tab decides which four
 * keys are expected, and the key decides how its number is written. The other Stats readers use
 * matchesRequest, wrongStats and readHeadlineChange too, so a change to those reaches their tables
 * as well.
 */
import { DEFAULT_FEED_TAB, type FeedTab, isFeedTab } from '../calendar/feed-tabs.ts'
import { PLATFORMS, type Platform } from '../channels/channel.ts'
import { DAY_MS, dayAt, midnightOf } from '../core/calendar-days.ts'
import {
  fieldsOf,
  isNumber,
  isOneOf,
  isRecord,
  isString,
  isTimeOrNull,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, oneOf, orNull, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { takesSharedStory } from '../posts/also-story.ts'

/** The days that Stats can look back. */
export const STATS_PERIODS = [7, 28, 90] as const
export type StatsPeriod = (typeof STATS_PERIODS)[number]
export type StatsPlatform = 'all' | Platform

/** What somebody wants to see; `pipeline` is null for all Pipelines. */
export type StatsAsk = {
  readonly days: StatsPeriod
  readonly platform: StatsPlatform
  readonly pipeline: string | null
  readonly tab: FeedTab
}

/** The request that was sent to the online service; it has only the fields that were sent. */
export type PageStatsRequest = Pick<StatsAsk, 'days' | 'platform'> &
  Partial<StatsAsk> & { readonly pageId: string }

type Span = { readonly from: string; readonly until: string }

/** The days that a period compares, in UTC. */
export type StatsWindows = {
  readonly current: Span
  readonly previous: Span
  readonly followers: { readonly end: string; readonly start: string; readonly previousStart: string }
}

export const STORY_PLATFORMS: readonly Platform[] = PLATFORMS.filter(takesSharedStory)

/** The minus sign, not the hyphen. */
export const MINUS = '\u2212'

/** The cards of the tabs All and Feed, and those of Stories. */
export const HEADLINE_KEYS = ['views', 'engagement', 'followers', 'watch'] as const
export const STORY_HEADLINE_KEYS = ['views', 'replies', 'follows', 'skipped'] as const
export type HeadlineKey = (typeof HEADLINE_KEYS)[number] | (typeof STORY_HEADLINE_KEYS)[number]

/** How a number is written: 1.2K, 5.2%, 1m 05s, +12. */
export type HeadlineFormat = 'count' | 'rate' | 'seconds' | 'gain'

/**
 * The type asks for an entry for each key of both tabs, so a new card does not compile until it
 * has a format here.
 */
const FORMATS: Readonly<Record<HeadlineKey, HeadlineFormat>> = {
  views: 'count',
  engagement: 'rate',
  followers: 'gain',
  watch: 'seconds',
  replies: 'count',
  follows: 'count',
  skipped: 'rate',
}

export const CHANGE_DIRECTIONS = ['up', 'down', 'flat'] as const

/** A number against the period before. */
export const readHeadlineChange = readerOf({
  kind: oneOf(['percent', 'points']),
  value: isNumber,
  direction: oneOf(CHANGE_DIRECTIONS),
  text: isString,
})
export type HeadlineChange = Read<typeof readHeadlineChange>

const readCardFields = readerOf({
  label: isString,
  value: orNull(isNumber),
  change: orNull(by(readHeadlineChange)),
  note: isString,
  why: orNull(isString),
})
/** One of the four large numbers; `why` says why there is none. */
export type HeadlineCard = Read<typeof readCardFields> & {
  readonly key: HeadlineKey
  readonly format: HeadlineFormat
}

export type StatsView = {
  readonly pageId: string
  /** The platforms that the Page is on. */
  readonly platforms: readonly Platform[]
  readonly headline: StatsAsk & {
    readonly updatedAt: string | null
    readonly cards: readonly HeadlineCard[]
  }
}

/**
 * The order counts: readStatsView expects the card of each key at that key's place in the answer.
 */
export function headlineKeysOf(tab: FeedTab): readonly HeadlineKey[] {
  return tab === 'stories' ? STORY_HEADLINE_KEYS : HEADLINE_KEYS
}

export function isStatsPeriod(value: unknown): value is StatsPeriod {
  // The comparison is strict, so the text '7' is no period; checkStatsAsk turns digits into a
  // number before it gets here.
  return STATS_PERIODS.some(days => days === value)
}

export function isStatsPlatform(value: unknown): value is StatsPlatform {
  return value === 'all' || isOneOf(PLATFORMS, value)
}

/** A typed Stats request, with its usual values in place of what was left out. */
export function checkStatsAsk(
  days: unknown,
  platform?: unknown,
  pipeline?: unknown,
  tab?: unknown,
): { readonly ok: true; readonly value: StatsAsk } | { readonly ok: false } {
  // Days may come as text: '28' becomes 28, '30' becomes a number that is no period, and '28.5'
  // stays text; the last two are refused below.
  const ask = {
    days: typeof days === 'string' && /^\d{1,3}$/.test(days) ? Number(days) : days,
    platform: typedOr(platform, 'all'),
    pipeline: typedOr(pipeline, null),
    tab: typedOr(tab, DEFAULT_FEED_TAB),
  }
  return isStatsAsk(ask) ? { ok: true, value: ask } : { ok: false }
}

/** The last whole days, today among them, and as many before them. */
export function statsWindows(now: number, days: StatsPeriod): StatsWindows {
  // At noon on 10 March 2025 with 7 days, `until` is the midnight that ends today, 11 March. The
  // current span then starts on 4 March and the previous one on 25 February, and they meet without
  // a gap. Followers are named by day instead: 10 March, 3 March and 24 February, so `start` is
  // the day before the current span begins.
  const today = midnightOf(dayAt(now))
  const until = today + DAY_MS
  const length = days * DAY_MS
  return {
    current: span(until - length, until),
    previous: span(until - 2 * length, until - length),
    followers: {
      end: dayAt(today),
      start: dayAt(today - length),
      previousStart: dayAt(today - 2 * length),
    },
  }
}

export function formatCount(count: number): string {
  const whole = Math.round(count)
  // A negative count also leaves here, unshortened, which is why the gain format passes the size
  // without its sign.
  if (whole < 1000) return String(whole)
  // The limits sit where rounding would need one more digit: 9,949 gives 9.9K and 9,950 gives 10K;
  // 999,499 gives 999K, but 999,500 gives 1.0M and not 1000K.
  if (whole < 9950) return `${(whole / 1000).toFixed(1)}K`
  if (whole < 999_500) return `${Math.round(whole / 1000)}K`
  return `${(whole / 1_000_000).toFixed(1)}M`
}

export function formatWatchSeconds(seconds: number): string {
  // From 59.95 on, one decimal could read 60.0s, so those go on as minutes: 59.94 gives 59.9s and
  // 59.95 gives 1m 00s.
  if (seconds < 59.95) return t('{seconds}s', { seconds: seconds.toFixed(1) })
  // Rounded before it is split, or 119.6 would come out as 1m 60s; this way it is 2m 00s.
  const whole = Math.round(seconds)
  return t('{minutes}m {seconds}s', {
    minutes: Math.floor(whole / 60),
    seconds: String(whole % 60).padStart(2, '0'),
  })
}

export function formatHeadlineValue(format: HeadlineFormat, value: number): string {
  switch (format) {
    case 'count':
      return formatCount(value)
    case 'rate':
      return `${(value * 100).toFixed(1)}%`
    case 'seconds':
      return formatWatchSeconds(value)
    case 'gain': {
      // The sign is chosen after rounding, so -0.4 has none, while -1234 gives the minus sign and
      // 1.2K.
      const whole = Math.round(value)
      const sign = whole > 0 ? '+' : whole < 0 ? MINUS : ''
      return sign + formatCount(Math.abs(whole))
    }
  }
}

/** The four large numbers of Stats. */
export function readStatsView(body: unknown, asked: PageStatsRequest): ReadResult<StatsView> {
  const { pageId, platforms, headline } = fieldsOf(body)
  if (pageId !== asked.pageId || !Array.isArray(platforms) || !isRecord(headline)) {
    return wrongStats(NOT_THE_STATS, 'this Page')
  }
  if (!matchesRequest(headline, asked, ['days', 'platform', 'pipeline', 'tab'])) {
    return wrongStats(NOT_THE_STATS, 'the period, platform, tab and Pipeline that were asked for')
  }
  const { days, platform, pipeline = null, tab = DEFAULT_FEED_TAB } = asked
  const { updatedAt } = headline
  const keys = headlineKeysOf(tab)
  const given: readonly unknown[] = Array.isArray(headline.cards) ? headline.cards : []
  // Cards are matched by place. One that is missing, in the wrong place or unreadable drops out
  // here, and the count below then refuses the whole answer; cards after the last key are ignored.
  const cards = keys.map((key, place) => readCard(given[place], key)).filter(card => card !== undefined)
  if (!isTimeOrNull(updatedAt) || cards.length < keys.length) return wrongStats(NOT_THE_STATS, 'four numbers')
  // The Page's platforms come out in the order of PLATFORMS and once each, and a name that is not
  // among them is dropped without failing the read.
  return {
    ok: true,
    value: {
      pageId: asked.pageId,
      platforms: PLATFORMS.filter(each => platforms.includes(each)),
      headline: { days, platform, pipeline, tab, updatedAt, cards },
    },
  }
}

/** Whether an answer has the same values as the request in these fields. */
export function matchesRequest(
  answer: Readonly<Record<string, unknown>>,
  asked: Partial<StatsAsk>,
  parts: readonly (keyof StatsAsk)[],
): boolean {
  // A left-out tab or Pipeline equals its usual value on both sides, so an answer without a tab
  // fits a request for the default one. Days and platform have no usual value and must be equal as
  // they stand.
  return parts.every(part => (answer[part] ?? USUAL[part]) === (asked[part] ?? USUAL[part]))
}

/** The reader's failure for an answer with other Stats than were requested. */
export function wrongStats(sentence: string, what: string): ReadResult<never> {
  // The filling goes through `t` by itself before it is put into the sentence, so both need their
  // own wording.
  return unreadable(t(sentence, { what: t(what) }))
}

const NOT_THE_STATS = 'The answer is not the Stats of {what}.'

const USUAL: Readonly<Partial<StatsAsk>> = { pipeline: null, tab: DEFAULT_FEED_TAB }

function isStatsAsk(ask: Readonly<Record<keyof StatsAsk, unknown>>): ask is StatsAsk {
  return (
    isStatsPeriod(ask.days) &&
    isStatsPlatform(ask.platform) &&
    (ask.pipeline === null || isRecordId(ask.pipeline)) &&
    isFeedTab(ask.tab)
  )
}

/**
 * Only a gap is filled. A wrong value passes through as it is, so that isStatsAsk refuses it
 * instead of showing somebody the usual Stats.
 */
function typedOr(typed: unknown, usual: string | null): unknown {
  return typed === undefined || typed === null || typed === '' ? usual : typed
}

function readCard(value: unknown, key: HeadlineKey): HeadlineCard | undefined {
  const card = fieldsOf(value).key === key ? readCardFields(value) : undefined
  if (!card) return undefined
  const { change, note, why } = card
  // A card has either a number or a reason, not both and not neither, and without a number it
  // cannot have a change.
  const fits = card.value === null ? change === null && note === '' && why !== null : why === null
  return fits ? { key, format: FORMATS[key], ...card } : undefined
}

function span(from: number, until: number): Span {
  return { from: new Date(from).toISOString(), until: new Date(until).toISOString() }
}
