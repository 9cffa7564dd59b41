import { t } from '@vellora/records/core/words.ts'
import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Button } from '../controls/Button.tsx'
import { isDrawn } from '../motion/drawn.ts'
import { useSkeleton } from '../motion/use-skeleton.ts'
import { IconTile } from './IconTile.tsx'
import type { IconName } from './icons.ts'
import { Spinner } from './Progress.tsx'
import type { Tone } from './tone.ts'
import './StateBoxes.css'

type EmptyBoxProps = Omit<ComponentProps<'div'>, 'title'> & {
  readonly icon?: IconName
  readonly tone?: Tone
  readonly title: ReactNode
  readonly text?: ReactNode
}

/** Stands in the place of content that is not there. Its child is its one button. */
export function EmptyBox({ icon, tone, title, text, className, children, ...rest }: EmptyBoxProps) {
  return (
    <div {...rest} className={classNames('vl-empty vl-dashed', className)}>
      {icon && <IconTile icon={icon} tone={tone} />}
      <b className="vl-title-3">{title}</b>
      {text && <p>{text}</p>}
      {isDrawn(children) && <div className="vl-empty-buttons">{children}</div>}
    </div>
  )
}

type FailedBoxProps = Omit<EmptyBoxProps, 'icon' | 'tone' | 'text'> & {
  readonly message?: ReactNode
  readonly onRetry?: () => void
}

/** Stands in the place of content that could not be read. */
export function FailedBox({ message, onRetry, children, ...rest }: FailedBoxProps) {
  return (
    <EmptyBox role="alert" {...rest} icon="alert" tone="failed" text={message}>
      {onRetry && (
        <Button size="sm" onClick={onRetry}>
          {t('Try again')}
        </Button>
      )}
      {children}
    </EmptyBox>
  )
}

/** Words such as "Opening…", which show only once the wait has become noticeable. */
export function LoadingLine({ className, children, ...rest }: ComponentProps<'p'>) {
  const { shown } = useSkeleton(true)
  return (
    <p role="status" {...rest} className={classNames('vl-loading-line', className)}>
      {shown && <Spinner />}
      {shown && children}
    </p>
  )
}
