import type { HTMLAttributes, KeyboardEvent, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import type { IconName } from '../display/icons.ts'
import { arrowMove } from './arrow-move.ts'
import './Segmented.css'

export type Segment<Id> = {
  readonly id: Id
  readonly label: string
  readonly icon?: IconName
  /** Any picture in the icon's place. */
  readonly mark?: ReactNode
  /** Only the icon or mark shows; the label is its name and tooltip. */
  readonly iconOnly?: boolean
  /** The label's language, when it is not the window's. */
  readonly lang?: string
  readonly disabled?: boolean
  readonly title?: string
}

/** What each kind of group calls its segments, and how it marks the chosen one. */
const SEGMENT_ROLES = {
  group: (chosen: boolean) => ({ 'aria-pressed': chosen }),
  radiogroup: (chosen: boolean) => ({ role: 'radio', 'aria-checked': chosen }),
  tablist: (chosen: boolean) => ({ role: 'tab', 'aria-selected': chosen }),
}

type SegmentedProps<Id> = Omit<HTMLAttributes<HTMLDivElement>, 'onChange'> & {
  readonly label: string
  readonly options: readonly Segment<Id>[]
  readonly value: Id | null | undefined
  readonly onChange: (id: Id) => void
  readonly role?: keyof typeof SEGMENT_ROLES
  readonly disabled?: boolean
  /** Being saved: it keeps the focus and takes no press. */
  readonly busy?: boolean
}

/**
 * Changes how the same thing shows. As a radio group or tab list it is one Tab stop. Arrow keys choose a tab, but only
 * reach a radio: a choice there may be saved at once, or start Vellora again.
 */
export function Segmented<Id extends string | number>({
  label,
  options,
  value,
  onChange,
  role = 'group',
  disabled,
  busy,
  className,
  ...rest
}: SegmentedProps<Id>) {
  const usable = options.filter(option => !option.disabled)
  const tabStop = usable.find(option => option.id === value) ?? usable[0]

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')]
    const focused = buttons.findIndex(button => button.matches(':focus'))
    const next = arrowMove(event.key, focused, buttons.length)
    if (next === undefined) return
    event.preventDefault()
    buttons[next]?.focus()
    if (role === 'tablist') buttons[next]?.click()
  }

  return (
    <div
      {...{ role, 'aria-label': label, onKeyDown: role === 'group' ? undefined : onKeyDown }}
      {...rest}
      className={classNames('vl-segmented', className)}
    >
      {options.map(option => (
        <button
          key={option.id}
          type="button"
          lang={option.lang}
          {...SEGMENT_ROLES[role](option.id === value)}
          data-chosen={option.id === value ? '' : undefined}
          tabIndex={role === 'group' || option === tabStop ? 0 : -1}
          disabled={disabled || option.disabled}
          aria-disabled={busy || undefined}
          aria-label={option.iconOnly ? option.label : undefined}
          title={option.iconOnly ? option.label : option.title}
          onClick={() => busy || onChange(option.id)}
        >
          {option.icon ? <Icon name={option.icon} size={14} /> : option.mark}
          {!option.iconOnly && option.label}
        </button>
      ))}
    </div>
  )
}
