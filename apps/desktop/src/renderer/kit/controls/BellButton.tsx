import { t } from '@vellora/records/core/words.ts'
import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import './BellButton.css'

type BellButtonProps = Omit<ComponentProps<'button'>, 'children'> & {
  readonly unread?: number
  /** What the badge says; without it unread entries show as a dot. */
  readonly countLabel?: string
}

export function BellButton({ unread = 0, countLabel, className, type = 'button', ...rest }: BellButtonProps) {
  const hasUnread = unread > 0
  return (
    <button
      aria-label={hasUnread ? t('Notifications, {unread} unread', { unread }) : t('Notifications')}
      {...rest}
      type={type}
      className={classNames('vl-bell', hasUnread && 'has-unread', className)}
    >
      <Icon name="bell" size={20} />
      {hasUnread && countLabel && (
        <span className="vl-bell-count" dir="ltr" aria-hidden="true">
          {countLabel}
        </span>
      )}
      {hasUnread && !countLabel && <span className="vl-bell-dot" />}
    </button>
  )
}
