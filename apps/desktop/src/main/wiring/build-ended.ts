import type { BuildRecord, BuildStart } from '@vellora/records/builds/build-folder.ts'
import { goodFirstTime, outOfTriesUnmetOf } from '@vellora/records/builds/build-result.ts'
import { isVersionStart } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { WarningLog } from '../../base/warnings.ts'
import type { PlanningSource } from '../../planning/planning-source.ts'
import { describeFailure } from '../../session/describe-failure.ts'

type BuildEndedDeps = {
  readonly notifyWindows: (pipelineId: string) => void
  readonly planning: Pick<PlanningSource, 'noteBuildOutcome' | 'noteUnmet'> | undefined
  readonly logger: WarningLog
}

/** Tells the windows that a Build ended, and Vellora's list how a first Build went. */
export function buildEnded({ notifyWindows, planning, logger }: BuildEndedDeps) {
  return (start: BuildStart, record: BuildRecord): void => {
    const { pageId, pipelineId } = start
    const notKept = (what: string) => (error: unknown) =>
      logger.warn(`Pipeline ${pipelineId}: ${what}: ${describeFailure(error)}`)
    notifyWindows(pipelineId)
    const wasJudged = record.tries.some(({ broken, unjudged }) => broken === undefined && !unjudged)
    if (!planning || record.take || record.change || !wasJudged) return

    const outcome = buildOutcomeOf(start, goodFirstTime(record))
    if (outcome)
      planning.noteBuildOutcome(pageId, outcome).catch(notKept('how the Build went was not kept online'))
    const unmet = outOfTriesUnmetOf(start, record)
    if (unmet) {
      planning
        .noteUnmet(pageId, unmet)
        .catch(notKept("the Build that ran out of tries was not kept on Vellora's list"))
    }
  }
}

function buildOutcomeOf({ pipelineId, postKind, start }: BuildStart, wasGoodFirstTime: boolean) {
  if (postKind === undefined || !isVersionStart(start)) return undefined
  return { pipelineId, wanted: postKind, start, goodFirstTime: wasGoodFirstTime }
}
