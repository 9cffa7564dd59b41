import type { AgentChatState } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { useEffect, useSyncExternalStore } from 'react'
import { followPushed } from '../kit/state/follow-pushed.ts'
import { createStore } from '../kit/state/store.ts'

const TEXTS = new WeakMap<object, string>()

// Followed on while the panel is closed, so that it opens on the chat at once. A sign-out pushes an empty state.
const store = createStore<{ readonly state?: AgentChatState }>({})
let isFollowing = false

/** The keeper's state; `undefined` until it is read. */
export function useChatState(): AgentChatState | undefined {
  useEffect(follow, [])
  return useSyncExternalStore(store.subscribe, store.get).state
}

/** Whether the Member is in the middle of a chat, or that is not known yet. */
export function useChatInUse(): boolean {
  useEffect(follow, [])
  return useSyncExternalStore(store.subscribe, () => isInUse(store.get().state))
}

function isInUse(state: AgentChatState | undefined): boolean {
  if (state?.phase !== 'ready' || state.writing) return true
  const { current, planning } = state
  return current ? Date.now() - Date.parse(current.updatedAt) < DAY_MS : planning !== undefined
}

function follow() {
  if (isFollowing) return
  isFollowing = true
  const { state: read, onChange } = window.vellora.agentChat
  followPushed({ read, onChange }, next => store.set({ state: withUnchangedKept(store.get().state, next) }))
}

/** Every push brings the whole chat as new objects. Keeping the equal old ones spares React drawing them again. */
export function withUnchangedKept(last: AgentChatState | undefined, next: AgentChatState): AgentChatState {
  if (!last?.current || next.current?.id !== last.current.id) return next
  const old = last.current.messages
  const messages = next.current.messages.map((message, index) => unlessChanged(old[index], message))
  const isSame = messages.length === old.length && messages.every((message, index) => message === old[index])
  return { ...next, current: { ...next.current, messages: isSame ? old : messages } }
}

function unlessChanged<Value extends object>(old: Value | undefined, next: Value): Value {
  return old && textOf(old) === textOf(next) ? old : next
}

function textOf(value: object): string {
  const text = TEXTS.get(value) ?? JSON.stringify(value)
  TEXTS.set(value, text)
  return text
}
