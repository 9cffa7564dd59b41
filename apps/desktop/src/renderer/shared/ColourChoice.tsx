import { t } from '@vellora/records/core/words.ts'
import { PAGE_COLOURS, samePageColour } from '@vellora/records/people/page-settings.ts'
import { useId } from 'react'
import { FieldNote } from '../kit/controls/Field.tsx'
import { moveAmongRadios } from '../kit/controls/radio-keys.ts'
import { Icon } from '../kit/display/Icon.tsx'
import './ColourChoice.css'

type ColourChoiceProps = {
  readonly colours?: readonly { readonly name: string; readonly colour: string }[]
  readonly value: string
  readonly hint?: string
  readonly onChange: (colour: string) => void
}

/** Chooses a Page's colour. */
export function ColourChoice({ colours = PAGE_COLOURS, value, hint, onChange }: ColourChoiceProps) {
  const id = useId()
  return (
    <div className="vl-field" role="radiogroup" aria-labelledby={id} onKeyDown={moveAmongRadios}>
      <span id={id} className="vl-field-label">
        {t('Colour')}
      </span>
      <div className="colour-choice">
        {colours.map(({ name, colour }) => (
          <label key={colour} title={t(name)} style={{ '--pc': colour }}>
            <input
              type="radio"
              name={id}
              aria-label={t(name)}
              checked={samePageColour(colour, value)}
              onChange={() => onChange(colour)}
            />
            <Icon name="check" size={14} strokeWidth={3} />
          </label>
        ))}
      </div>
      <FieldNote id={`${id}-note`} hint={hint} />
    </div>
  )
}
