import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from './Icon.tsx'
import type { IconName } from './icons.ts'
import type { Tone } from './tone.ts'
import './Notice.css'

type NoticeProps = ComponentProps<'div'> & {
  readonly tone?: Tone
  readonly icon?: IconName
  /** Bold, before the children. */
  readonly lead?: ReactNode
  /** One small button. */
  readonly action?: ReactNode
}

const TONE_ICONS: Readonly<Partial<Record<Tone, IconName>>> = {
  failed: 'alert',
  cost: 'coin',
  waiting: 'clock',
  approved: 'checkCircle',
  published: 'checkCircle',
}

/** A sentence in a state's colours, above what it speaks of. A failed one is an alert. */
export function Notice({ tone = 'neutral', icon, lead, action, className, children, ...rest }: NoticeProps) {
  return (
    <div
      role={tone === 'failed' ? 'alert' : undefined}
      {...rest}
      className={classNames('vl-notice', className)}
      data-tone={tone}
    >
      <Icon name={icon ?? TONE_ICONS[tone] ?? 'info'} />
      <div className="vl-notice-words">
        {lead && <b>{lead} </b>}
        {children}
      </div>
      {action}
    </div>
  )
}
