import { t } from '@vellora/records/core/words.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { useRef } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'
import { isolated } from '../../logic/members.ts'
import { deleteQuestionWords } from '../../logic/pipelines/trial-words.ts'
import { useSignedInUser } from '../frame/frame-context.ts'
import type { PipelineActions } from './pipeline-actions.ts'

type DeletePipelineDialogProps = { readonly entry: PipelineEntry; readonly actions: PipelineActions }

export function DeletePipelineDialog({ entry, actions: { running, deletion } }: DeletePipelineDialogProps) {
  const keepButton = useRef<HTMLButtonElement>(null)
  const viewer = useSignedInUser().username
  const { state, lateApprovals = 0 } = entry
  const busy = running === 'delete'
  const pipelineName = isolated(entry.name)
  const postsAhead = entry.posts.filter(
    ({ deleted, out, state }) => !deleted && !out && state !== 'publishing',
  ).length
  const [title, confirm] =
    state === 'draft'
      ? [t('Delete the draft {pipelineName}?', { pipelineName }), t('Delete draft')]
      : [t('Delete {pipelineName}?', { pipelineName }), t('Delete Pipeline')]
  return (
    <Dialog
      title={title}
      saysBody
      problem={deletion.problem}
      busy={busy}
      initialFocus={keepButton}
      onClose={deletion.keep}
      foot={
        <>
          <Button ref={keepButton} variant="ghost" disabled={busy} onClick={deletion.keep}>
            {t('Keep it')}
          </Button>
          <Button variant="danger" disabled={busy} onClick={deletion.confirm}>
            {busy ? t('Deleting…') : confirm}
          </Button>
        </>
      }
    >
      {deleteQuestionWords({ ...entry, postsAhead: postsAhead + lateApprovals, viewer }).map(sentence => (
        <p key={sentence} className="vl-muted">
          {sentence}
        </p>
      ))}
    </Dialog>
  )
}
