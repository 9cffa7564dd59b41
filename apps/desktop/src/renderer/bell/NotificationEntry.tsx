import { t } from '@vellora/records/core/words.ts'
import type { BellEntry } from '@vellora/records/notifications/bell-entries.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/Button.tsx'
import { classNames } from '../kit/class-names.ts'
import { Icon } from '../kit/Icon.tsx'

type NotificationEntryProps = {
  readonly entry: BellEntry
  readonly accepting: boolean
  readonly guide: string | undefined
  readonly onMarkRead: () => void
  readonly onAccept: () => void
  readonly onReconnect: () => void
}

export function NotificationEntry({
  entry,
  accepting,
  guide,
  onMarkRead,
  onAccept,
  onReconnect,
}: NotificationEntryProps) {
  const { title, text, unread, settledLine } = entry
  const actions = entry.actions.filter(({ id }) => id === 'accept' || (id === 'reconnect' && entry.channel))
  return (
    <div
      className={classNames('vl-note', unread && 'is-unread', settledLine !== null && 'note-done')}
      data-slide={entry.key}
      {...(guide && guideTarget(guide))}
    >
      {entry.kind === 'notification' && unread && (
        <button
          type="button"
          className="note-hit"
          aria-label={`${t('Mark read')}: ${title}. ${text}`}
          onClick={onMarkRead}
        />
      )}
      <span className="note-icon" data-tone={entry.tone}>
        <Icon name={entry.icon} size={16} />
      </span>
      <div className="note-body">
        <div className="note-head">
          <b className="vl-strong">{title}</b>
          <time className="vl-small vl-muted" dateTime={entry.at}>
            {entry.age}
          </time>
        </div>
        <p className="vl-small vl-muted">{text}</p>
        {settledLine && (
          <p className="note-settled vl-small vl-muted">
            <Icon name="check" size={13} />
            {settledLine}
          </p>
        )}
        {actions.map(({ id, name }) => (
          <Button
            key={id}
            size="sm"
            variant="primary"
            aria-busy={accepting}
            onClick={id === 'accept' ? onAccept : onReconnect}
          >
            {name}
          </Button>
        ))}
      </div>
    </div>
  )
}
