import { type ReactNode, useId, useState } from 'react'
import { Icon } from '../../kit/display/Icon.tsx'
import type { IconName } from '../../kit/display/icons.ts'

type FoldProps = {
  readonly icon: IconName
  readonly title: string
  readonly startsOpen?: boolean
  readonly children: ReactNode
}

export function Fold({ icon, title, startsOpen = false, children }: FoldProps) {
  const [isOpen, setOpen] = useState(startsOpen)
  const id = useId()
  return (
    <div className="ps-fold">
      <button
        type="button"
        className="ps-row-button"
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={() => setOpen(!isOpen)}
      >
        <Icon name={icon} />
        <b className="ps-grows">{title}</b>
        <Icon name={isOpen ? 'chevronUp' : 'chevronDown'} />
      </button>
      <div id={id} className="ps-stack">
        {isOpen && children}
      </div>
    </div>
  )
}
