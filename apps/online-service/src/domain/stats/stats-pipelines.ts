import type { StatsAsk } from '@vellora/records/stats/stats-headline.ts'
import type { StatsPipelineRow } from '@vellora/records/stats/stats-pipelines.ts'
import { bestStatsPost } from '@vellora/records/stats/stats-posts.ts'
import type { Service } from '../../base/service-context.ts'
import { channelsOf, pipelines } from '../pipelines.ts'
import {
  comparablePipelines,
  comparedPeriods,
  countCell,
  eachViewCell,
  engagementCell,
  postCount,
  type StatsEntry,
} from './stats.ts'
import { changeOf } from './stats-headline.ts'
import { rankedEntry, titleOf } from './stats-posts.ts'

/** How each of a Page's Pipelines did. */
export function pipelineRows(
  service: Service,
  pageId: string,
  { days, platform, tab }: Omit<StatsAsk, 'pipeline'>,
): readonly StatsPipelineRow[] {
  const { store, now } = service
  const ask = { days, platform, tab, pipeline: null }
  const { entries, before } = comparedPeriods(service, pageId, ask)
  const comparable = comparablePipelines(service, pageId, ask)

  // Whatever went out counts, also of one that was deleted since. One that never went live has nothing to tell.
  const publishing = new Set(entries.map(({ pipeline }) => pipeline.id))
  const shown = store
    .list(pipelines, { pageId }, 'createdAt, rowid')
    .filter(
      ({ id, state, deletedAt }) =>
        publishing.has(id) || (deletedAt === null && state !== 'draft' && state !== 'trial'),
    )
  const rows = shown.map(pipeline => {
    const { id, name } = pipeline
    const own = entriesOf(entries, id)
    const places = own.flatMap(({ reached }) => reached)
    const isThere =
      platform === 'all' || channelsOf(store, pipeline).some(channel => channel.platform === platform)
    const engagement = engagementCell(places)
    const rateBefore = engagementCell(entriesOf(before, id).flatMap(({ reached }) => reached))
    const isStories = tab === 'stories'
    const best = isStories ? undefined : bestStatsPost(own.map(rankedEntry), now())
    return {
      pipelineId: id,
      name,
      off: own.length === 0 && !isThere,
      posts: postCount(own),
      views: countCell(places, 'views').value,
      engagement: isStories ? null : engagement.value,
      change: isStories || !comparable.has(id) ? null : changeOf('engagement', engagement, rateBefore),
      why: isStories || own.length === 0 ? null : engagement.why,
      skipped: isStories ? eachViewCell(places, 'skips').value : null,
      share: entries.length === 0 ? 0 : postCount(own) / postCount(entries),
      best: best ? { postId: best.postId, title: titleOf(store, best.entry) } : null,
    }
  })
  return [...rows.filter(({ posts }) => posts > 0), ...rows.filter(({ posts }) => posts === 0)]
}

function entriesOf(entries: readonly StatsEntry[], pipelineId: string): readonly StatsEntry[] {
  return entries.filter(({ pipeline }) => pipeline.id === pipelineId)
}
