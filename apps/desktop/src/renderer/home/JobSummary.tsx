import { t } from '@vellora/records/core/words.ts'
import { HOME_COUNTED_JOBS, type HomeJob } from '@vellora/records/home/home-cards.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import type { HomeGroups } from '../logic/home.ts'
import { homeJobWords } from './home-job-words.ts'

const GUIDE_TARGETS: Readonly<Partial<Record<HomeJob, string>>> = {
  approve: 'home.waiting',
  pick_up: 'home.pickup',
}

export function JobSummary({
  counts,
  hasCard,
}: Pick<HomeGroups, 'counts'> & { readonly hasCard: (job: HomeJob) => boolean }) {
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
            <b className="vl-tabular">{counts[job] + (job === 'fix' ? counts.needs_fix : 0)}</b> {words[job]}
          </li>
        )
      })}
    </ul>
  )
}
