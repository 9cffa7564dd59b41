/*
 * Draws one filter of the Calendar as a button that opens a group of tick boxes. It keeps no
 * choice of its own: the caller passes in what is chosen and receives a whole new list after each
 * tick. While something is chosen, the button shows how many and the menu ends with a way to clear
 * it.
 */
import { t } from '@vellora/records/core/words.ts'
import type { ReactNode } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Badge } from '../kit/controls/Chip.tsx'
import { TickBox } from '../kit/controls/ChoiceRow.tsx'
import type { Tone } from '../kit/display/tone.ts'
import { Popover } from '../kit/layers/Popover.tsx'

export type FilterOption<Value> = {
  readonly value: Value
  readonly name: string
  readonly mark?: ReactNode
  /**
   * With a tone the name is drawn as a badge; without one it is plain text that may be cut off,
   * with the full name in its title.
   */
  readonly tone?: Tone
}

type MenuProps<Value> = {
  readonly label: string
  readonly options: readonly FilterOption<Value>[]
  readonly chosen: readonly Value[]
  /**
   * Gets a new array and leaves the old one untouched. From "a, b", ticking c gives "a, b, c" and
   * unticking a gives "b".
   */
  readonly onChange: (chosen: readonly Value[]) => void
}

export function CalendarFilterMenu<Value extends string>({
  label,
  options,
  chosen,
  onChange,
}: MenuProps<Value>) {
  const isOn = chosen.length > 0
  const button = {
    ...guideTarget('calendar.filters'),
    className: classNames('cal-filter', isOn && 'is-on'),
    children: (
      <>
        {label} {isOn && <span className="vl-count">{chosen.length}</span>}
      </>
    ),
  }
  return (
    <Popover role="group" className="cal-filter-menu" label={label} button={button}>
      {options.length === 0 && <p className="vl-muted">{t('Nothing to choose yet.')}</p>}
      {options.map(({ value, name, mark, tone }) => (
        <TickBox
          key={value}
          checked={chosen.includes(value)}
          onChange={on => onChange(on ? [...chosen, value] : chosen.filter(each => each !== value))}
        >
          {mark}
          {tone ? (
            <Badge tone={tone}>{name}</Badge>
          ) : (
            <bdi className="vl-truncate" title={name}>
              {name}
            </bdi>
          )}
        </TickBox>
      ))}
      {isOn && (
        <>
          <hr />
          <button
            type="button"
            className="vl-popover-item"
            onClick={({ currentTarget }) => {
              // This empties the choice and so removes the button that has the focus, which is why
              // the focus is moved to the first button of the area.
              onChange([])
              // It goes, and the menu stays open.
              currentTarget.closest('.vl-popover-area')?.querySelector('button')?.focus()
            }}
          >
            {t('Clear')}
          </button>
        </>
      )}
    </Popover>
  )
}
