import { t } from '@vellora/records/core/words.ts'
import type { BellEntry } from '@vellora/records/notifications/bell-entries.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'

type NotificationEntryProps = {
  readonly entry: BellEntry
  readonly accepting: boolean
  readonly guide: string | undefined
  readonly onOpen: () => void
  readonly retrying: boolean
  readonly onRetry: () => void
  readonly onAccept: () => void
  readonly onReconnect: () => void
}

export function NotificationEntry({
  entry,
  accepting,
  guide,
  retrying,
  onOpen,
  onRetry,
  onAccept,
  onReconnect,
}: NotificationEntryProps) {
  const { title, text, unread, settledLine } = entry
  const hasPost = entry.postId !== null
  const offered = { accept: true, reconnect: entry.channel !== null, open: hasPost, retry: hasPost }
  const presses = { accept: onAccept, reconnect: onReconnect, open: onOpen, retry: onRetry }
  const actions = entry.actions.filter(({ id }) => offered[id])
  return (
    <div
      className={classNames('vl-note', unread && 'is-unread', settledLine !== null && 'note-done')}
      data-slide={entry.key}
      {...(guide && guideTarget(guide))}
    >
      {entry.kind === 'notification' && (unread || hasPost) && (
        <button
          type="button"
          className="note-hit"
          aria-label={`${hasPost ? t('Open') : t('Mark read')}: ${title}. ${text}`}
          aria-description={[unread && t('Unread'), settledLine].filter(Boolean).join(' · ') || undefined}
          onClick={onOpen}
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
        {actions.length > 0 && (
          <div className="note-buttons">
            {actions.map(({ id, name, primary }) => (
              <Button
                key={id}
                size="sm"
                variant={id === 'open' && !primary ? 'secondary' : 'primary'}
                aria-description={text}
                aria-busy={(id === 'accept' && accepting) || (id === 'retry' && retrying)}
                onClick={presses[id]}
              >
                {name}
              </Button>
            ))}
          </div>
        )}
      </div>
    </div>
  )
}
