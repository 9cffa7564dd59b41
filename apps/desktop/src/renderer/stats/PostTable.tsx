import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { t } from '@vellora/records/core/words.ts'
import type { StatsSort } from '@vellora/records/stats/stats-posts.ts'
import { useState } from 'react'
import { defaultSortOf, STATS_ROWS_SHOWN, toggledSort } from '../logic/stats-table.ts'
import { PostTableView } from './PostTableView.tsx'
import { StatsFailed, StatsSkeleton } from './StatsSkeleton.tsx'
import { type StatsChoices, useStatsRead } from './stats-read.ts'

export function PostTable({ page, days, platform, tab, pipeline }: StatsChoices) {
  // The first rows come far sooner than a long table. All are read once a person wants to see more or sorts them.
  const [wantsWhole, setWantsWhole] = useState(false)
  const top = wantsWhole ? undefined : { column: defaultSortOf(tab).column, rows: STATS_ROWS_SHOWN }
  const { last, failure, busy } = useStatsRead(
    wantsWhole ? 'stats.posts' : 'stats.posts.top',
    () => window.vellora.stats.posts(page.id, days, platform, pipeline?.id ?? null, tab, top),
    [page.id, days, platform, tab, pipeline?.id],
    pipeline?.name,
  )
  const [chosen, setChosen] = useState<{ readonly tab: FeedTab; readonly sort: StatsSort }>()
  const [showAll, setShowAll] = useState(false)
  const [open, setOpen] = useState<{ readonly scope: string; readonly row: string }>()

  if (failure)
    return (
      <StatsFailed
        title={last ? t('The Post table did not update') : t('The Post table did not open')}
        failure={failure}
      />
    )
  if (!last) return <StatsSkeleton part="posts" words={t('Opening the Post table…')} />

  const { value: answer, key: scope, pipelineName } = last
  const usualSort = defaultSortOf(answer.tab)
  const wantedSort = chosen?.tab === answer.tab ? chosen.sort : usualSort
  const isWhole = !answer.more
  if (!isWhole && !wantsWhole && (showAll || wantedSort !== usualSort)) setWantsWhole(true)
  const openRow = open?.scope === scope ? open.row : undefined
  return (
    <PostTableView
      {...{ answer, page, pipelineName, scope, openRow, busy }}
      sort={isWhole ? wantedSort : usualSort}
      showAll={isWhole && showAll}
      onSort={column => setChosen({ tab: answer.tab, sort: toggledSort(wantedSort, column) })}
      onShowAll={() => setShowAll(!showAll)}
      onToggleRow={row => setOpen(row === openRow ? undefined : { scope, row })}
    />
  )
}
