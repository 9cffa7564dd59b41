import { type ComponentProps, type ReactNode, useId } from 'react'
import { classNames } from '../kit/class-names.ts'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import type { FailedRead } from '../shared/ReadProblem.tsx'
import './TabPieces.css'

/** A tab's column of groups. */
export function TabStack({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classNames('tab-stack', className)} />
}

type TabGroupProps = Omit<ComponentProps<'section'>, 'title'> & {
  readonly title: ReactNode
  readonly lead?: ReactNode
  /** At the end of the heading. */
  readonly action?: ReactNode
}

export function TabGroup({ title, lead, action, className, children, ...rest }: TabGroupProps) {
  const titleId = useId()
  return (
    <section aria-labelledby={titleId} {...rest} className={classNames('tab-group', className)}>
      <SectionHead size="card" title={title} titleId={titleId} lead={lead}>
        {action}
      </SectionHead>
      {children}
    </section>
  )
}

/** Draws nothing without a problem. */
export function ProblemLine({ children }: { readonly children: string | null | undefined }) {
  if (!children) return null
  return (
    <p role="alert" className="tab-problem vl-small">
      {children}
    </p>
  )
}

export function ReadFailed({ title, read }: { readonly title: string; readonly read: FailedRead }) {
  return <FailedBox title={title} message={read.message} onRetry={read.retryable ? read.reload : undefined} />
}
