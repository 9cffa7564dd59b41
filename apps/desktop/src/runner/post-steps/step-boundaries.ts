import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { MakingProgress } from '@vellora/records/making/making-progress.ts'
import { boundaryOf, type StepBoundary } from '@vellora/records/making/step-boundary.ts'
import type { TimedStep } from '@vellora/records/making/step-times.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { learnedStepTimesFor, logSafely, type PastStepTimesSource } from './past-step-times.ts'

type MadePost = Pick<MakingPost, 'pageId' | 'pipelineId' | 'postId' | 'version'>

const NOT_REPORTED =
  'the step the Post is at could not be told to the online service, so the other Members may see an earlier one'

export type StepBoundariesDeps = {
  /** Sends one report to the online service. */
  readonly sendReport: (post: MadePost, report: StepBoundary) => Promise<void>
  readonly past: PastStepTimesSource
  readonly log: (line: string) => void
}

/**
 * Shows the other Members which step a Post is at. The listener of one making returns at once; while a report is on
 * its way only the latest event waits behind it.
 */
export function stepBoundaries({ sendReport, past, log }: StepBoundariesDeps) {
  return (post: MadePost, steps: readonly TimedStep[]): ((event: MakingProgress) => void) => {
    const learned = learnedStepTimesFor(past, post, log)
    let waiting: MakingProgress | undefined
    let isSending = false
    let hasComplained = false

    function complain(trouble: string, error: unknown) {
      if (!hasComplained) logSafely(log, `Post ${post.postId}: ${trouble} (${describeFailure(error)}).`)
      hasComplained = true
    }

    async function reportOf(event: MakingProgress) {
      try {
        return boundaryOf(event, steps, await learned)
      } catch (error) {
        complain('a step of the Post could not be worked out for the other Members', error)
        return undefined
      }
    }

    async function send() {
      isSending = true
      while (waiting) {
        const event = waiting
        waiting = undefined
        const report = await reportOf(event)
        try {
          if (report) await sendReport(post, report)
        } catch (error) {
          complain(NOT_REPORTED, error)
        }
      }
      isSending = false
    }

    return event => {
      // While the online service is away, nobody can be told.
      if (event.phase === 'working' || event.wait === 'online_service') return
      waiting = event
      if (!isSending) void send()
    }
  }
}
