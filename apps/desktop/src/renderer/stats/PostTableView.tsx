/*
 * Draws the Post table from an answer already read, with sortable heads and, below an open row,
 * its numbers on each platform. Rows pass through a chain: they are sorted, cut to the first ones
 * unless all are wanted, held a moment longer while they leave, and then put on the page in
 * batches. The sort, the open row and `showAll` belong to the caller and change only through the
 * callbacks.
 */
import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { platformName } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import {
  bestRateOf,
  cellOf,
  type StatsColumn,
  type StatsPostRow,
  type StatsPosts,
  type StatsSort,
  sortStatsPosts,
  statsPostRowKey,
} from '@vellora/records/stats/stats-posts.ts'
import { Fragment, useMemo, useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { EmptyBox } from '../kit/display/StateBoxes.tsx'
import { useReducedMotion } from '../kit/motion/use-reduced-motion.ts'
import { useBatches } from '../kit/state/use-batches.ts'
import { useNow } from '../kit/state/use-now.ts'
import { pageClockLine } from '../logic/dates.ts'
import {
  hasWatchTime,
  noPostsPublishedWords,
  postNounOf,
  rankedByWords,
  STATS_ROWS_SHOWN,
  shownStatsRows,
  statsColumnName,
  statsColumnsOf,
  statsWhyLines,
  WATCH_TIME_NAME,
} from '../logic/stats-table.ts'
import { publishTimeWords } from '../logic/stats-words.ts'
import { usePostSheetOpener } from '../shared/posts/post-sheet-opener.ts'
import { EngagementCell, PostCell, StatsCellView } from './PostTableCells.tsx'
import { useHeightChange, useLeavingRows, useScrollState } from './table-rows.ts'

/**
 * In milliseconds, for rows that leave and for the change in the table's height.
 */
const LEAVE_MS = 200
/**
 * A long table is put on the page this many rows at a time; the marker after the last drawn row is
 * there only while rows remain.
 */
const BATCH_ROWS = 60

type Sorting = { readonly sort: StatsSort; readonly onSort: (column: StatsColumn) => void }

type PostTableViewProps = Sorting & {
  readonly answer: StatsPosts
  readonly page: MyPage
  readonly pipelineName: string | null
  /** The key that the answer was read under. */
  readonly scope: string
  readonly showAll: boolean
  readonly openRow: string | undefined
  readonly busy: boolean
  readonly onShowAll: () => void
  readonly onToggleRow: (key: string) => void
}

export function PostTableView({
  answer,
  page,
  pipelineName,
  scope,
  sort,
  showAll,
  openRow,
  busy,
  onSort,
  onShowAll,
  onToggleRow,
}: PostTableViewProps) {
  const { posts, top, days, platform, tab, timeZone } = answer
  // The answer may hold only the top rows, with the number left out in `top.more`: 20 rows in hand
  // and 35 more make 55, the number on the button.
  const rowCount = posts.length + (top?.more ?? 0)
  const now = useNow()
  // Sorting has to come before the cut, or the short table would hold the first rows of the old
  // order instead of the top of the new one.
  const shown = useMemo(() => shownStatsRows(sortStatsPosts(posts, sort), showAll), [posts, sort, showAll])
  // One string for what is being shown: the key of the answer, the order, and short or full. Both
  // hooks below get the same string, so that leaving rows and batches agree on when a new
  // arrangement begins.
  const arrangement = [scope, sort.column, sort.direction, showAll].join('/')
  // With reduced motion the time is 0, for the rows and for the height alike; the two should stay
  // equal so that they end together.
  const leaveMs = useReducedMotion() ? 0 : LEAVE_MS
  const rows = useLeavingRows(shown, statsPostRowKey, arrangement, leaveMs)
  const { count, endRef } = useBatches(arrangement, BATCH_ROWS)
  // The times follow the time zone of the answer, not that of the computer, and the formatter is
  // made anew only when that zone changes.
  const timeWords = useMemo(() => publishTimeWords(timeZone, false), [timeZone])
  // With only the top rows in hand, the best rate may belong to a row that was left out. The
  // answer's own figure comes first, so that the bars keep their scale when the full table
  // arrives.
  const best = top?.bestRate ?? bestRateOf(posts)
  const columns = statsColumnsOf(tab)
  const title = rankedByWords(sort, tab)
  // State and not a ref: the box is missing while there are no Posts, and setting it causes the
  // render in which the hooks below receive the element.
  const [scrollBox, setScrollBox] = useState<HTMLElement | null>(null)
  const hasMore = useScrollState(scrollBox, posts.length > 0)
  const noteHeight = useHeightChange(scrollBox, showAll, leaveMs)

  // The height is noted before the rows change, because the change needs the old height to start
  // from.
  function toggleShowAll() {
    noteHeight()
    onShowAll()
  }

  return (
    <section
      className="st-posts"
      aria-label={t('Post table')}
      aria-busy={busy}
      data-days={days}
      data-tab={tab}
    >
      <SectionHead
        title={<span {...guideTarget('stats.posts')}>{title}</span>}
        lead={posts.length > 0 && pageClockLine(timeZone, now)}
      >
        {rowCount > STATS_ROWS_SHOWN && (
          <Button size="sm" variant="ghost" aria-expanded={showAll} onClick={toggleShowAll}>
            {showAll
              ? t('Show the first {rows}', { rows: STATS_ROWS_SHOWN })
              : t('Show all {rows} rows', { rows: rowCount })}
          </Button>
        )}
      </SectionHead>
      {posts.length === 0 ? (
        <EmptyBox icon="chart" title={noPostsPublishedWords(days, platform, pipelineName, tab)} />
      ) : (
        <div ref={setScrollBox} className="st-scroll vl-card" data-more={hasMore ? '' : undefined}>
          <table className="st-table vl-table" aria-label={title}>
            <thead>
              <tr>
                <th scope="col">{postNounOf(tab, 1)}</th>
                {columns.map(column => (
                  <ColumnHead key={column} column={column} sort={sort} onSort={onSort} />
                ))}
              </tr>
            </thead>
            <tbody>
              {rows.slice(0, count).map(({ row, late, leaving }) => {
                // The open row is found by its key and not by its position, so sorting the same
                // rows anew does not open a different one.
                const key = statsPostRowKey(row)
                const open = key === openRow
                // The key sits on the Fragment because an open Post yields several table rows. A
                // leaving row is inert, so it can be neither pressed nor focused on its way out.
                return (
                  <Fragment key={key}>
                    <tr
                      className={classNames('st-row', late && 'st-arrives', leaving && 'st-leaves')}
                      inert={leaving}
                    >
                      <th scope="row">
                        <PostCell
                          {...{ row, page, open, now }}
                          published={timeWords(row.publishedAt)}
                          showPipeline={answer.pipeline === null}
                          showFormat={tab !== 'stories'}
                          onToggle={() => onToggleRow(key)}
                        />
                      </th>
                      {columns.map(column => (
                        <td key={column} className="vl-tabular">
                          {column === 'engagement' ? (
                            <EngagementCell cell={row.cells.engagement} best={best} />
                          ) : (
                            <StatsCellView cell={cellOf(row, column)} column={column} />
                          )}
                        </td>
                      ))}
                    </tr>
                    {open && <PlatformRows row={row} tab={tab} pageId={page.id} />}
                  </Fragment>
                )
              })}
            </tbody>
          </table>
          {rows.length > count && <div ref={endRef} className="st-more" />}
        </div>
      )}
    </section>
  )
}

/**
 * A press reports only the column. The direction is worked out by the caller, which knows the sort
 * in force.
 */
function ColumnHead({ column, sort, onSort }: Sorting & { readonly column: StatsColumn }) {
  const isSorted = sort.column === column
  const isRising = sort.direction === 'asc'
  const order = isRising ? 'ascending' : 'descending'
  // Only the sorted column carries `aria-sort` and an arrow; the other heads leave the attribute
  // out altogether.
  return (
    <th scope="col" className="vl-tabular" data-column={column} aria-sort={isSorted ? order : undefined}>
      <button type="button" className="st-sort" onClick={() => onSort(column)}>
        {statsColumnName(column)}
        {isSorted && <Icon name={isRising ? 'chevronUp' : 'chevronDown'} size={14} />}
      </button>
    </th>
  )
}

/** An open row: its numbers on each platform, and why some are missing. */
function PlatformRows({
  row,
  tab,
  pageId,
}: {
  readonly pageId: string
  readonly row: StatsPostRow
  readonly tab: FeedTab
}) {
  // The same list as for the table's head, so the numbers line up below it. The foot spans one
  // cell more for the Post column: 5 columns need a `colSpan` of 6.
  const columns = statsColumnsOf(tab)
  const sheet = usePostSheetOpener()
  // A Fragment, since these rows must be direct children of the table's body. Watch time is
  // decided for the Post as a whole, so either all of its platforms show it or none does. The
  // lines with reasons use their own text as key and must therefore differ from each other.
  return (
    <>
      {row.platforms.map(numbers => (
        <tr key={numbers.platform} className="st-detail vl-small">
          <th scope="row">
            <span className="st-pmeta">
              <span className="st-mark" aria-hidden>
                <PlatformMark platform={numbers.platform} size="sm" />
              </span>
              <b>{platformName(numbers.platform)}</b>
              {hasWatchTime(row, tab) && (
                <span className="vl-muted">
                  {t(WATCH_TIME_NAME)} <StatsCellView cell={numbers.watch} column="watch" />
                </span>
              )}
            </span>
          </th>
          {columns.map(column => (
            <td key={column} className="vl-tabular">
              <StatsCellView cell={cellOf(numbers, column)} column={column} />
            </td>
          ))}
        </tr>
      ))}
      <tr className="st-detail">
        <td colSpan={columns.length + 1}>
          <div className="st-detail-foot">
            <div className="vl-small vl-muted">
              {statsWhyLines(row, tab).map(line => (
                <p key={line}>{line}</p>
              ))}
            </div>
            <Button size="sm" onClick={() => sheet.open(pageId, row.postId)}>
              {t('Open the Post')}
            </Button>
          </div>
        </td>
      </tr>
    </>
  )
}
