/*
 * Draws what stands inside the cells of the Post table: the Post with its picture and small print,
 * the engagement rate with a bar, and single numbers. The table supplies the th and td around
 * them. A missing rate goes from EngagementCell to StatsCellView, so missing numbers look the same
 * in every column.
 */
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { formatLabel } from '@vellora/records/planning/chat-choices.ts'
import { formatWatchSeconds } from '@vellora/records/stats/stats-headline.ts'
import {
  formatStatsPostCell,
  isStatsPostStillCounting,
  STILL_COUNTING_NOTE,
  type StatsCell,
  type StatsColumn,
  type StatsPostRow,
} from '@vellora/records/stats/stats-posts.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { ProgressBar } from '../kit/display/Progress.tsx'
import { translateSentence } from '../logic/service-sentences.ts'
import { SHARED_FROM_REEL, STILL_COUNTING_LABEL } from '../logic/stats-words.ts'
import { FormatPill } from '../shared/posts/FormatPill.tsx'
import { PostThumbnail } from '../shared/posts/PostThumbnail.tsx'
import { NotAvailable } from './HeadlineNumbers.tsx'

type PostCellProps = {
  readonly row: StatsPostRow
  readonly page: MyPage
  readonly open: boolean
  /**
   * Handed in, so that rows drawn together are judged "still counting" against the same moment.
   */
  readonly now: number
  /** The publish time in words. */
  readonly published: string
  /**
   * False when the table holds a single Pipeline, whose name would only repeat on every row.
   */
  readonly showPipeline: boolean
  readonly showFormat: boolean
  readonly onToggle: () => void
}

export function PostCell({
  row,
  page,
  open,
  now,
  published,
  showPipeline,
  showFormat,
  onToggle,
}: PostCellProps) {
  const { postId: id, title, format, cover, pictures } = row
  // The tooltip for a line that may be cut off in sight. Parts that are switched off or missing
  // are falsy and get filtered out before joining, so a lone publish time has no stray dots around
  // it.
  const line = [showPipeline && row.pipelineName, published, showFormat && format && formatLabel(format)]
  return (
    <div className="st-post">
      <PostThumbnail
        size="small"
        label={title}
        page={page}
        post={{ id, pageId: page.id, state: 'published', format, cover, pictures }}
      />
      <div>
        <button
          type="button"
          className="st-ptitle vl-strong vl-truncate"
          dir="auto"
          title={title}
          aria-expanded={open}
          onClick={onToggle}
        >
          {title}
        </button>
        <div className="st-pmeta vl-small vl-muted" title={line.filter(Boolean).join(' · ')}>
          <span className="vl-truncate">
            {showPipeline && (
              <>
                <bdi className="st-pipeline vl-truncate">{row.pipelineName}</bdi>
                <span className="st-dot"> · </span>
              </>
            )}
            <span className="st-when">{published}</span>
          </span>
          {showFormat && format && <FormatPill format={format} />}
          {row.sharedFromReel && <span className="st-shared">{t(SHARED_FROM_REEL)}</span>}
          {isStatsPostStillCounting(row, now) && (
            <span className="st-fresh" title={t(STILL_COUNTING_NOTE)}>
              <Icon name="clock" size={12} />
              {t(STILL_COUNTING_LABEL)}
            </span>
          )}
        </div>
      </div>
    </div>
  )
}

export function EngagementCell({ cell, best }: { readonly cell: StatsCell; readonly best: number }) {
  // Leaves before the bar is drawn, since an empty bar would look like a rate of zero.
  if (cell.value === null) return <StatsCellView cell={cell} column="engagement" />
  // The bar measures against the best rate and not against 100%: with a best of 0.08, a rate of
  // 0.06 fills 75. A best of 0 gives an empty bar instead of a division by zero.
  return (
    <span className="st-rate">
      <ProgressBar percent={best > 0 ? Math.round((cell.value / best) * 100) : 0} />
      <b>{formatStatsPostCell('engagement', cell.value)}</b>
    </span>
  )
}

export function StatsCellView({
  cell,
  column,
}: {
  readonly cell: StatsCell
  /**
   * Watch time has no column of its own; it stands beside the platform's name in an open row and
   * has its own format.
   */
  readonly column: StatsColumn | 'watch'
}) {
  // The reason goes both into the tooltip and into the words for screen readers, as the "n/a" in
  // sight is hidden from them.
  if (cell.value === null) {
    const why = translateSentence(cell.why)
    return <NotAvailable title={why} words={t('not available. {why}', { why })} />
  }
  return (
    <bdi>{column === 'watch' ? formatWatchSeconds(cell.value) : formatStatsPostCell(column, cell.value)}</bdi>
  )
}
