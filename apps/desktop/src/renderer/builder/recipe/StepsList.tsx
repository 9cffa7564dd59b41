import { AI_ACCOUNTS, AI_EFFORTS, AI_MODELS, whyStepsAreOff } from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { classNames } from '../../kit/class-names.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Field } from '../../kit/controls/Field.tsx'
import { PickGroup } from '../../kit/controls/PickGroup.tsx'
import { IconTile } from '../../kit/display/IconTile.tsx'
import type { IconName } from '../../kit/display/icons.ts'
import {
  CLIP_LENGTHS,
  type RecipeStepIcon,
  type RecipeStepRow,
  type StepTuning,
} from '../../logic/pipelines/recipe-steps.ts'
import { StepChip } from './StepChip.tsx'
import { WebsiteStepEdit } from './WebsiteStepEdit.tsx'
import './StepsList.css'

export type StepsListProps = {
  readonly rows: readonly RecipeStepRow[]
  readonly pipelineId: string
  readonly openId: string | null
  readonly editable: boolean
  readonly onOpen: (stepId: string | null) => void
  readonly onChange: (stepId: string, change: StepTuning) => void
}

type StepEditProps = {
  readonly row: RecipeStepRow
  readonly editable: boolean
  readonly onChange: (change: StepTuning) => void
}

type Choice = { readonly id: string | null; readonly name: string }

const DOES_MAX = 200
const DEFAULT_CHOICE: Choice = { id: null, name: 'Default' }
const ICONS: Readonly<Record<RecipeStepIcon, IconName>> = {
  check: 'checkCircle',
  write: 'write',
  image: 'image',
  music: 'music',
  voice: 'voice',
  video: 'video',
  text: 'captions',
  step: 'wrench',
}

/** Every step of a Recipe, the tunable ones with their edits. */
export function StepsList({ rows, pipelineId, openId, editable, onOpen, onChange }: StepsListProps) {
  return (
    <ol className="steps-list vl-card vl-rows" aria-label={t('Steps')}>
      {rows.map(row => {
        const isOpen = row.id === openId
        const name = stepName(row.name)
        const edit = { row, editable, onChange: (change: StepTuning) => onChange(row.id, change) }
        return (
          <li key={row.id}>
            <div
              className={classNames('step-row vl-row', isOpen && 'is-open')}
              {...(row.number === 1 && guideTarget('builder.recipe'))}
            >
              <span className="step-number" aria-hidden="true">
                {row.number}
              </span>
              <IconTile icon={ICONS[row.icon]} />
              <span className="vl-row-words">
                <b>{name}</b>
                <StepDescription row={row} />
              </span>
              <StepChip chip={row.chip} />
              <span className="step-row-end">
                {row.tunable ? (
                  <Button
                    variant="ghost"
                    size="sm"
                    aria-expanded={isOpen}
                    aria-label={isOpen ? t('Done with {name}', { name }) : t('Edit {name}', { name })}
                    onClick={() => onOpen(isOpen ? null : row.id)}
                  >
                    {isOpen ? t('Done', { sense: 'editing' }) : t('Edit')}
                  </Button>
                ) : (
                  <span className="vl-small vl-muted">{t('Fixed')}</span>
                )}
              </span>
            </div>
            {isOpen && (
              <div className="step-edit">
                {row.address === null ? (
                  <StepEdit {...edit} />
                ) : (
                  <WebsiteStepEdit {...edit} pipelineId={pipelineId} />
                )}
              </div>
            )}
          </li>
        )
      })}
    </ol>
  )
}

export function StepEdit({ row, editable, onChange }: StepEditProps) {
  const [typed, setTyped] = useState('')
  const { clipSeconds } = row
  // As typed, with a space at its end, until the Recipe says something else.
  const does = typed.trim() === (row.does ?? '') ? typed : t(row.does ?? '')
  const clipChoices = CLIP_LENGTHS.map(seconds => ({
    id: String(seconds),
    name: t('About {seconds} s', { seconds }),
  }))

  return (
    <>
      <Field
        multiline
        label={t('What it does')}
        rows={1}
        dir="auto"
        maxLength={DOES_MAX}
        disabled={!editable}
        value={does}
        onKeyDown={event => event.key === 'Enter' && event.preventDefault()}
        onChange={event => {
          const words = event.currentTarget.value.replace(/\s*[\r\n]+\s*/g, ' ')
          setTyped(words)
          onChange({ does: words })
        }}
      />
      {clipSeconds !== undefined && (
        <>
          <PickGroup
            label={t('Clip length')}
            held={clipSeconds === null ? null : String(clipSeconds)}
            choices={[DEFAULT_CHOICE, ...clipChoices]}
            editable={editable}
            onPick={id => onChange({ clipSeconds: id === null ? null : Number(id) })}
          />
          <p className="vl-small vl-muted">
            {t(
              'Each Post is a part of the song, cut where its lines (or the parts its lyrics name) start and end, so it is close to this length, not exactly it.',
            )}
          </p>
        </>
      )}
      <PickGroup
        label={t('Model')}
        held={row.model}
        choices={choicesOf(AI_MODELS, row.model)}
        editable={editable}
        onPick={model => onChange({ model })}
      />
      <PickGroup
        label={t('Effort')}
        held={row.effort}
        choices={choicesOf(AI_EFFORTS, row.effort)}
        editable={editable}
        onPick={effort => onChange({ effort })}
      />
      <p className="vl-small vl-muted">
        {t(
          "Tool: AI Account, on the Maker's own account. Default is the Model and effort this Pipeline uses for the AI Account, which Autonomy and credits sets.",
        )}
      </p>
    </>
  )
}

function StepDescription({ row: { does, setting } }: { readonly row: RecipeStepRow }) {
  if (!does && !setting) return null
  return (
    <span className="vl-row-note">
      {does && <bdi>{t(does)}</bdi>}
      {does && setting && ' · '}
      {setting && <b>{setting}</b>}
    </span>
  )
}

/** The default, what the accounts that make steps offer, and the step's own when it is none of them. */
function choicesOf(offers: typeof AI_EFFORTS, current: string | null): readonly Choice[] {
  const offered = AI_ACCOUNTS.filter(account => !whyStepsAreOff(account)).flatMap(account => offers[account])
  const all = [DEFAULT_CHOICE, ...offered, ...(current === null ? [] : [{ id: current, name: current }])]
  return all.filter((choice, index) => all.findIndex(({ id }) => id === choice.id) === index)
}
