import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  STORY_PLATFORMS,
  type StatsPeriod,
  type StatsPlatform,
} from '@vellora/records/stats/stats-headline.ts'
import {
  cellOf,
  DEFAULT_POST_SORT,
  STATS_POST_COLUMNS,
  type StatsColumn,
  type StatsPostRow,
  type StatsSort,
} from '@vellora/records/stats/stats-posts.ts'
import { translateSentence } from './service-sentences.ts'

export const STORY_POST_COLUMNS = ['views', 'likes', 'replies', 'shares', 'follows', 'skipped'] as const
export const STATS_COLUMN_NAMES: Readonly<Record<StatsColumn, string>> = {
  views: 'Views',
  likes: 'Likes',
  comments: 'Comments',
  shares: 'Shares',
  saves: 'Saves',
  engagement: 'Engagement rate',
  replies: 'Replies',
  follows: 'Follows',
  skipped: 'Skipped',
}
export const WATCH_TIME_NAME = 'Watch time'
export const DEFAULT_STORY_SORT: StatsSort = { column: 'views', direction: 'desc' }
export const STATS_ROWS_SHOWN = 12
export const DEFAULT_STATS_PERIOD_DAYS: StatsPeriod = 28

export function lastDaysWords(days: number): string {
  return t('Last {days} days', { days })
}

export function feedTabName(tab: FeedTab): string {
  return { all: t('All'), feed: t('Feed'), stories: t('Stories') }[tab]
}

export function storyPlatformsOf(platforms: readonly Platform[], tab: FeedTab): readonly Platform[] {
  return tab === 'stories' ? platforms.filter(platform => STORY_PLATFORMS.includes(platform)) : platforms
}

export function shownPlatformOf(chosen: StatsPlatform, tab: FeedTab): StatsPlatform {
  return chosen === 'all' ? chosen : (storyPlatformsOf([chosen], tab)[0] ?? 'all')
}

export function statsColumnsOf(tab: FeedTab): readonly StatsColumn[] {
  return tab === 'stories' ? STORY_POST_COLUMNS : STATS_POST_COLUMNS
}

export function statsColumnName(column: StatsColumn): string {
  return t(STATS_COLUMN_NAMES[column], { sense: 'stats' })
}

export function defaultSortOf(tab: FeedTab): StatsSort {
  return tab === 'stories' ? DEFAULT_STORY_SORT : DEFAULT_POST_SORT
}

export function toggledSort(sort: StatsSort, column: StatsColumn): StatsSort {
  return { column, direction: sort.column === column && sort.direction === 'desc' ? 'asc' : 'desc' }
}

export function postNounOf(tab: FeedTab, count = 2): string {
  if (tab === 'stories') return count === 1 ? t('Story') : t('Stories')
  return count === 1 ? t('Post') : t('Posts')
}

export function rankedByWords({ column, direction }: StatsSort, tab: FeedTab): string {
  return t('{posts} ranked by {column}{order}', {
    posts: postNounOf(tab),
    column: statsColumnName(column),
    order: direction === 'asc' ? t(', lowest first') : '',
  })
}

export function shownStatsRows<Row>(rows: readonly Row[], showAll: boolean): readonly Row[] {
  return showAll ? rows : rows.slice(0, STATS_ROWS_SHOWN)
}

export function noPostsPublishedWords(
  days: number,
  platform: StatsPlatform,
  pipelineName: string | null,
  tab: FeedTab,
): string {
  return t('No {posts}{pipeline} were published{platform} in the last {days} days.', {
    posts: postNounOf(tab),
    pipeline: pipelineName === null ? '' : t(' of {pipelineName}', { pipelineName }),
    platform: platform === 'all' ? '' : t(' on {platform}', { platform: platformName(platform) }),
    days,
  })
}

export function hasWatchTime(row: StatsPostRow, tab: FeedTab): boolean {
  return tab !== 'stories' && !row.story
}

/** One line for each reason that numbers of a row are missing. */
export function statsWhyLines(row: StatsPostRow, tab: FeedTab): readonly string[] {
  const columns = statsColumnsOf(tab)
  const watched = hasWatchTime(row, tab)
  const missing = new Map<string, Set<string>>()
  const note = (why: string | null, name: string) => {
    if (why !== null) missing.set(why, (missing.get(why) ?? new Set<string>()).add(name))
  }
  for (const platform of row.platforms) {
    for (const column of columns) note(cellOf(platform, column).why, statsColumnName(column))
    if (watched) note(platform.watch.why, t(WATCH_TIME_NAME))
  }
  const all = columns.length + (watched ? 1 : 0)
  return [...missing].map(
    ([why, names]) =>
      `${names.size === all ? t('All numbers') : joinedWithAnd([...names])}: ${translateSentence(why)}`,
  )
}
