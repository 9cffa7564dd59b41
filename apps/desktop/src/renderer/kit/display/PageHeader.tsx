import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Button } from '../controls/Button.tsx'
import './PageHeader.css'

type HeadProps = Omit<ComponentProps<'div'>, 'title'> & {
  readonly title: ReactNode
  readonly titleId?: string
  readonly lead?: ReactNode
}

type PageHeaderProps = HeadProps & {
  /** The largest type, for a greeting. */
  readonly display?: boolean
  /** A toolbar or tabs follow, so the gap below is smaller. */
  readonly tight?: boolean
  readonly back?: { readonly label: string; readonly onPress: () => void }
}

/** A screen's title and lead. Its children stand at the end. */
export function PageHeader({
  title,
  titleId,
  lead,
  display,
  tight,
  back,
  className,
  children,
  ...rest
}: PageHeaderProps) {
  return (
    <div {...rest} className={classNames('vl-page-header', tight && 'is-tight', className)}>
      <div className="vl-head-words">
        {back && (
          <Button className="vl-back" variant="ghost" size="sm" icon="arrowLeft" onClick={back.onPress}>
            {back.label}
          </Button>
        )}
        <h1 id={titleId} className={display ? 'vl-display' : undefined}>
          {title}
        </h1>
        {lead && <div className="vl-head-lead">{lead}</div>}
      </div>
      {children}
    </div>
  )
}

const HEADING_CLASSES = { section: 'vl-title-2', card: 'vl-title-3', group: 'vl-label' } as const

type SectionHeadProps = HeadProps & {
  readonly size?: keyof typeof HEADING_CLASSES
  readonly as?: 'h2' | 'h3' | 'h4'
}

/** The heading of a section, a card or a group. Its children stand at the end. */
export function SectionHead({
  title,
  titleId,
  lead,
  size = 'section',
  as: Heading = 'h2',
  className,
  children,
  ...rest
}: SectionHeadProps) {
  return (
    <div {...rest} className={classNames('vl-section-head', className)}>
      <div className="vl-head-words">
        <Heading id={titleId} className={HEADING_CLASSES[size]}>
          {title}
        </Heading>
        {lead && <div className="vl-head-lead">{lead}</div>}
      </div>
      {children}
    </div>
  )
}

/** One row of small controls: the children at the start, `end` at the end. */
export function Toolbar({
  end,
  className,
  children,
  ...rest
}: ComponentProps<'div'> & { readonly end?: ReactNode }) {
  return (
    <div {...rest} className={classNames('vl-toolbar', className)}>
      {children}
      {end && <div className="vl-toolbar-end">{end}</div>}
    </div>
  )
}
