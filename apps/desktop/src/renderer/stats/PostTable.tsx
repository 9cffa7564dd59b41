/*
 * Reads the Posts for the current choices and remembers the sort, the open row and whether all
 * rows are wanted. It first asks for the top rows in one order; if that turns out to be the whole
 * table, later sorting uses the rows in hand, and otherwise needs another read.
 */
import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { t } from '@vellora/records/core/words.ts'
import type { StatsSort } from '@vellora/records/stats/stats-posts.ts'
import { useState } from 'react'
import { defaultSortOf, STATS_ROWS_SHOWN, toggledSort } from '../logic/stats-table.ts'
import { ReadProblem } from '../shared/ReadProblem.tsx'
import { PostTableView } from './PostTableView.tsx'
import { StatsFailed, StatsSkeleton } from './StatsSkeleton.tsx'
import { type StatsChoices, useStatsRead } from './stats-read.ts'

export function PostTable({ page, days, platform, tab, pipeline }: StatsChoices) {
  // Kept with the tab it was made on, so a different tab starts from its own default order.
  const [chosen, setChosen] = useState<{ readonly tab: FeedTab; readonly sort: StatsSort }>()
  const [showAll, setShowAll] = useState(false)
  // Kept with the key of the answer, so a row opened under another key counts as closed without
  // any clean-up.
  const [open, setOpen] = useState<{ readonly scope: string; readonly row: string }>()
  const sortOn = (on: FeedTab) => (chosen?.tab === on ? chosen.sort : defaultSortOf(on))
  // The first rows of a long table come far sooner than all of it.
  const top = showAll ? undefined : { ...sortOn(tab), rows: STATS_ROWS_SHOWN }
  // Top rows are read under a name for their order, such as `stats.posts.engagement.asc`; the full
  // table has one name for all orders.
  const { last, failure, busy, isCurrent } = useStatsRead(
    top ? `stats.posts.${top.column}.${top.direction}` : 'stats.posts',
    () => window.vellora.stats.posts(page.id, days, platform, pipeline?.id ?? null, tab, top),
    [page.id, days, platform, tab, pipeline?.id],
    pipeline?.name,
  )
  const isWhole = !last?.value.top?.more
  // A short table is in hand in every order.
  const suffices = isWhole && isCurrent

  if (failure && !isCurrent)
    return (
      <StatsFailed
        title={last ? t('The Post table did not update') : t('The Post table did not open')}
        failure={failure}
      />
    )
  if (!last) return <StatsSkeleton part="posts" words={t('Opening the Post table…')} />

  const { value: answer, key: scope, pipelineName } = last
  // Until a partial table is replaced, the view gets the order it was read in: sorting only its
  // rows would not give the top of another order.
  const wantedSort = sortOn(answer.tab)
  const openRow = open?.scope === scope ? open.row : undefined
  return (
    <>
      {/* Only another order, or more rows, could not be read: those in hand stay. */}
      {failure && !suffices && <ReadProblem read={{ ...failure, message: t(failure.message) }} />}
      <PostTableView
        {...{ answer, page, pipelineName, scope, openRow }}
        sort={isWhole ? wantedSort : (answer.top ?? wantedSort)}
        showAll={isWhole && showAll}
        busy={busy && !suffices}
        onSort={column => setChosen({ tab: answer.tab, sort: toggledSort(wantedSort, column) })}
        onShowAll={() => setShowAll(!showAll)}
        onToggleRow={row => setOpen(row === openRow ? undefined : { scope, row })}
      />
    </>
  )
}
