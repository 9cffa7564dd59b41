/*
 * Saves, reads and forgets how the steps of a Version ended, as calls below that Version's path at
 * the online service. The writes share one route description, and the read has its own texts.
 * Files travel through another source and must be there before the result that names them, or the
 * save is refused as one to try again.
 */
import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import { readSavedSteps, type SavedStep, type StepResult } from '@vellora/records/making/step-results.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import { mayReadLater } from '../../session/unreadable-answer.ts'
import { MAKES_ITS_POSTS, versionPath } from '../../session/version-path.ts'
import { stepRoute } from './step-route.ts'

/** The jobs of an order, and the time of its mark. */
type LateAnswer = { readonly at: string; readonly jobs: readonly PaidJob[] }

/** Keeps how each step of a Version ended online, for the Page's other Members and for whoever carries it on. */
export type PostStepsSource = {
  /**
   * May be called again for the same step as it moves on, for example from a failed result with an
   * open order to a done one.
   */
  readonly save: (postId: string, version: number, stepId: string, result: StepResult) => Promise<void>
  /** Tells what an order became whose answer came when the Post was already made elsewhere. */
  readonly answer?: (postId: string, version: number, stepId: string, late: LateAnswer) => Promise<void>
  readonly read: (postId: string, version: number) => Promise<readonly SavedStep[]>
  /** Forgets the results from a place in the Recipe on. */
  readonly forgetFrom: (postId: string, version: number, fromPosition: number) => Promise<void>
}

/**
 * Spread into each writing request below.
 */
const KEEP = stepRoute("keep the results of the Post's steps online")
const READ = { what: "read the results of the Post's steps kept online", forbidden: MAKES_ITS_POSTS }

export function onlinePostSteps(dependencies: SourceDependencies): PostStepsSource {
  const online = onlineCalls(dependencies)

  return {
    async save(postId, version, stepId, result) {
      const steps = `${versionPath(postId, version)}/steps`
      // The step's id comes from the Recipe and becomes a part of the path, so it is checked
      // first.
      if (!isRecordId(stepId)) {
        throw new LibraryCacheError(
          'A step of the Recipe has an id the online service would not take, so the results of its steps are not kept online.',
          false,
        )
      }
      // `refusals` after the spread replaces the whole object of `KEEP`, so the shared refusals
      // are spread in again beside the one for missing files.
      await online.send({
        method: 'PUT',
        path: `${steps}/${stepId}`,
        json: result,
        ...KEEP,
        refusals: { ...KEEP.refusals, '409 files_missing': filesMissing },
      })
    },

    // `late.at` is the time of the order's mark, which ties the answer to that order.
    async answer(postId, version, stepId, late) {
      const path = `${versionPath(postId, version)}/steps/${stepId}/answer`
      await online.send({ method: 'PUT', path, json: late, ...KEEP })
    },

    async read(postId, version) {
      const path = `${versionPath(postId, version)}/steps`
      const refusals = { 404: 'The Post is not there any more, so the results of its steps cannot be read.' }
      return online.read(
        { method: 'GET', path, refusals, ...READ },
        body => readSavedSteps(body, postId, version),
        mayReadLater("the results of the Post's steps"),
      )
    },

    // The place itself is included: with steps at 0 and 1, forgetting from 1 keeps the first, and
    // forgetting from 0 keeps neither.
    async forgetFrom(postId, version, fromPosition) {
      const path = `${versionPath(postId, version)}/steps?from=${fromPosition}`
      await online.send({ method: 'DELETE', path, ...KEEP })
    },
  }
}

/**
 * Retryable, because the same save is accepted once the files have been sent.
 */
function filesMissing(): LibraryCacheError {
  return new LibraryCacheError(
    'The online service does not hold the files of a step whole, so its result is not kept online yet.',
    true,
  )
}
