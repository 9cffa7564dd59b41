import { IDEA_STATS_DAYS, type IdeaStats, ideaStatsFrom } from '@vellora/records/stats/idea-stats.ts'
import type { StatsSource } from '../../stats/stats-source.ts'
import { type JobLog, logGoesWithout } from '../job-log.ts'

export type IdeaStatsDeps = {
  readonly stats: Pick<StatsSource, 'posts'>
  readonly log: JobLog
  readonly now?: () => number
}

/** Which of a Pipeline's recent Posts did best and worst; `undefined` while too few have numbers. */
export function ideaStatsReader({ stats, log, now = Date.now }: IdeaStatsDeps) {
  return async (pageId: string, pipelineId: string): Promise<IdeaStats | undefined> => {
    try {
      const { posts } = await stats.posts(pageId, IDEA_STATS_DAYS, 'all', pipelineId, 'feed')
      return ideaStatsFrom(posts, pipelineId, now()) ?? undefined
    } catch (error) {
      logGoesWithout(log, "The Pipeline's Stats could not be read, so the Idea step goes without them", error)
      return undefined
    }
  }
}
