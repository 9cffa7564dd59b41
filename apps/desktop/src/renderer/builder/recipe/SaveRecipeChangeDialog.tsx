import { t } from '@vellora/records/core/words.ts'
import type { PipelineOnPage } from '@vellora/records/pipelines/pipeline-on-page.ts'
import { PIPELINE_STATE_NAMES } from '@vellora/records/pipelines/pipelines-list.ts'
import { ALSO_APPLY_MAX } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { ChoiceRow } from '../../kit/controls/ChoiceRow.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'
import { FilledText } from '../../shared/FilledText.tsx'
import { PipelinePageTile } from './PipelinePageTile.tsx'
import './SaveRecipeChangeDialog.css'

type SaveRecipeChangeDialogProps = {
  readonly pipelineName: string
  readonly relatives: readonly PipelineOnPage[]
  readonly ticked: readonly string[]
  readonly saving: boolean
  readonly onToggle: (pipelineId: string) => void
  readonly onCancel: () => void
  readonly onSave: () => void
}

/** Asks which other Pipelines of the same kind get the same change. */
export function SaveRecipeChangeDialog({
  pipelineName,
  relatives,
  ticked,
  saving,
  onToggle,
  onCancel,
  onSave,
}: SaveRecipeChangeDialogProps) {
  return (
    <Dialog
      wide
      title={t('Save the Recipe change')}
      text={
        <FilledText
          text={t(
            "It applies to {pipelineName}'s new Posts. These Pipelines make the same kind of Post. Also apply to…",
          )}
          places={{ pipelineName: <bdi>{pipelineName}</bdi> }}
        />
      }
      busy={saving}
      onClose={onCancel}
      foot={
        <>
          <Button variant="ghost" disabled={saving} onClick={onCancel}>
            {t('Cancel')}
          </Button>
          <Button variant="primary" disabled={saving} onClick={onSave}>
            {ticked.length > 0 ? t('Save to {count} Pipelines', { count: ticked.length + 1 }) : t('Save')}
          </Button>
        </>
      }
    >
      <fieldset className="recipe-relatives" aria-label={t('Also apply to')}>
        {relatives.map(relative => {
          const { id, name, pageName, state } = relative
          const isTicked = ticked.includes(id)
          return (
            <ChoiceRow
              key={id}
              type="checkbox"
              mark={<PipelinePageTile pipeline={relative} />}
              title={<bdi>{name}</bdi>}
              note={
                <>
                  <bdi>{pageName}</bdi> · {t(PIPELINE_STATE_NAMES[state])}
                </>
              }
              checked={isTicked}
              disabled={saving || (!isTicked && ticked.length >= ALSO_APPLY_MAX)}
              onChange={() => onToggle(id)}
            />
          )
        })}
      </fieldset>
      <p className="vl-small vl-muted">
        {t('They get what you changed, and keep the rest of their own Recipe.')}{' '}
        {t('Pipelines on Pages where you are a Viewer are not listed.')}
        {relatives.length > ALSO_APPLY_MAX && ` ${t('You can tick up to {most}.', { most: ALSO_APPLY_MAX })}`}
      </p>
    </Dialog>
  )
}
