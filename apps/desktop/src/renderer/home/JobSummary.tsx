import { sumOf } from '@vellora/records/core/sums.ts'
import { t } from '@vellora/records/core/words.ts'
import { HOME_COUNTED_JOBS, type HomeJob } from '@vellora/records/home/home-cards.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import type { HomeGroups } from '../logic/home.ts'
import { homeJobWords } from './home-job-words.ts'

const GUIDE_TARGETS: Readonly<Partial<Record<HomeJob, string>>> = {
  approve: 'home.waiting',
  pick_up: 'home.pickup',
}

type JobSummaryProps = Pick<HomeGroups, 'counts'> & {
  readonly hasCard: (job: HomeJob) => boolean
  /** Shows the first card of these jobs. */
  readonly onShow: (jobs: readonly HomeJob[]) => void
}

export function JobSummary({ counts, hasCard, onShow }: JobSummaryProps) {
  const words = {
    approve: t('to approve'),
    pick_up: t('to pick up'),
    fix: t('to fix'),
    continue: t('to continue'),
  }
  return (
    <ul className="job-summary">
      {HOME_COUNTED_JOBS.filter(job => job !== 'continue' || counts.continue > 0).map(job => {
        const marked = job === 'fix' && counts.fix === 0 && counts.needs_fix > 0 ? 'needs_fix' : job
        const jobs: readonly HomeJob[] = job === 'fix' ? ['fix', 'needs_fix'] : [job]
        const count = sumOf(jobs.map(each => counts[each]))
        const said = (
          <>
            <b className="vl-tabular">{count}</b> {words[job]}
          </>
        )
        // While a card of the job is drawn, the first one carries the target.
        const target = hasCard(job) ? undefined : GUIDE_TARGETS[job]
        return (
          <li
            key={job}
            data-job={marked}
            data-tone={homeJobWords()[marked].tone}
            // With its dot, which is drawn by the style sheet.
            data-guide-whole=""
            {...(target && guideTarget(target))}
          >
            {count > 0 ? (
              <button type="button" onClick={() => onShow(jobs)}>
                {said}
              </button>
            ) : (
              said
            )}
          </li>
        )
      })}
    </ul>
  )
}
