import { checkStatsAsk, type StatsAsk } from '@vellora/records/stats/stats-headline.ts'
import { isStatsTop, type StatsTop } from '@vellora/records/stats/stats-posts.ts'
import { invalid } from '../base/refusal.ts'
import { STATS_INDEXES } from '../domain/stats/stats.ts'
import { bestTimesMap } from '../domain/stats/stats-best-times.ts'
import { headlineOf, platformsOf } from '../domain/stats/stats-headline.ts'
import { pipelineRows } from '../domain/stats/stats-pipelines.ts'
import { postRows } from '../domain/stats/stats-posts.ts'
import { passWeeklySummaries } from '../domain/stats/weekly-summary.ts'
import { type Answer, ok } from '../http/answer.ts'
import type { Area, PageCall } from '../http/route.ts'

const STATS = '/pages/{pageId}/stats'

/** How a Page's published Posts did. Every answer repeats what was asked. */
export const statsArea: Area = {
  routes: [
    { method: 'GET', path: STATS, access: 'viewer', answer: headline },
    { method: 'GET', path: `${STATS}/posts`, access: 'viewer', answer: posts },
    { method: 'GET', path: `${STATS}/best-times`, access: 'viewer', answer: bestTimes },
    { method: 'GET', path: `${STATS}/pipelines`, access: 'viewer', answer: pipelines },
  ],
  migrations: { area: 'stats', scripts: [STATS_INDEXES] },
  timePasses: passWeeklySummaries,
}

function headline(call: PageCall): Answer {
  const { service, page } = call
  const ask = askOf(call)
  return ok({
    pageId: page.id,
    platforms: platformsOf(service, page.id),
    headline: { ...ask, ...headlineOf(service, page.id, ask) },
  })
}

function posts(call: PageCall): Answer {
  const { service, page } = call
  const ask = askOf(call)
  const rows = postRows(service, page.id, ask, topOf(call))
  return ok({ pageId: page.id, ...ask, timeZone: page.timeZone, ...rows })
}

function bestTimes(call: PageCall): Answer {
  const { days, platform, pipeline } = askOf(call)
  const { id: pageId, timeZone } = call.page
  const map = bestTimesMap(call.service, call.page, { days, platform, pipeline })
  return ok({ pageId, map: { days, platform, pipeline, timeZone, ...map } })
}

function pipelines(call: PageCall): Answer {
  const { service, page } = call
  const { days, platform, tab } = askOf(call)
  return ok({
    pageId: page.id,
    days,
    platform,
    tab,
    pipelines: pipelineRows(service, page.id, { days, platform, tab }),
  })
}

function topOf({ url: { searchParams } }: PageCall): StatsTop | undefined {
  if (!searchParams.has('top')) return undefined
  const top = {
    column: searchParams.get('top'),
    direction: searchParams.get('direction'),
    rows: Number(searchParams.get('rows')),
  }
  return isStatsTop(top) ? top : invalid([{ field: 'top', rule: 'invalid' }])
}

function askOf({ url: { searchParams } }: PageCall): StatsAsk {
  const [days, platform, pipeline, tab] = ['days', 'platform', 'pipeline', 'tab'].map(name =>
    searchParams.get(name),
  )
  const asked = checkStatsAsk(days, platform, pipeline, tab)
  return asked.ok ? asked.value : invalid([{ field: 'days', rule: 'invalid' }])
}
