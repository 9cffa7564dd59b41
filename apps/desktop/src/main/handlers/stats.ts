import { checkStatsAsk, type StatsAsk } from '@vellora/records/stats/stats-headline.ts'
import { isStatsTop } from '@vellora/records/stats/stats-posts.ts'
import type { StatsSource } from '../../stats/stats-source.ts'
import { STATS_CHANNELS } from '../../stats/window-calls.ts'
import { NOT_A_PIPELINE, pageIdOf, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveStats(link: WindowLink, source: StatsSource | undefined): void {
  link.handleWindowCalls(statsHandlers(source))
}

export function statsHandlers(source: StatsSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  return handlersOf(STATS_CHANNELS, {
    headline: online('read Stats', (stats, ...asked) => {
      const { pageId, days, platform, pipeline, tab } = choicesOf(...asked)
      return stats.headline(pageId, days, platform, pipeline, tab)
    }),
    posts: online('read Stats', (stats, ...asked) => {
      const { pageId, days, platform, pipeline, tab } = choicesOf(...asked)
      const top = asked[5]
      return stats.posts(pageId, days, platform, pipeline, tab, isStatsTop(top) ? top : undefined)
    }),
    bestTimes: online('read Stats', (stats, ...asked) => {
      const { pageId, days, platform, pipeline } = choicesOf(...asked.slice(0, 4))
      return stats.bestTimes(pageId, days, platform, pipeline)
    }),
    pipelines: online('read Stats', (stats, ...asked) => {
      const { pageId, days, platform, tab } = choicesOf(...asked.slice(0, 3), null, asked[4])
      return stats.pipelines(pageId, days, platform, tab)
    }),
  })
}

function choicesOf(
  ...[page, days, platform, pipeline, tab]: readonly unknown[]
): StatsAsk & { pageId: string } {
  const pageId = pageIdOf(page)
  if (!checkStatsAsk(days, platform).ok)
    refuse('Stats shows the last 7, 28 or 90 days, on all platforms or one.')
  if (!checkStatsAsk(days, platform, pipeline).ok) refuse(NOT_A_PIPELINE)
  const ask = checkStatsAsk(days, platform, pipeline, tab)
  return ask.ok ? { pageId, ...ask.value } : refuse('Stats has the tabs All, Feed and Stories.')
}
