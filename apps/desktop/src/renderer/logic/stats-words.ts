import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { platformName } from '@vellora/records/channels/channel.ts'
import { joinedWithAnd, nameInSentence } from '@vellora/records/core/joined-words.ts'
import { isTime } from '@vellora/records/core/parsed.ts'
import { t, tn, wordsLocale } from '@vellora/records/core/words.ts'
import { WEEKDAYS } from '@vellora/records/pipelines/cadence/cadence.ts'
import { WEEKDAY_NAMES } from '@vellora/records/pipelines/pipelines-list.ts'
import {
  BEST_TIMES_BEST,
  type BestTimesCell,
  type BestTimesMap,
} from '@vellora/records/stats/best-times-map.ts'
import {
  formatCount,
  formatHeadlineValue,
  type StatsPlatform,
} from '@vellora/records/stats/stats-headline.ts'
import type { StatsPipelineRow } from '@vellora/records/stats/stats-pipelines.ts'
import { zoneInSentence } from './dates.ts'
import { noPostsPublishedWords, postNounOf } from './stats-table.ts'

export const PLATFORM_NUMBERS_NOTE =
  "Views, likes, comments, shares, saves, watch time and followers are the platforms' own numbers. Engagement rate and Best times are worked out by Vellora from them, not given by YouTube, TikTok, Instagram or Facebook."
export const SHARED_FROM_REEL = 'Shared from a Reel'
export const STILL_COUNTING_LABEL = 'Still counting'

export function updatedAgoWords(updatedAt: string | null, now: number): string | null {
  if (!isTime(updatedAt)) return null
  const minutes = Math.floor((now - Date.parse(updatedAt)) / 60_000)
  const hours = Math.floor(minutes / 60)
  if (minutes < 1) return t('Updated just now')
  if (hours < 1) return t('Updated {minutes} min ago', { minutes })
  if (hours < 24) return t('Updated {hours} h ago', { hours })
  return tn(Math.floor(hours / 24), 'Updated {count} day ago', 'Updated {count} days ago')
}

/** Words times on a zone's clock, as "Tue 10 Mar, 16:30". One formatter serves a whole table. */
export function publishTimeWords(timeZone: string, withYear: boolean): (time: string | number) => string {
  const format = new Intl.DateTimeFormat(wordsLocale(), {
    timeZone,
    ...(withYear ? { year: 'numeric' } : { weekday: 'short' }),
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  })
  return time => format.format(new Date(time))
}

/** Weekday 0 is Monday. */
export function weekdayWords(weekday: number): string {
  return t(WEEKDAY_NAMES[WEEKDAYS[weekday] ?? 'mon'])
}

export function hourWords(hour: number): string {
  return `${String(hour).padStart(2, '0')}:00`
}

export function postCountWords(count: number): string {
  return tn(count, '{count} Post', '{count} Posts')
}

export function bestTimeCellWords(cell: BestTimesCell): string {
  const { weekday, hour, rank, slots } = cell
  const ranked = rank === null ? '' : t(' Best hour {rank} of {count}.', { rank, count: BEST_TIMES_BEST })
  const value = slots.length === 1 ? t('has a Slot') : t('have Slots')
  const slotted =
    slots.length === 0
      ? ''
      : t(' {names} {verb} then.', { names: joinedWithAnd(slots.map(nameInSentence)), verb: value })
  return `${weekdayWords(weekday)} ${hourWords(hour)}: ${hourResultWords(cell)}${ranked}${slotted}`
}

export function bestTimesLead({ platform, rows, posts, pipeline, days, timeZone }: BestTimesMap): string {
  const kind =
    platform === 'all' ? t('Posts') : t('{platformName} Posts', { platformName: platformName(platform) })
  if (posts === 0) {
    return t('No {posts} went out in the last {days} days, so there is nothing to show by hour yet.{slots}', {
      posts: pipeline === null ? kind : t('{kind} of this Pipeline', { kind }),
      days,
      slots: rows.flat().some(cell => cell.slots.length > 0) ? t(' Your Slots are outlined.') : '',
    })
  }
  return t(
    "How {posts} did, by the hour they went out on the Page's clock ({timeZone}). Empty squares had no Posts.",
    {
      posts: pipeline === null ? t('your {kind}', { kind }) : t("this Pipeline's {kind}", { kind }),
      timeZone: zoneInSentence(timeZone),
    },
  )
}

export function pipelineStatsLine(
  { off, posts, views, skipped, why }: Pick<StatsPipelineRow, 'off' | 'posts' | 'views' | 'skipped' | 'why'>,
  days: number,
  platform: StatsPlatform,
  tab: FeedTab,
): string {
  if (off && platform !== 'all')
    return t("Doesn't post to {platformName}.", { platformName: platformName(platform) })
  if (posts === 0) return noPostsPublishedWords(days, platform, null, tab)
  // The reason stands below.
  if (views === null && why !== null) return postCountWords(posts)
  const seen = views === null ? t('No views read yet') : t('{views} views', { views: formatCount(views) })
  if (tab !== 'stories') return `${seen} · ${postCountWords(posts)}`
  const passed =
    skipped === null ? '' : t(' · {rate} skipped', { rate: formatHeadlineValue('rate', skipped) })
  return `${seen} · ${posts} ${postNounOf(tab, posts)}${passed}`
}

function hourResultWords({ posts, rate }: BestTimesCell): string {
  if (posts === 0) return t('no Posts went out then.')
  if (rate === null) {
    return tn(
      posts,
      'n/a. The Post that went out then has no Engagement rate yet.',
      'n/a. The {count} Posts that went out then have no Engagement rate yet.',
    )
  }
  return t('Engagement rate {rate}, from {posts}.', {
    rate: formatHeadlineValue('rate', rate),
    posts: postCountWords(posts),
  })
}
