import type { AgentChatState } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { useState } from 'react'

type LogState = Pick<AgentChatState, 'current' | 'writing'>

/** What the log knows of the open chat beyond what is kept. */
export type ChatLogMemory = {
  readonly chatId?: string
  /** Messages from this index on arrive with an animation. */
  readonly openedCount: number
  readonly isStreaming: boolean
  /** The messages whose words were written out live. They never arrive a second time. */
  readonly streamedIds: readonly string[]
  /** The words of the reply under way when its first change card came. */
  readonly before?: string
  /** By message id: the words each streamed reply had when its first change card came. */
  readonly beforeOf: ReadonlyMap<string, string>
}

export const NO_MEMORY: ChatLogMemory = {
  openedCount: 0,
  isStreaming: false,
  streamedIds: [],
  beforeOf: new Map(),
}

export function useChatLogMemory(state: LogState | undefined): ChatLogMemory {
  const [last, setLast] = useState(NO_MEMORY)
  const memory = remembered(last, state ?? {})
  if (memory !== last) setLast(memory)
  return memory
}

/** Returns `last` itself when there is nothing new to remember. */
export function remembered(last: ChatLogMemory, state: LogState): ChatLogMemory {
  const { current, writing } = state
  if (current?.id !== last.chatId) {
    const openedCount = last.chatId === undefined ? 0 : (current?.messages.length ?? 0)
    return remembered({ ...NO_MEMORY, chatId: current?.id, openedCount }, state)
  }
  if (writing) {
    const before = last.before ?? (writing.changes?.length ? writing.text : undefined)
    return last.isStreaming && before === last.before ? last : { ...last, isStreaming: true, before }
  }
  if (!last.isStreaming) return last
  const { before, ...rest } = last
  const streamedId = current?.messages.at(-1)?.id ?? ''
  const beforeOf = before === undefined ? last.beforeOf : new Map(last.beforeOf).set(streamedId, before)
  return { ...rest, isStreaming: false, streamedIds: [...last.streamedIds, streamedId], beforeOf }
}

/** The `shown` start of a reply's words, cut where its change cards stand. No line is cut in two. */
export function splitAtCards(
  words: string,
  before: string | undefined,
  shown = words,
): { readonly above: string; readonly under: string } {
  if (before === undefined) return { above: shown, under: '' }
  const place = cardsPlace(words, before.trim())
  return { above: shown.slice(0, place).trimEnd(), under: shown.slice(place).trimStart() }
}

function cardsPlace(words: string, before: string): number {
  const start = words.indexOf(before)
  // The kept reply may leave out what was said before a tool was called.
  if (before === '' || start === -1) return 0
  const lineEnd = words.indexOf('\n', start + before.length)
  return lineEnd === -1 ? words.length : lineEnd
}
