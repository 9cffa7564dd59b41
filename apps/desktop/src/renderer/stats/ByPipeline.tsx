/*
 * Shows one card for each Pipeline, with its engagement rate, share and best Post, and lets a
 * press on a card choose that Pipeline for the caller. ByPipeline reads the answer and shows a
 * failure, a skeleton or the view; ByPipelineView lays out the heading and the grid, and
 * PipelineStatsCard draws one row. The choice is not kept here: a press goes up through onPick and
 * comes back down as the chosen Pipeline, which marks its card and changes the line under the
 * heading.
 */
import { t } from '@vellora/records/core/words.ts'
import { formatHeadlineValue } from '@vellora/records/stats/stats-headline.ts'
import type { StatsPipelineRow, StatsPipelines } from '@vellora/records/stats/stats-pipelines.ts'
import { useId } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { ProgressBar } from '../kit/display/Progress.tsx'
import { translateSentence } from '../logic/service-sentences.ts'
import { noPostsPublishedWords } from '../logic/stats-table.ts'
import { pipelineStatsLine } from '../logic/stats-words.ts'
import { ChangeText, NotAvailable } from './HeadlineNumbers.tsx'
import { StatsFailed, StatsSkeleton } from './StatsSkeleton.tsx'
import { type ChosenPipeline, type StatsChoices, useStatsRead } from './stats-read.ts'

/**
 * Null clears the choice, and a Pipeline replaces the one before it, so no more than one is chosen
 * at a time.
 */
type Picking = { readonly onPick: (pipeline: ChosenPipeline | null) => void }

export function ByPipeline({ choices, onPick }: Picking & { readonly choices: StatsChoices }) {
  const { page, days, platform, tab, pipeline } = choices
  // The chosen Pipeline is in neither the request nor the list of values beside it: the cards show
  // the Pipelines side by side whichever is pressed.
  const { last, failure, busy, still } = useStatsRead(
    'stats.pipelines',
    () => window.vellora.stats.pipelines(page.id, days, platform, tab),
    [page.id, days, platform, tab],
  )
  // Tested before `last`, so a failed read takes the place of cards read earlier; `last` then only
  // decides between "did not update" and "did not open".
  if (failure)
    return (
      <StatsFailed
        title={last ? t('By Pipeline did not update') : t('By Pipeline did not open')}
        failure={failure}
      />
    )
  if (!last) return <StatsSkeleton part="pipelines" words={t('Opening By Pipeline…')} />
  // The chosen Pipeline comes from the current choices and the numbers from the answer, so a press
  // marks its card without waiting for a read.
  return <ByPipelineView answer={last.value} chosen={pipeline} busy={busy} still={still} onPick={onPick} />
}

type ByPipelineViewProps = Picking & {
  readonly answer: StatsPipelines
  readonly chosen: ChosenPipeline | null
  readonly busy: boolean
  readonly still: boolean
}

export function ByPipelineView({ answer, chosen, busy, still, onPick }: ByPipelineViewProps) {
  const titleId = useId()
  // Taken from the answer and not from the current choices, so that the words and data attributes
  // fit the numbers in sight while other ones are being read.
  const { days, platform, tab, pipelines } = answer
  // An empty list hides the section only while nothing is chosen. With a Pipeline chosen it stays,
  // because its button is a way back to all of them.
  if (pipelines.length === 0 && !chosen) return null
  return (
    <section
      className="st-pipes"
      aria-labelledby={titleId}
      aria-busy={busy}
      data-days={days}
      data-platform={platform}
      data-tab={tab}
    >
      <SectionHead
        title={<span {...guideTarget('stats.pipelines')}>{t('By Pipeline')}</span>}
        titleId={titleId}
        lead={<span className="st-pipes-sub">{subLine(answer, chosen !== null)}</span>}
      >
        {chosen && (
          <Button size="sm" variant="ghost" onClick={() => onPick(null)}>
            {t('Show all Pipelines')}
          </Button>
        )}
      </SectionHead>
      <div className={classNames('st-pipes-grid', !still && 'st-arrives')}>
        {pipelines.map(row => (
          <PipelineStatsCard
            key={row.pipelineId}
            row={row}
            answer={answer}
            pressed={row.pipelineId === chosen?.id}
            onPick={onPick}
          />
        ))}
      </div>
    </section>
  )
}

