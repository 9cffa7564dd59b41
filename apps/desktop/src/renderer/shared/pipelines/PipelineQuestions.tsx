import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { Presence } from '../../kit/motion/Presence.tsx'
import { DeletePipelineDialog } from './DeletePipelineDialog.tsx'
import type { PipelineActions } from './pipeline-actions.ts'
import { ResumePipelineDialog } from './ResumePipelineDialog.tsx'

type PipelineQuestionsProps = {
  readonly pageId: string
  readonly entry: PipelineEntry
  readonly actions: PipelineActions
}

/** What a Pipeline's actions ask before they are carried out. */
export function PipelineQuestions({ pageId, entry, actions }: PipelineQuestionsProps) {
  return (
    <>
      <Presence>
        {actions.deletion.asking && <DeletePipelineDialog entry={entry} actions={actions} />}
      </Presence>
      <Presence>
        {actions.resuming.asking && <ResumePipelineDialog pageId={pageId} entry={entry} actions={actions} />}
      </Presence>
    </>
  )
}
