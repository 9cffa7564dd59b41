import type { ComponentProps } from 'react'
import { classNames } from './class-names.ts'
import { isDrawn } from './drawn.ts'
import { Icon } from './Icon.tsx'
import type { IconName } from './icon-paths.ts'
import './Button.css'

export type ButtonProps = ComponentProps<'button'> & {
  readonly variant?: 'primary' | 'secondary' | 'ghost' | 'danger' | 'inverse'
  readonly size?: 'sm' | 'md' | 'lg'
  readonly icon?: IconName
  readonly iconRight?: IconName
}

/** A button with an icon and no content needs an `aria-label`. */
export function Button({
  variant = 'secondary',
  size = 'md',
  icon,
  iconRight,
  className,
  type = 'button',
  children,
  ...rest
}: ButtonProps) {
  const iconSize = size === 'sm' ? 14 : 16
  const classes = classNames(
    'vl-btn',
    `vl-btn-${variant}`,
    size !== 'md' && `vl-btn-${size}`,
    icon && !isDrawn(children) && 'vl-btn-icon',
    className,
  )
  return (
    <button {...rest} type={type} className={classes}>
      {icon && <Icon name={icon} size={iconSize} />}
      {children}
      {iconRight && <Icon name={iconRight} size={iconSize} />}
    </button>
  )
}
