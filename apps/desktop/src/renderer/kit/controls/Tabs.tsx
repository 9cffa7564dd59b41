import { type ButtonHTMLAttributes, type HTMLAttributes, type ReactNode, useRef } from 'react'
import { classNames } from '../class-names.ts'
import { moveAmongTabs } from '../focus/move-focus.ts'
import { useTabMarker } from './use-tab-marker.ts'
import './Tabs.css'

export type Tab<Id> = {
  readonly id: Id
  readonly label: ReactNode
  readonly count?: number
  readonly attributes?: ButtonHTMLAttributes<HTMLButtonElement>
}

type TabsProps<Id> = Omit<HTMLAttributes<HTMLDivElement>, 'onSelect'> & {
  readonly label: string
  readonly tabs: readonly Tab<Id>[]
  readonly current: Id
  readonly onSelect: (id: Id) => void
  /** The id of the `TabPanel` that the tabs change. */
  readonly panelId?: string
}

/** Arrow keys move the focus among the tabs; Enter or Space selects one. */
export function Tabs<Id extends string>({
  label,
  tabs,
  current,
  onSelect,
  panelId,
  className,
  ...rest
}: TabsProps<Id>) {
  const list = useRef<HTMLDivElement>(null)
  useTabMarker(list, current)
  return (
    <div
      role="tablist"
      aria-label={label}
      onKeyDown={moveAmongTabs}
      {...rest}
      ref={list}
      className={classNames('vl-tabs vl-fades-across', className)}
    >
      {tabs.map(tab => (
        <button
          key={tab.id}
          id={panelId && `${panelId}-${tab.id}`}
          type="button"
          role="tab"
          tabIndex={tab.id === current ? 0 : -1}
          aria-selected={tab.id === current}
          aria-controls={panelId}
          onClick={({ currentTarget }) => {
            onSelect(tab.id)
            // At the edge of a narrow list it is cut off.
            currentTarget.scrollIntoView({ block: 'nearest', inline: 'nearest' })
          }}
          {...tab.attributes}
        >
          {tab.label} {tab.count !== undefined && <span className="vl-count">{tab.count}</span>}
        </button>
      ))}
    </div>
  )
}

type TabPanelProps = HTMLAttributes<HTMLDivElement> & { readonly id: string; readonly current: string }

export function TabPanel({ current, ...rest }: TabPanelProps) {
  return <div role="tabpanel" aria-labelledby={`${rest.id}-${current}`} {...rest} />
}
