import { t } from '@vellora/records/core/words.ts'
import { useId } from 'react'
import { classNames } from '../class-names.ts'
import { ToggleChip } from './Chip.tsx'
import './Field.css'

type PickGroupProps<Id extends string | null> = {
  readonly label: string
  /** The id of the current choice. */
  readonly held: Id | null
  /** Names are in English. The id `null` is the default choice. */
  readonly choices: readonly { readonly id: Id; readonly name: string }[]
  readonly editable: boolean
  readonly onPick: (id: Id) => void
  readonly className?: string
}

/** A labelled row of buttons for one setting. */
export function PickGroup<Id extends string | null>({
  label,
  held,
  choices,
  editable,
  onPick,
  className,
}: PickGroupProps<Id>) {
  const labelId = useId()
  return (
    <div className={classNames('vl-field', className)}>
      <span id={labelId} className="vl-field-label">
        {label}
      </span>
      <fieldset className="vl-chips" aria-labelledby={labelId}>
        {choices.map(({ id, name }) => (
          <ToggleChip key={id ?? ''} pressed={id === held} disabled={!editable} onClick={() => onPick(id)}>
            {t(name)}
          </ToggleChip>
        ))}
      </fieldset>
    </div>
  )
}
