/*
 * Lists the earlier chats, so that one can be opened or deleted. The list, the current chat and
 * any reply under way come from the control, and each ChatRow swaps itself for a question before
 * it deletes. Opening and deleting are disabled while a reply is written. Focus is moved by hand
 * at each swap, since the button that held it leaves the page.
 */
import type { AgentChatSummary } from '@vellora/records/agent/chat/agent-chat.ts'
import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { useEscape } from '../kit/focus/presses.ts'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { localTimeZone, shortDateInZone } from '../logic/dates.ts'
import type { AgentChatControl } from './agent-chat-control.ts'

type RowProps = {
  readonly chat: AgentChatSummary
  readonly isOpen: boolean
  readonly disabled: boolean
  readonly onOpen: () => void
  readonly onDelete: () => void
}

export function EarlierChats({
  control,
  onOpened,
}: {
  readonly control: AgentChatControl
  readonly onOpened: () => void
}) {
  // The control may have no state yet, and the defaults then give an empty list.
  const { chats = [], current, writing } = control.state ?? {}
  const list = useRef<HTMLElement>(null)
  return (
    <section ref={list} className="earlier-chats" tabIndex={-1}>
      {chats.length === 0 && <p className="vl-muted">{t('No earlier chats on this Computer.')}</p>}
      <ul aria-label={t('Earlier chats')}>
        {chats.map(chat => (
          <ChatRow
            key={chat.id}
            chat={chat}
            isOpen={chat.id === current?.id}
            disabled={writing !== undefined}
            onOpen={async () => {
              // The chat already open is not opened a second time. onOpened waits until the other
              // chat has been opened.
              if (chat.id !== current?.id) await control.open(chat.id)
              onOpened()
            }}
            onDelete={() => {
              // The pressed button goes away with its row, so the section takes the focus first.
              // Its tabIndex of -1 lets code focus it without making it a Tab stop.
              list.current?.focus()
              void control.remove(chat.id, chat.id === current?.id)
            }}
          />
        ))}
      </ul>
    </section>
  )
}

function ChatRow({ chat: { title, updatedAt }, isOpen, disabled, onOpen, onDelete }: RowProps) {
  // Undefined means never asked, which the effect below needs to tell from a question that was put
  // away.
  const [isAsking, setAsking] = useState<boolean>()
  // Held by Keep while the question shows and by the delete icon otherwise, so one effect serves
  // both ways.
  const focused = useRef<HTMLButtonElement>(null)
  useEscape(() => setAsking(false), isAsking === true)
  // Runs after the swap and before painting, when the ref already points at the new button. It
  // does nothing on first drawing, so a list that opens does not pull focus into its rows.
  useLayoutEffect(() => {
    if (isAsking !== undefined) takeLostFocus(focused.current)
  }, [isAsking])

  if (isAsking) {
    // onDelete comes first because it moves focus to the list before the question and its buttons
    // are taken away.
    const confirm = () => {
      onDelete()
      setAsking(false)
    }
    return (
      <li key="question" className="earlier-question vl-well">
        <p>
          {t('Delete “{title}” from this Computer?', { title })} {t("This can't be undone.")}
        </p>
        <Button variant="danger" size="sm" disabled={disabled} onClick={confirm}>
          {t('Delete')}
        </Button>
        <Button ref={focused} variant="ghost" size="sm" onClick={() => setAsking(false)}>
          {t('Keep')}
        </Button>
      </li>
    )
  }
  return (
    <li key="chat" className="earlier-chat">
      <button type="button" aria-current={isOpen} disabled={disabled} onClick={onOpen}>
        <b className="vl-truncate" dir="auto" title={title}>
          {title}
        </b>
        <span className="vl-small vl-muted vl-tabular">{changedWords(updatedAt)}</span>
      </button>
      <Button
        ref={focused}
        variant="ghost"
        size="sm"
        icon="x"
        aria-label={t('Delete {title}', { title })}
        title={t('Delete this chat')}
        disabled={disabled}
        onClick={() => setAsking(true)}
      />
    </li>
  )
}

function changedWords(at: string): string {
  // Now and zone are read once, so both days are compared by the same clock. Days count, not
  // hours: a chat changed at 23:50 and listed at 00:10 shows its date, not Today.
  const [now, zone] = [Date.now(), localTimeZone()]
  const { day, time } = clockInZone(at, zone)
  return `${day === clockInZone(now, zone).day ? t('Today') : shortDateInZone(at, now, zone)} ${time}`
}
