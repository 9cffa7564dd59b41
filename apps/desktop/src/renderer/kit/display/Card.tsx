import type { ComponentProps, ElementType } from 'react'
import { classNames } from '../class-names.ts'

type CardProps = ComponentProps<'div'> & {
  readonly as?: ElementType
  readonly padded?: boolean
  /** Lifts under the pointer. */
  readonly pressable?: boolean
}

export function Card({ as: Element = 'div', padded = true, pressable, className, ...rest }: CardProps) {
  return (
    <Element
      {...rest}
      className={classNames(
        'vl-card',
        padded && 'vl-card-padded',
        pressable && 'vl-card-pressable',
        className,
      )}
    />
  )
}

/** One card of rows, with hairlines between them. */
export function RowList({ className, ...rest }: Omit<CardProps, 'padded' | 'pressable'>) {
  return <Card {...rest} padded={false} className={classNames('vl-rows', className)} />
}
