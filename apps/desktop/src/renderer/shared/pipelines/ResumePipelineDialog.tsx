import { entryWords } from '@vellora/records/actions/action-list.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'
import { useRead } from '../../kit/state/use-read.ts'
import { isolated } from '../../logic/members.ts'
import { standingOkOf } from '../../logic/pipelines/autopilot.ts'
import { PIPELINES_CHANGED } from '../change-notices.ts'
import type { PipelineActions } from './pipeline-actions.ts'
import { StandingSpends } from './StandingSpends.tsx'

type ResumePipelineDialogProps = {
  readonly pageId: string
  readonly entry: PipelineEntry
  readonly actions: PipelineActions
}

/** The question before a Pipeline spends a colleague's money again. */
export function ResumePipelineDialog({ pageId, entry, actions }: ResumePipelineDialogProps) {
  const { running, resuming } = actions
  const settings = useRead(
    () => window.vellora.pipelineSettings.read(pageId, entry.id),
    `${pageId}/${entry.id}`,
    { refreshOnFocus: true, refreshOn: PIPELINES_CHANGED },
  )
  const { button, leave } = entryWords('resume_pipeline')
  const standing = settings.phase === 'ready' ? standingOkOf(settings.value) : undefined
  const busy = running === 'resume'
  return (
    <Dialog
      title={t('Resume {pipelineName}?', { pipelineName: isolated(entry.name) })}
      text={t('It makes Posts again for its next Slots.')}
      saysBody
      busy={busy}
      onClose={resuming.leave}
      onSubmit={() => resuming.confirm(standing)}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={resuming.leave}>
            {leave}
          </Button>
          <Button type="submit" variant="primary" disabled={busy || settings.phase !== 'ready'}>
            {button}
          </Button>
        </>
      }
    >
      {settings.phase === 'loading' && <LoadingLine>{t('Opening the settings…')}</LoadingLine>}
      {settings.phase === 'failed' && <Notice tone="failed">{settings.message}</Notice>}
      {standing && <StandingSpends standing={standing} />}
    </Dialog>
  )
}
