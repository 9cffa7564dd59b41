import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import type { IconName } from '../display/icons.ts'
import { TONE_ICONS, type Tone } from '../display/tone.ts'
import './Chip.css'

type ChipProps = ComponentProps<'span'> & {
  readonly icon?: IconName
  /** White on a dark plate, to lie on a picture. */
  readonly onPicture?: boolean
}

/** A fact in a word or two. A state is a `Badge`. */
export function Chip({ icon, onPicture, className, children, ...rest }: ChipProps) {
  return (
    <span {...rest} className={classNames('vl-chip', onPicture && 'is-on-picture', className)}>
      {icon && <Icon name={icon} size={13} />}
      {children}
    </span>
  )
}

export type BadgeProps = ComponentProps<'span'> & {
  readonly tone: Tone
  /** Without its dot, for a picture or a table row. */
  readonly small?: boolean
}

export function Badge({ tone, small, className, ...rest }: BadgeProps) {
  return (
    <span
      {...rest}
      className={classNames('vl-badge', `vl-badge-${tone}`, small && 'vl-badge-sm', className)}
    />
  )
}

/** Decoration beside the state's name. */
export function StateDot({ tone }: { readonly tone: Tone }) {
  return <span aria-hidden="true" className="vl-dot" data-tone={tone} />
}

/** A state where there is no room for its name: told by its shape as well as its colour. */
export function StateMark({ tone, label }: { readonly tone: Tone; readonly label: string }) {
  return (
    <span role="img" aria-label={label} title={label} className="vl-state-mark" data-tone={tone}>
      <Icon name={TONE_ICONS[tone]} size={14} strokeWidth={2.25} />
    </span>
  )
}

type ToggleChipProps = ComponentProps<'button'> & {
  readonly pressed: boolean
  readonly icon?: IconName
  readonly count?: ReactNode
}

export function ToggleChip({ pressed, icon, count, className, children, ...rest }: ToggleChipProps) {
  const state = rest.role ? { 'aria-checked': pressed } : { 'aria-pressed': pressed }
  return (
    <button
      type="button"
      {...state}
      {...rest}
      className={classNames('vl-toggle-chip', pressed && 'is-on', className)}
    >
      {icon && <Icon name={icon} size={14} />}
      {children} {count !== undefined && <b className="vl-tabular">{count}</b>}
    </button>
  )
}
