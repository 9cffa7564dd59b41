import { t } from '@vellora/records/core/words.ts'
import {
  MADE_FROM_NAMES,
  PIPELINE_MADE_FROM,
  type PipelineMadeFrom,
  STEPS_ALSO_CALLED,
} from '@vellora/records/pipelines/new-pipeline.ts'
import type { LookPick } from '@vellora/records/planning/card-look.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { Fragment, type ReactNode, useId } from 'react'
import { Chip } from '../../kit/controls/Chip.tsx'
import { ChoiceRow } from '../../kit/controls/ChoiceRow.tsx'
import { moveAmongRadios } from '../../kit/controls/radio-keys.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { IconTile } from '../../kit/display/IconTile.tsx'
import type { ShownToolRow, ToolGroup } from '../../logic/pipelines/recipe-tools.ts'
import { SourceLogo, ToolTile, tileOfRow } from '../../shared/tools/ToolTile.tsx'
import { inOrder } from '../in-order.tsx'
import { FadingWords } from '../MessageChips.tsx'
import { Unfold } from '../Unfold.tsx'

/** The one group of steps that folds. */
export type StepFold = { readonly title: string; readonly open: boolean; readonly onToggle: () => void }

export type LookPart = {
  readonly title: string
  readonly pick: string
  readonly line: string
  readonly choices: readonly { readonly id: LookPick; readonly label: string; readonly small: string }[]
  readonly chosen: LookPick
  readonly colours: readonly string[]
}

type StepToolRowsProps = {
  readonly rows: readonly ShownToolRow[]
  readonly onOpen?: (row: ShownToolRow) => void
  readonly note?: (row: ShownToolRow) => ReactNode
  readonly fold?: StepFold
}

type LookPartChoiceProps = {
  readonly part: LookPart
  readonly id: string
  readonly open: boolean
  readonly decided: boolean
  readonly disabled: boolean
  readonly onToggle: () => void
  readonly onPick: (id: LookPick) => void
}

const COLOURS_SHOWN = 3
const COSTS = {
  built_in: { style: 'built-in', word: () => t('Built in') },
  free: { style: 'free', word: () => t('Free') },
  on_plan: { style: 'paid', word: () => t('On your plan') },
  paid: { style: 'paid', word: () => t('Paid') },
}

export function MadeFromChoice({
  value,
  disabled,
  onPick,
}: {
  readonly value: PipelineMadeFrom
  readonly disabled: boolean
  readonly onPick: (value: PipelineMadeFrom) => void
}) {
  const id = useId()
  return (
    <div className="pcard-made">
      <p id={id} className="pcard-made-q vl-strong">
        {t('What are its Posts made from?')}
      </p>
      <div
        className="pcard-made-seg vl-segmented"
        role="radiogroup"
        aria-labelledby={id}
        aria-describedby={value === 'clips' ? `${id}-line` : undefined}
        aria-disabled={disabled}
        onKeyDown={moveAmongRadios}
      >
        {PIPELINE_MADE_FROM.map(choice => {
          const isChosen = choice === value
          return (
            <button
              key={choice}
              type="button"
              {...{ role: 'radio', 'aria-checked': isChosen }}
              data-chosen={isChosen ? '' : undefined}
              tabIndex={isChosen ? 0 : -1}
              onClick={() => disabled || isChosen || onPick(choice)}
            >
              {t(MADE_FROM_NAMES[choice])}
              {choice === 'recipe' && (
                <>
                  {' '}
                  <span className="vl-small vl-muted">{t(STEPS_ALSO_CALLED)}</span>
                </>
              )}
            </button>
          )
        })}
      </div>
      {value === 'clips' && (
        <p id={`${id}-line`} className="pcard-made-line vl-small vl-muted">
          {t('Each Clip that Snipwell hands over becomes a Post. There is nothing to build first.')}
        </p>
      )}
    </div>
  )
}

