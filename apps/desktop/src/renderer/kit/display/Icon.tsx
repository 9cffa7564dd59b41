import { memo } from 'react'
import { classNames } from '../class-names.ts'
import { ICONS, type IconName, MIRRORED_ICONS } from './icons.ts'
import './Icon.css'

type IconProps = {
  readonly name: IconName
  readonly size?: number
  readonly strokeWidth?: number
  /** What the icon says to a screen reader; without it the icon is decoration. */
  readonly label?: string
  readonly className?: string
}

export type FirstRunIconName = 'at' | 'mail' | 'mailOpen' | 'lock' | 'external' | 'arrowRight'

export const Icon = memo(({ name, size = 16, strokeWidth, label, className }: IconProps) => {
  const Drawing = ICONS[name]
  return (
    <Drawing
      role={label && 'img'}
      aria-label={label}
      aria-hidden={!label || undefined}
      className={classNames('vl-icon', className)}
      data-along={MIRRORED_ICONS.has(name) ? '' : undefined}
      size={size}
      strokeWidth={strokeWidth}
    />
  )
})

export function FirstRunIcon({ name, size }: { readonly name: FirstRunIconName; readonly size?: number }) {
  return <Icon name={name} size={size} strokeWidth={2} />
}
