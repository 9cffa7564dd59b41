import type { AgentChat, AgentReply } from '@vellora/records/agent/chat/agent-chat.ts'
import type { CardAnswer, ChatAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { BUILD_AGAIN_WORDS } from '@vellora/records/planning/build-again.ts'
import { buildCostOkOf } from '@vellora/records/planning/build-terms.ts'
import { helpUnmetOf } from '@vellora/records/planning/unmet-requests.ts'
import { type Chats, refused, unavailable } from './chat-state.ts'
import { amendChat } from './stored-chats.ts'
import { isPersons } from './unmet-notes.ts'

const TEAM_NOT_TOLD = 'Vellora could not tell its team just now. Try again in a moment.'

/** The "Build again" button under an answer. It works once. */
export async function buildAgain(chats: Chats, messageId: unknown): Promise<CardAnswer> {
  const { current: chat, shared } = chats
  const { deps, now, translated, logged } = shared
  const refusal = unavailable(chats)
  if (refusal) return refusal
  const message = replyIn(chat, messageId)
  const offer = message?.buildAgain
  if (!chat || !offer) return refused('That is not in this chat.')
  if (offer.startedAt) return refused('It is being built again already.')

  const costOk = buildCostOkOf(offer.terms, now())
  const hasStarted = await deps.rebuild
    ?.start(offer.pipelineId, offer.change, costOk)
    .catch(logged('Could not build a Pipeline again: '))
  if (!hasStarted) return refused(translated(BUILD_AGAIN_WORDS.gone))
  await amendChat(
    chats,
    chat.id,
    withReply(message.id, reply => ({ ...reply, buildAgain: { ...offer, startedAt: costOk.at } })),
  ).catch(logged('Could not read a chat: '))
  return { ok: true, kind: 'building', name: offer.name }
}

/** Sends Vellora's team the message that asked for something Vellora cannot do. */
export async function tellTeam(chats: Chats, messageId: unknown, index: unknown): Promise<ChatAnswer> {
  const { current: chat, shared } = chats
  const { deps, logged } = shared
  const refusal = unavailable(chats)
  if (refusal) return refusal
  const message = replyIn(chat, messageId)
  const line = typeof index === 'number' ? message?.shown?.[index] : undefined
  if (!chat || !message || line?.kind !== 'refusal' || line.why !== 'unknown') {
    return refused('That line is not in this chat.')
  }
  if (line.told) return { ok: true }

  const asked = chat.messages.slice(0, chat.messages.indexOf(message)).findLast(isPersons)
  const wish = asked && helpUnmetOf(asked.text)
  const unsent = logged("Could not keep a wish for Tavik's list: ")
  const isSent = wish && (await deps.helpUnmet?.(wish).then(() => true, unsent))
  if (!isSent) return refused(TEAM_NOT_TOLD)
  const markReported = (reply: AgentReply): AgentReply => ({
    ...reply,
    shown: reply.shown?.map((block, place) => (place === index ? { ...line, told: true } : block)),
  })
  await amendChat(chats, chat.id, withReply(message.id, markReported)).catch(
    logged('Could not mark a wish told in its chat: '),
  )
  return { ok: true }
}

function replyIn(chat: AgentChat | undefined, messageId: unknown): AgentReply | undefined {
  const message = chat?.messages.find(({ id }) => id === messageId)
  return message?.role === 'agent' ? message : undefined
}

function withReply(messageId: string, change: (reply: AgentReply) => AgentReply) {
  return (chat: AgentChat): AgentChat => ({
    ...chat,
    messages: chat.messages.map(message =>
      message.id === messageId && message.role === 'agent' ? change(message) : message,
    ),
  })
}
