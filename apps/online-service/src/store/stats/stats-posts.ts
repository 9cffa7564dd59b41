import { postNamedOnSheet } from '@vellora/records/posts/post-own-name.ts'
import { type StatsAsk, statsWindows } from '@vellora/records/stats/stats-headline.ts'
import type { STATS_POST_COLUMNS, StatsCells, StatsPostRow } from '@vellora/records/stats/stats-posts.ts'
import type { Service } from '../../frame/service-context.ts'
import { thumbnailOf } from '../posts/post-thumbnails.ts'
import {
  byPlatform,
  countCell,
  eachViewCell,
  engagementCell,
  publishedIn,
  type Reached,
  type StatsEntry,
} from './stats.ts'

/** The Post table, the newest first. */
export function postRows(service: Service, pageId: string, ask: StatsAsk): readonly StatsPostRow[] {
  const { current } = statsWindows(service.now(), ask.days)
  return publishedIn(service, pageId, ask, current)
    .toSorted((one, other) => (one.publishedAt < other.publishedAt ? 1 : -1))
    .map(entry => ({ ...postRow(entry), ...thumbnailOf(service.store, entry.post) }))
}

export function postRow(entry: StatsEntry): StatsPostRow {
  const { post, pipeline, isStory, isShared, version, publishedAt, latestPublishedAt, reached } = entry
  return {
    postId: post.id,
    title: postNamedOnSheet({ id: post.id, pipelineName: pipeline.name, versions: version ? [version] : [] })
      .name,
    pipelineId: pipeline.id,
    pipelineName: pipeline.name,
    publishedAt,
    latestPublishedAt,
    ...(isStory && { story: true }),
    ...(isShared && { sharedFromReel: true }),
    format: pipeline.format,
    ...cellsOf(reached, isStory),
    platforms: byPlatform(reached).map(({ platform, places }) => ({
      platform,
      ...cellsOf(places, isStory),
      watch: eachViewCell(places, 'watched'),
    })),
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
