import type { ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from './Icon.tsx'
import { IconTile } from './IconTile.tsx'
import type { IconName } from './icons.ts'
import { Row, type RowProps } from './Row.tsx'

type SummaryRowProps = Omit<RowProps, 'as' | 'note' | 'children'> & {
  readonly icon?: IconName
  readonly summary?: ReactNode
  /** Shown in place of the summary. */
  readonly problem?: string | null
  readonly onOpen?: () => void
  /** Shown in place of the chevron; the row can then not be pressed. */
  readonly aside?: ReactNode
}

/** A setting in one line, which opens the side sheet where it is changed. */
export function SummaryRow({
  icon,
  mark,
  summary,
  problem,
  onOpen,
  aside,
  className,
  ...rest
}: SummaryRowProps) {
  const opens = onOpen !== undefined && !aside
  return (
    <Row
      {...(opens && { as: 'button', 'aria-haspopup': 'dialog', onClick: onOpen })}
      {...rest}
      className={classNames('vl-summary-row', className)}
      mark={mark ?? (icon && <IconTile icon={icon} iconSize={18} />)}
      note={problem ? <span className="vl-row-problem">{problem}</span> : summary}
    >
      {opens ? <Icon name="chevronRight" /> : aside}
    </Row>
  )
}
