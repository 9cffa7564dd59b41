import { firstCharacters } from '../core/cut-text.ts'
import { oneLine } from '../core/line-fitting.ts'
import { t } from '../core/words.ts'
import {
  DEFAULT_POST_SORT,
  formatStatsPostCell,
  isStatsPostStillCounting,
  type StatsPostRow,
  sortStatsPosts,
} from './stats-posts.ts'

/** How far back it is looked how a Pipeline's Posts did. */
export const IDEA_STATS_DAYS = 90
const MOST_PICKS = 3
const FEWEST_POSTS = 4
const TITLE_MAX = 200

export type IdeaStatsPost = {
  readonly title: string
  readonly engagement: number
  readonly views: number | null
}

/** How a Pipeline's Posts did, for the AI that picks an idea: the best first, and the worst first. */
export type IdeaStats = {
  readonly days: number
  readonly best: readonly IdeaStatsPost[]
  readonly worst: readonly IdeaStatsPost[]
}

/** Null while too few Posts have numbers that stand. */
export function ideaStatsFrom(
  rows: readonly StatsPostRow[],
  pipelineId: string,
  now: number,
): IdeaStats | null {
  const counted = rows.filter(row => row.pipelineId === pipelineId && !isStatsPostStillCounting(row, now))
  const posts = sortStatsPosts(counted, DEFAULT_POST_SORT).flatMap(({ title, cells }) => {
    const engagement = cells.engagement.value
    return engagement === null ? [] : [{ title: titleLine(title), engagement, views: cells.views.value }]
  })
  if (posts.length < FEWEST_POSTS) return null
  const picks = Math.min(MOST_PICKS, Math.floor(posts.length / 2))
  return { days: IDEA_STATS_DAYS, best: posts.slice(0, picks), worst: posts.slice(-picks).reverse() }
}

export function ideaStatsLine({ title, engagement, views }: IdeaStatsPost): string {
  const seen = views === null ? '' : t(', {views} views', { views: formatStatsPostCell('views', views) })
  return t('"{title}": {engagement} Engagement rate{seen}', {
    title,
    engagement: formatStatsPostCell('engagement', engagement),
    seen,
  })
}

/** A title that can stand between double quotes. */
function titleLine(title: string): string {
  return firstCharacters(oneLine(title).replaceAll('"', "'"), TITLE_MAX).trim()
}
