import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, useId } from 'react'
import { TEXT_SWATCHES } from '../../logic/pipelines/colours.ts'
import { ColourPicker } from './ColourPicker.tsx'
import '../../kit/controls/Chip.css'
import './LookChoices.css'

type ColourSwatchesProps = {
  readonly title: string
  /** `null` is the look's own colour. */
  readonly current: string | null
  readonly editable: boolean
  readonly note?: string | false
  readonly onPick: (colour: string | null) => void
}

export function ColourSwatches({ title, current, editable, note, onPick }: ColourSwatchesProps) {
  const group = useId()
  const swatches = [{ name: "The look's own", colour: null }, ...TEXT_SWATCHES]
  const isOwn = swatches.every(({ colour }) => colour !== current)
  return (
    <fieldset disabled={!editable}>
      <legend className="vl-field-label">{title}</legend>
      <div className="swatches">
        {swatches.map(({ name, colour }) => (
          <label
            key={name}
            className="swatch look-radio"
            title={t(name)}
            style={{ background: colour ?? undefined }}
          >
            <input
              type="radio"
              name={group}
              aria-label={t(name)}
              checked={colour === current}
              onChange={() => onPick(colour)}
            />
            {colour === null && <span aria-hidden="true">Aa</span>}
          </label>
        ))}
        <ColourPicker colour={isOwn ? current : null} editable={editable} onPick={onPick} />
      </div>
      {note && <p className="vl-small vl-muted">{note}</p>}
    </fieldset>
  )
}

type ChoiceChipsProps<Id> = {
  readonly title: string
  readonly lead?: string
  /** The names are English texts for `t`. A choice with a sample is drawn as a tile. */
  readonly choices: readonly { readonly id: Id; readonly name: string; readonly sample?: ReactNode }[]
  readonly current: Id
  readonly editable: boolean
  readonly onPick: (id: Id) => void
  readonly titleHidden?: boolean
}

export function ChoiceChips<Id extends string>({
  title,
  lead,
  choices,
  current,
  editable,
  onPick,
  titleHidden,
}: ChoiceChipsProps<Id>) {
  const group = useId()
  return (
    <section aria-labelledby={group}>
      <h3 id={group} className={titleHidden ? 'vl-unseen' : 'vl-field-label'}>
        {title} {lead && <span className="vl-small vl-muted">{lead}</span>}
      </h3>
      <div className="choice-chips vl-chips" role="radiogroup" aria-label={title}>
        {choices.map(({ id, name, sample }) => (
          <label
            key={id}
            className={id === current ? 'vl-toggle-chip look-radio is-on' : 'vl-toggle-chip look-radio'}
          >
            <input
              type="radio"
              name={group}
              checked={id === current}
              disabled={!editable}
              onChange={() => onPick(id)}
            />
            {sample}
            {t(name)}
          </label>
        ))}
      </div>
    </section>
  )
}
