import type { ElementType, HTMLAttributes, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import './Row.css'

export type RowProps = Omit<HTMLAttributes<HTMLElement>, 'title'> & {
  /** With 'button' the whole row can be pressed. */
  readonly as?: ElementType
  /** An icon tile, an avatar or a thumbnail, at the start. */
  readonly mark?: ReactNode
  readonly title: ReactNode
  readonly titleId?: string
  readonly note?: ReactNode
}

/** A title over a note. Its children stand at the end. */
export function Row({
  as: Element = 'div',
  mark,
  title,
  titleId,
  note,
  className,
  children,
  ...rest
}: RowProps) {
  return (
    <Element
      type={Element === 'button' ? 'button' : undefined}
      {...rest}
      className={classNames('vl-row', className)}
    >
      {mark}
      <span className="vl-row-words">
        <b id={titleId}>{title}</b> {note && <span className="vl-row-note">{note}</span>}
      </span>
      {children}
    </Element>
  )
}
