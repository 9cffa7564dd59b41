import { postNamedOnSheet } from '@vellora/records/posts/post-own-name.ts'
import { type StatsAsk, statsWindows } from '@vellora/records/stats/stats-headline.ts'
import {
  bestRateOf,
  type RankedStatsPost,
  type STATS_POST_COLUMNS,
  type StatsCells,
  type StatsPostRow,
  type StatsPosts,
  type StatsTop,
  sortStatsPosts,
} from '@vellora/records/stats/stats-posts.ts'
import type { Store } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { latestFace, thumbnailOf } from '../posts/post-thumbnails.ts'
import {
  byPlatform,
  countCell,
  eachViewCell,
  engagementCell,
  publishedIn,
  type Reached,
  type StatsEntry,
} from './stats.ts'

/** An entry with what the Post table ranks it by. */
type RankedEntry = RankedStatsPost & { readonly entry: StatsEntry }

/** The Post table, the newest first, or only the first rows of another order. */
export function postRows(
  service: Service,
  pageId: string,
  ask: StatsAsk,
  top?: StatsTop,
): Pick<StatsPosts, 'posts' | 'top'> {
  const { current } = statsWindows(service.now(), ask.days)
  const entries = publishedIn(service, pageId, ask, current).map(rankedEntry)
  const shown = top
    ? sortStatsPosts(entries, top).slice(0, top.rows)
    : entries.toSorted((one, other) => (one.publishedAt < other.publishedAt ? 1 : -1))
  const posts = shown.map(entry => postRow(service.store, entry))
  if (!top) return { posts }
  return { posts, top: { ...top, more: entries.length - posts.length, bestRate: bestRateOf(entries) } }
}

export function rankedEntry(entry: StatsEntry): RankedEntry {
  const { postId, publishedAt, latestPublishedAt, isStory, isShared, reached } = entry
  return {
    entry,
    postId,
    publishedAt,
    latestPublishedAt,
    ...(isStory && { story: true }),
    ...(isShared && { sharedFromReel: true }),
    ...cellsOf(reached, isStory),
  }
}

export function titleOf(
  store: Store,
  { postId: id, pipeline }: StatsEntry,
  face = latestFace(store, id),
): string {
  return postNamedOnSheet({ id, pipelineName: pipeline.name, versions: face ? [face] : [] }).name
}

function postRow(store: Store, { entry, ...ranked }: RankedEntry): StatsPostRow {
  const { postId, pipeline, isStory, reached } = entry
  const face = latestFace(store, postId)
  return {
    ...ranked,
    title: titleOf(store, entry, face),
    pipelineId: pipeline.id,
    pipelineName: pipeline.name,
    format: pipeline.format,
    platforms: byPlatform(reached).map(({ platform, places }) => ({
      platform,
      ...cellsOf(places, isStory),
      watch: eachViewCell(places, 'watched'),
    })),
    ...thumbnailOf(store, { id: postId, pipelineId: pipeline.id }, face),
  }
}

function cellsOf(reached: readonly Reached[], isStory: boolean): StatsCells {
  const count = (what: Exclude<(typeof STATS_POST_COLUMNS)[number], 'engagement'>) => countCell(reached, what)
  const cells = {
    views: count('views'),
    likes: count('likes'),
    comments: count('comments'),
    shares: count('shares'),
    saves: count('saves'),
    engagement: engagementCell(reached),
  }
  if (!isStory) return { cells }
  const storyCells = {
    replies: countCell(reached, 'replies'),
    follows: countCell(reached, 'follows'),
    skipped: eachViewCell(reached, 'skips'),
  }
  return { cells, storyCells }
}