export function StepToolRows({ rows, onOpen, note, fold }: StepToolRowsProps) {
  return (
    <fieldset className="pcard-steps" aria-label={t('Steps and their tools')}>
      {rows.map((row, index) => {
        const { group } = row
        const ownFold = fold && group?.title === fold.title ? fold : undefined
        const isShut = ownFold?.open === false
        const starts = group?.title !== rows[index - 1]?.group?.title
        const ends = isShut || group?.title !== rows[index + 1]?.group?.title
        if (isShut && !starts) return null
        const under = note?.(row)
        return (
          <Fragment key={row.key}>
            {group && starts && <GroupHead group={group} fold={ownFold} />}
            {!isShut && <StepRow row={row} onOpen={onOpen} />}
            {under && <div className="pcard-step-note">{under}</div>}
            {ends && group?.costLine && (
              <p className="pcard-group-cost vl-small vl-muted">{t(group.costLine)}</p>
            )}
          </Fragment>
        )
      })}
    </fieldset>
  )
}

export function LookPartChoice({ part, id, open, decided, disabled, onToggle, onPick }: LookPartChoiceProps) {
  const { title, pick, line, choices, chosen } = part
  const colours = part.colours.slice(0, COLOURS_SHOWN)
  const isOpen = open && !decided
  const isOff = disabled || decided
  return (
    <div className="pcard-look-part" data-decided={decided ? '' : undefined}>
      <button
        type="button"
        className="pcard-part"
        aria-expanded={isOpen}
        aria-controls={id}
        disabled={isOff}
        onClick={onToggle}
      >
        <IconTile className="pcard-swatches">
          {chosen === 'video' && colours.length > 0 ? (
            <Stripes colours={colours} className="words-in" />
          ) : (
            <Icon key={chosen} name="sliders" size={22} className="words-in" />
          )}
        </IconTile>
        <span className="pcard-words">
          <b>{title}</b>
          <FadingWords className="vl-small vl-muted" words={pick} />
        </span>
        {!decided && <Icon name="chevronDown" className="chat-chevron" />}
      </button>
      <Unfold id={id} open={isOpen}>
        <div className="pcard-look-choices" role="radiogroup" aria-label={`${title}: ${line}`}>
          {choices.map(choice => (
            <ChoiceRow
              key={choice.id}
              className="pcard-look-choice"
              type="radio"
              name={id}
              title={choice.label}
              note={
                <>
                  {choice.small}
                  {choice.id === 'video' && <Stripes colours={colours} />}
                </>
              }
              checked={choice.id === chosen}
              disabled={isOff}
              onChange={() => onPick(choice.id)}
            />
          ))}
        </div>
      </Unfold>
    </div>
  )
}

function GroupHead({ group, fold }: { readonly group: ToolGroup; readonly fold: StepFold | undefined }) {
  const { title, note, summary = title, summaryMarks = [] } = group
  const words = (
    <>
      <b>{t(title)}</b>
      {(fold || note) && ` · ${t(note ?? '')}`}
    </>
  )
  if (!fold) return <p className="pcard-group vl-small vl-muted">{words}</p>
  return (
    <button
      type="button"
      className="pcard-group pcard-group-toggle vl-small vl-muted"
      aria-expanded={fold.open}
      onClick={fold.onToggle}
    >
      {fold.open ? (
        <span>{words}</span>
      ) : (
        <span>
          {t(summary)}
          {summaryMarks.length > 0 && ' · '}
          {summaryMarks.map(name => (
            <SourceLogo key={name} name={name} />
          ))}
        </span>
      )}
      <Icon name="chevronDown" size={14} className="chat-chevron" />
    </button>
  )
}

function StepRow({ row, onOpen }: Pick<StepToolRowsProps, 'onOpen'> & { readonly row: ShownToolRow }) {
  const { style, word } = COSTS[row.cost]
  const content = (
    <>
      <ToolTile tool={tileOfRow(row)} />
      <span>
        {stepName(row.name)} <span className="vl-muted">· {t(row.toolName)}</span>
      </span>
      <Chip className={`pcard-cost-${style}`}>{row.endWord ? t(row.endWord) : word()}</Chip>
    </>
  )
  return onOpen && row.tool ? (
    <button
      type="button"
      className="pcard-step pcard-step-open"
      aria-haspopup="dialog"
      onClick={() => onOpen(row)}
    >
      {content}
    </button>
  ) : (
    <div className="pcard-step">{content}</div>
  )
}

export function Stripes({
  colours,
  className = '',
}: {
  readonly colours: readonly string[]
  readonly className?: string
}) {
  return (
    <span className={`pcard-stripes ${className}`}>
      {inOrder(colours, colour => (
        <span style={{ backgroundColor: colour }} />
      ))}
    </span>
  )
}
