import { t } from '@vellora/records/core/words.ts'
import { PIPELINE_STATE_NAMES } from '@vellora/records/pipelines/pipelines-list.ts'
import type { RecipeSource } from '@vellora/records/pipelines/recipe/recipe-start.ts'
import { exampleName } from '@vellora/records/recipes/examples.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { PipelinePageTile } from './PipelinePageTile.tsx'

type RecipeSourceTileProps = {
  readonly source: RecipeSource
  readonly chosen: boolean
  readonly onPick: () => void
}

/** A Pipeline whose Recipe can be copied. */
export function RecipeSourceTile({ source, chosen, onPick }: RecipeSourceTileProps) {
  const { name, pageName, state, example, builtFresh } = source
  return (
    <button type="button" className="recipe-pick recipe-source" aria-pressed={chosen} onClick={onPick}>
      <PipelinePageTile pipeline={source} />
      <span className="vl-row-words">
        <b className="vl-truncate" dir="auto" title={name}>
          {name}
        </b>{' '}
        <span className="vl-row-note">
          {t('{pageName} · {state} · {outcome}', {
            pageName,
            state: t(PIPELINE_STATE_NAMES[state]),
            outcome: builtFresh ? t('A Recipe of its own') : exampleName(example),
          })}
        </span>
      </span>
      {chosen && <Icon name="check" size={16} />}
    </button>
  )
}
