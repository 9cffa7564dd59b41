/*
 * Stands in for a part of the stats screen while it is read, and when its read fails.
 * `StatsSkeleton` picks fixed markup by `part`, and `useSkeleton` decides when the shapes and
 * their words appear, both at once. `StatsFailed` shows a failed read and offers a retry only if
 * that failure can be retried.
 */
import { t } from '@vellora/records/core/words.ts'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import { useSkeleton } from '../kit/motion/use-skeleton.ts'
import type { StatsFailure } from './stats-read.ts'

/**
 * The keys need to be unique only within one call, as React treats each call's array as a list of
 * its own.
 */
const shapes = (kind: string, count = 1) =>
  Array.from({ length: count }, (_, place) => (
    <span key={`${kind}${place}`} className={`vl-skeleton st-sk-${kind}`} />
  ))

/**
 * Built once as the module loads and shared by each use, so nothing in here may depend on props or
 * on translated words.
 */
const PARTS = {
  headline: (
    <>
      <div className="st-sk-tools">{shapes('segment', 2)}</div>
      <div className="st-kpis vl-card">
        {[1, 2, 3, 4].map(card => (
          <div key={card} className="st-kpi">
            {shapes('label')}
            {shapes('value')}
            {shapes('change')}
          </div>
        ))}
      </div>
    </>
  ),
  pipelines: (
    <>
      {shapes('title')}
      {shapes('note')}
      <div className="st-pipes-grid">{shapes('pipeline', 3)}</div>
    </>
  ),
  posts: (
    <>
      {shapes('title')}
      {shapes('row', 8)}
    </>
  ),
  best: (
    <>
      {shapes('title')}
      {shapes('note')}
      {shapes('map')}
    </>
  ),
}

/** The screen opens once for the ear; each other part's words are found in its place. */
export function StatsSkeleton({
  part,
  words,
}: {
  readonly part: keyof typeof PARTS
  readonly words: string
}) {
  // The status box is in the page before its words are, since a live region announces text that is
  // added to it. The hidden shapes keep their space meanwhile, so nothing moves when they appear.
  const { shown } = useSkeleton(true)
  return (
    <div role={part === 'headline' ? 'status' : undefined}>
      <span className="vl-unseen">{shown && words}</span>
      <div className="st-skeleton" aria-hidden style={{ visibility: shown ? undefined : 'hidden' }}>
        {PARTS[part]}
      </div>
    </div>
  )
}

type StatsFailedProps = {
  readonly title: string
  readonly failure: StatsFailure
  readonly className?: string
}

export function StatsFailed({ title, failure, className = 'st-failed' }: StatsFailedProps) {
  return (
    <FailedBox
      className={className}
      title={title}
      message={t(failure.message)}
      onRetry={failure.retryable ? failure.reload : undefined}
    />
  )
}
