/*
 * Lays out the details card: a section labelled by its own heading, then the caller's parts, then
 * the actions. `DetailsPart` is the titled block that callers put inside it as children.
 */
import { type ReactNode, useId } from 'react'
import { RowList } from '../kit/display/Card.tsx'

type DetailsPaneProps = {
  readonly mark: ReactNode
  readonly name: string
  readonly line: string
  /**
   * A falsy value, such as the `false` of a condition that did not hold, leaves out the whole row,
   * wrapper included.
   */
  readonly actions: ReactNode
  readonly children: ReactNode
}

/** The card beside the list, for a Member or an Invitation. */
export function DetailsPane({ mark, name, line, actions, children }: DetailsPaneProps) {
  const nameId = useId()
  return (
    <RowList as="section" className="member-details" aria-labelledby={nameId}>
      <div className="member-head">
        {mark}
        <div>
          <h2 id={nameId} className="vl-title-3 vl-truncate" dir="auto" title={name}>
            {name}
          </h2>
          <p className="vl-small vl-muted">{line}</p>
        </div>
      </div>
      {children}
      {actions && <div className="member-actions">{actions}</div>}
    </RowList>
  )
}

export function DetailsPart({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <div className="member-part">
      <h3 className="vl-label">{title}</h3>
      {children}
    </div>
  )
}
