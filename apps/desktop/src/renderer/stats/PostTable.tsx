import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { t } from '@vellora/records/core/words.ts'
import type { StatsSort } from '@vellora/records/stats/stats-posts.ts'
import { useState } from 'react'
import { defaultSortOf, toggledSort } from '../logic/stats-table.ts'
import { PostTableView } from './PostTableView.tsx'
import { StatsFailed, StatsSkeleton } from './StatsSkeleton.tsx'
import { type StatsChoices, useStatsRead } from './stats-read.ts'

export function PostTable({ page, days, platform, tab, pipeline }: StatsChoices) {
  const { last, failure, busy } = useStatsRead(
    'stats.posts',
    () => window.vellora.stats.posts(page.id, days, platform, pipeline?.id ?? null, tab),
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
  const sort = chosen?.tab === answer.tab ? chosen.sort : defaultSortOf(answer.tab)
  const openRow = open?.scope === scope ? open.row : undefined
  return (
    <PostTableView
      {...{ answer, page, pipelineName, scope, sort, showAll, openRow, busy }}
      onSort={column => setChosen({ tab: answer.tab, sort: toggledSort(sort, column) })}
      onShowAll={() => setShowAll(!showAll)}
      onToggleRow={row => setOpen(row === openRow ? undefined : { scope, row })}
    />
  )
}
