import { type ReactNode, useEffect, useId, useLayoutEffect, useRef } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { isDrawn } from '../../kit/motion/drawn.ts'

type StepCardProps = {
  readonly step: { readonly id: string; readonly tool: string }
  readonly title: string
  /** The shown part's place among the step's parts. */
  readonly count?: string
  readonly part?: string
  readonly className?: string
  readonly approved?: boolean
  readonly actions?: ReactNode
  readonly children?: ReactNode
}

export function StepCard({
  step,
  title,
  count,
  part,
  className,
  approved,
  actions,
  children,
}: StepCardProps) {
  const id = useId()
  return (
    <section
      className={classNames('mk-card vl-card', className)}
      data-step={step.id}
      data-part={part}
      aria-labelledby={id}
    >
      <div className="mk-card-h" {...guideTarget('manual-making.card')}>
        <h2 id={id} className="vl-title-3" tabIndex={-1} data-card-title="">
          {title}
        </h2>
        <span className="mk-grow" />
        {count && <span className="mk-count">{count}</span>}
        <span className="mk-tool">{step.tool}</span>
      </div>
      {isDrawn(children) && <div className="mk-card-b">{children}</div>}
      {isDrawn(actions) && <div className="mk-card-a">{actions}</div>}
      {approved && <StepApprovedStamp />}
    </section>
  )
}

/** For a button that goes when it is pressed, and would take the keyboard's place with it. */
export function focusCardTitle(): void {
  document.querySelector<HTMLElement>('.mk [data-card-title]')?.focus({ preventScroll: true })
}

/** Drawn in the middle of what is in view of its card, which may be taller than the window. */
export function StepApprovedStamp() {
  const stamp = useRef<SVGSVGElement>(null)
  useLayoutEffect(() => {
    const card = stamp.current?.parentElement?.getBoundingClientRect()
    const column = stamp.current?.closest('.mkb-main')?.getBoundingClientRect()
    if (!card || !column) return
    const middle = (Math.max(card.top, column.top) + Math.min(card.bottom, column.bottom)) / 2
    stamp.current?.style.setProperty('top', `${middle - card.top}px`)
  }, [])
  return (
    <svg ref={stamp} className="mk-stamp" viewBox="0 0 24 24" aria-hidden="true">
      <path className="mk-check" d="M7 12.5l3.5 3.5 6.5-7.5" pathLength={1} />
    </svg>
  )
}

type AgentLineProps = {
  readonly line: string
  /** A new key is a new card, which comes into view and takes the focus. */
  readonly focusKey: string
  /** For a card that comes by itself, while the Member does something else. */
  readonly isNews?: boolean
  /** The card grows once it is read, and comes into view again. */
  readonly isReading?: boolean
  readonly children: ReactNode
}

export function AgentLine(props: AgentLineProps) {
  return <ArrivingLine key={props.focusKey} {...props} />
}

function ArrivingLine({ line, focusKey, isNews, isReading, children }: AgentLineProps) {
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => {
    element.current?.scrollIntoView({ block: 'nearest' })
  }, [isReading])
  useEffect(() => {
    // Not out of a dialog, nor out of a picker that the Member is using.
    if (document.activeElement?.closest('select, .guide, .vl-dialog')) return
    element.current?.querySelector<HTMLElement>('[data-card-title]')?.focus({ preventScroll: true })
  }, [])
  return (
    <div ref={element} className="mk-ai vl-arrive" data-focus={focusKey}>
      <span className="mk-avatar" {...guideTarget('manual-making.agent')}>
        <Icon name="sparkles" />
      </span>
      <div className="mk-says">
        <p role={isNews ? 'status' : undefined}>{line}</p>
        {children}
      </div>
    </div>
  )
}
