import type { AgentChatState } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { useEffect, useState } from 'react'
import { followPushed } from '../kit/follow-pushed.ts'

const TEXTS = new WeakMap<object, string>()

/** The keeper's state; `undefined` until it is read. */
export function useChatState(): AgentChatState | undefined {
  const [state, setState] = useState<AgentChatState>()
  useEffect(() => {
    const { state: read, onChange } = window.vellora.agentChat
    return followPushed({ read, onChange }, next => setState(last => withUnchangedKept(last, next)))
  }, [])
  return state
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
