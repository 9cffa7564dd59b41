import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import '../display/Row.css'
import './ChoiceRow.css'

type TickProps = Omit<ComponentProps<'input'>, 'type' | 'onChange' | 'title'> & {
  readonly type?: 'checkbox' | 'radio'
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
}

/** A tick box or a radio, labelled by its children or by an `aria-label`. */
export function TickBox({ className, children, ...input }: TickProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: Tick holds the input
    <label className={classNames('vl-tick-box', className)}>
      <Tick {...input} />
      {children && <span>{children}</span>}
    </label>
  )
}

type ChoiceRowProps = TickProps & {
  readonly mark?: ReactNode
  readonly title: ReactNode
  readonly note?: ReactNode
}

/** One choice of several, as a framed row: a radio unless `type` says otherwise. Its children stand at the end. */
export function ChoiceRow({
  type = 'radio',
  mark,
  title,
  note,
  className,
  children,
  ...input
}: ChoiceRowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: Tick holds the input
    <label className={classNames('vl-choice-row', className)}>
      <Tick {...input} type={type} />
      {mark}
      <span className="vl-row-words">
        <b>{title}</b> {note && <span className="vl-row-note">{note}</span>}
      </span>
      {children}
    </label>
  )
}

function Tick({ type = 'checkbox', onChange, ...input }: TickProps) {
  return (
    <span className="vl-tick">
      <input {...input} type={type} onChange={event => onChange(event.currentTarget.checked)} />
      {type === 'checkbox' && <Icon name="check" size={12} strokeWidth={3.5} />}
    </span>
  )
}
