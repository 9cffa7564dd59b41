import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'
import './Switch.css'

type SwitchProps = Omit<ComponentProps<'button'>, 'onChange' | 'children'> & {
  readonly on: boolean
  readonly label: string
  /** Being saved: it keeps the focus and takes no press. */
  readonly busy?: boolean
  /** On, but something outside Vellora still holds it back. */
  readonly waiting?: boolean
  readonly onChange: (on: boolean) => void
}

export function Switch({ on, label, busy, waiting, onChange, className, ...rest }: SwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      aria-label={label}
      aria-checked={on}
      aria-disabled={busy || undefined}
      aria-busy={busy || undefined}
      {...rest}
      className={classNames('vl-switch', waiting && 'is-waiting', className)}
      onClick={() => busy || onChange(!on)}
    />
  )
}
