import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from './Icon.tsx'
import type { IconName } from './icons.ts'
import type { Tone } from './tone.ts'
import './IconTile.css'

type IconTileProps = ComponentProps<'span'> & {
  /** Without it the tile holds its children. */
  readonly icon?: IconName
  readonly iconSize?: number
  readonly tone?: Tone
}

export function IconTile({ icon, iconSize = 20, tone, className, children, ...rest }: IconTileProps) {
  return (
    <span {...rest} className={classNames('vl-icon-tile', className)} data-tone={tone}>
      {icon ? <Icon name={icon} size={iconSize} /> : children}
    </span>
  )
}