type CardProps = Picking & {
  readonly row: StatsPipelineRow
  readonly answer: StatsPipelines
  readonly pressed: boolean
}

export function PipelineStatsCard({ row, answer: { days, platform, tab }, pressed, onPick }: CardProps) {
  const { pipelineId: id, name, engagement, change, best } = row
  // A fraction turned into a whole percent, for the bar and the words alike: 0.256 gives 26. Each
  // card rounds by itself, so the cards need not add up to 100; three equal thirds show 33 each.
  const share = Math.round(row.share * 100)
  // Where "not available" is shown, the reason is also in its hidden words. The line that shows it
  // in sight is therefore aria-hidden, or it would be read out twice.
  const why = row.why && translateSentence(row.why)
  const content = (
    <>
      <span className="st-pipe-top">
        <b className="vl-truncate" dir="auto" title={name}>
          {name}
        </b>
        {tab !== 'stories' && engagement === null && (
          <NotAvailable words={t('Engagement rate not available') + (why ? `: ${why}` : '')} />
        )}
        {engagement !== null && (
          <b className="vl-tabular">
            {formatHeadlineValue('rate', engagement)}
            <span className="vl-unseen"> {t('Engagement rate')}</span>
          </b>
        )}
        {change && <ChangeText change={change} days={days} />}
      </span>
      {/* It would pass for a result where there is none. */}
      {row.views !== null && (
        <span className="st-pipe-share vl-small vl-muted">
          <ProgressBar percent={share} />
          {tab === 'stories' ? t('{share}% of Stories', { share }) : t('{share}% of Posts', { share })}
        </span>
      )}
      <span className="vl-small vl-muted">{pipelineStatsLine(row, days, platform, tab)}</span>
      {why && (
        <span className="vl-small vl-muted" aria-hidden>
          {why}
        </span>
      )}
      {best && (
        <span className="st-pipe-best vl-small vl-muted" title={best.title}>
          {t('Best Post:')}{' '}
          <b className="vl-truncate" dir="auto">
            {best.title}
          </b>
        </span>
      )}
    </>
  )
  // A Pipeline that is off gets a plain box that cannot be pressed. If it is the chosen one it
  // stays a button, so that a second press can still clear the choice.
  if (row.off && !pressed)
    return (
      <div className="st-pipe st-pipe-off vl-dashed" data-pipeline={id}>
        {content}
      </div>
    )
  return (
    <button
      type="button"
      className="st-pipe vl-card"
      aria-pressed={pressed}
      data-pipeline={id}
      onClick={() => onPick(pressed ? null : { id, name })}
    >
      {content}
    </button>
  )
}

function subLine({ days, platform, tab, pipelines }: StatsPipelines, isChosen: boolean): string {
  if (pipelines.length === 0) {
    // Reached only with a Pipeline chosen, since ByPipelineView draws nothing for an empty list
    // without one. That is why the words can point to Show all Pipelines.
    return t('{statsPostsEmptyLine} Show all Pipelines to go back.', {
      statsPostsEmptyLine: noPostsPublishedWords(days, platform, null, tab),
    })
  }
  // A pair of sentences for the tab; the second gives way to how to undo the choice once a
  // Pipeline is pressed.
  const [what, how] =
    tab === 'stories'
      ? [t("Views of each Pipeline's Stories."), t('Press a Pipeline to see only its Stories.')]
      : [t("Engagement rate of each Pipeline's Posts."), t('Press a Pipeline to see only its Posts.')]
  return `${what} ${isChosen ? t('Press the Pipeline again to see all of them.') : how}`
}
