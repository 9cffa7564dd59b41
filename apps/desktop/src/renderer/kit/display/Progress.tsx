import { clamp } from '@vellora/records/core/clamp.ts'
import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'
import type { Tone } from './tone.ts'
import './Progress.css'

type ProgressBarProps = ComponentProps<'span'> & {
  /** From 0 to 100; `null` while it is not known. */
  readonly percent: number | null
  /** The bar's name; without it the bar is decoration beside a number. */
  readonly label?: string
  /** The figure in words, for screen readers. */
  readonly words?: string
  readonly tone?: Tone
}

export function ProgressBar({ percent, label, words, tone, className, ...rest }: ProgressBarProps) {
  const shown = percent === null ? undefined : clamp(percent, 0, 100)
  const naming = label
    ? {
        role: 'progressbar',
        'aria-label': label,
        'aria-valuemin': 0,
        'aria-valuemax': 100,
        'aria-valuenow': shown,
        'aria-valuetext': words,
      }
    : { 'aria-hidden': true }
  return (
    <span
      {...naming}
      {...rest}
      className={classNames('vl-progress', percent === null && 'is-unknown', className)}
      data-tone={tone}
    >
      <span style={{ width: `${shown ?? 100}%` }} />
    </span>
  )
}

/** Stands only beside words that say what is under way. */
export function Spinner({ className }: { readonly className?: string }) {
  return <span className={classNames('vl-spinner', className)} aria-hidden="true" />
}
