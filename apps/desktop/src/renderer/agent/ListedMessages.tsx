/*
 * Draws the listed messages of a chat from the newest batch back, and works out what each needs to
 * know about its neighbours. useDrawnFrom holds the index of the first message drawn and moves it
 * towards 0 as the reader nears the top. The chat's memory tells which messages were there when it
 * opened and which were written out live, and that decides what arrives with motion.
 */
import type { AgentMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import { t } from '@vellora/records/core/words.ts'
import { memo, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { chatChoiceStates, formatAnswered } from '../logic/agent/agent.ts'
import type { ChatActions } from './agent-chat-control.ts'
import { ChatMessage } from './ChatMessage.tsx'
import type { ChatLogMemory } from './chat-log-memory.ts'

type ListedMessagesProps = {
  readonly messages: readonly AgentMessage[]
  /** How many are listed: a last one that is still being written out is not. */
  readonly count: number
  /**
   * Outlives what the messages themselves record: which replies were streamed, and the words
   * before their cards.
   */
  readonly memory: ChatLogMemory
  /** The chats are ready, and no reply runs. */
  readonly isIdle: boolean
  readonly actions: ChatActions
}

/** How many messages are drawn at a time, from the newest back, so that a long chat opens as fast as a short one. */
const BATCH = 12
/**
 * The button counts as in view this far outside the log, so the next batch is drawn before the
 * reader gets to it.
 */
const DRAW_AHEAD = '400px'

export const ListedMessages = memo(({ messages, count, memory, isIdle, actions }: ListedMessagesProps) => {
  const { from, start, earlier, drawEarlier } = useDrawnFrom(count)
  const choiceStates = chatChoiceStates(messages)
  return (
    <>
      {from > 0 && (
        <Button ref={earlier} className="chat-earlier" variant="ghost" size="sm" onClick={drawEarlier}>
          {t('Show earlier messages')}
        </Button>
      )}
      {messages.slice(from, count).map((message, place) => {
        // The place within the slice is turned back into the index in messages, which the choice
        // states and Formats go by. With from 28, place 0 is message 28.
        const index = from + place
        // Looked up in messages, not in the slice, so a reply still being written past count also
        // counts as next and closes the message before it.
        const next = messages[index + 1]
        const streamed = wasWrittenOut(message, memory)
        // Earlier batches must not play the arrival motion: of 40 messages start is 28, so message
        // 20 appears without it when drawn later. A person's message asks for the Format at index
        // - 1, the reply it answers.
        return (
          <ChatMessage
            key={message.id}
            message={message}
            actions={actions}
            arrives={index >= Math.max(start, memory.openedCount) && !streamed}
            streamed={streamed}
            before={
              memory.beforeOf.get(message.id) ?? (message.role === 'agent' ? message.beforeCards : undefined)
            }
            open={!next && isIdle}
            isLast={!next}
            answers={next?.role === 'person' ? next.picks : undefined}
            choiceState={choiceStates.get(index)}
            format={formatAnswered(messages, message.role === 'person' ? index - 1 : index)}
          />
        )
      })}
    </>
  )
})

/**
 * A failed reply does not count even if its id is listed, so its notice arrives as a whole.
 */
function wasWrittenOut(message: AgentMessage, { streamedIds }: ChatLogMemory): boolean {
  return message.role === 'agent' && !message.problem && streamedIds.includes(message.id)
}

/** Draws another batch whenever the top of the log comes near, and keeps what is read in its place. */
function useDrawnFrom(count: number) {
  // Fixed at the first drawing, so new messages do not push older ones out. A count of 40 gives
  // 28; a count of 5 gives 0.
  const [start] = useState(Math.max(0, count - BATCH))
  const [from, setFrom] = useState(start)
  const earlier = useRef<HTMLButtonElement>(null)
  const kept = useRef<{ readonly log: Element; readonly belowTop: number }>(undefined)

  function drawEarlier() {
    // The button must be a direct child of the scrolling log, here and for the observer below.
    const log = earlier.current?.parentElement
    // The distance to the bottom is kept, since messages added above do not change it. At height
    // 1000 and scroll 50 it is 950; if the log grows to 1800, the effect scrolls to 850.
    kept.current = log ? { log, belowTop: log.scrollHeight - log.scrollTop } : undefined
    setFrom(Math.max(0, from - BATCH))
  }

  // Runs before painting, so the jump is not seen. kept is cleared so that it serves one batch
  // only.
  useLayoutEffect(() => {
    const { log, belowTop = 0 } = kept.current ?? {}
    kept.current = undefined
    log?.scrollTo({ top: log.scrollHeight - belowTop, behavior: 'instant' })
  }, [from])

  // A new observer is made after each batch because it reports once at the start. If the button is
  // still near, that report draws the next batch, until from is 0 and the button is gone.
  useEffect(() => {
    const button = earlier.current
    if (!button) return
    const watch = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && button.click(), {
      root: button.parentElement,
      rootMargin: DRAW_AHEAD,
    })
    watch.observe(button)
    return () => watch.disconnect()
  }, [from])

  return { from, start, earlier, drawEarlier }
}
