import { referenceVideoLeftBehind } from '@vellora/records/planning/reference/reference-video.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { ReferenceVideoStore } from './reference-video-store.ts'

type Sweep = {
  readonly store: Pick<ReferenceVideoStore, 'all' | 'discard'>
  /** Whether a Pipeline's Build was accepted. */
  readonly accepted: (pipelineId: string) => Promise<boolean>
  readonly now?: number
  readonly logger?: WarningLog
}

/** Deletes the videos that no chat or Build will come back for, and says how many. */
export async function sweepLeftBehind({ store, accepted, now = Date.now(), logger }: Sweep): Promise<number> {
  let deleted = 0
  for (const { id, droppedAt, pipelineId } of await store.all()) {
    const isAccepted = pipelineId !== undefined && (await accepted(pipelineId).catch(() => false))
    if (!referenceVideoLeftBehind({ droppedAt, pipelineId, accepted: isAccepted, now })) continue
    try {
      await store.discard(id)
      deleted += 1
    } catch (error) {
      createWarnings(logger).warn(`A video left behind (${id}) was not deleted: ${describeFailure(error)}`)
    }
  }
  return deleted
}
