import type { HandoffSetting } from '@vellora/records/footage/clip/handoff.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { HandoffLocal, HandoffMemory } from './handoff-memory.ts'
import type { HandoffSource } from './handoff-source.ts'

/** Reports about the handoff to the online service, each sent once. None of them rejects. */
export type HandoffNotes = {
  readonly folderMissing: (folder: string) => Promise<void>
  readonly folderBack: (folder: string) => Promise<void>
  readonly pipelineGone: (setting: HandoffSetting) => Promise<void>
  readonly pipelineReplaced: (folder: string) => Promise<void>
}

export function handoffNotes(
  source: Pick<HandoffSource, 'reportProblem'>,
  memory: HandoffMemory,
  failed: (line: string) => void,
): HandoffNotes {
  /** A note that did not arrive is not remembered, so a later check sends it again. */
  async function send(sending: Promise<void>, kept: Partial<HandoffLocal>, couldNot: string) {
    try {
      await sending
      await memory.keep(before => ({ ...before, ...kept }))
    } catch (error) {
      failed(`${couldNot}: ${describeFailure(error)}`)
    }
  }

  return {
    async folderMissing(folder) {
      if ((await memory.read()).missing === folder) return
      await send(
        source.reportProblem('missing', folder),
        { missing: folder },
        'Could not tell the online service the Handoff folder is not there',
      )
    },
    async folderBack(folder) {
      if ((await memory.read()).missing === null) return
      await send(
        source.reportProblem(null, folder, 'missing'),
        { missing: null },
        'Could not tell the online service the Handoff folder is there again',
      )
    },
    pipelineGone: ({ folder, pipelineId }) =>
      send(
        source.reportProblem('pipeline_gone', folder),
        { gone: pipelineId },
        'Could not tell the online service the Clip Pipeline is gone',
      ),
    async pipelineReplaced(folder) {
      if ((await memory.read()).gone === null) return
      await send(
        source.reportProblem(null, folder, 'pipeline_gone'),
        { gone: null },
        'Could not tell the online service the Clip Pipeline is no longer the one that is gone',
      )
    },
  }
}
