import { dirname } from 'node:path'
import {
  type AgentChat,
  closeOffUnanswered,
  mostRecentFirst,
} from '@vellora/records/agent/chat/agent-chat.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { spokenIn, tn } from '@vellora/records/core/words.ts'
import { type ChatShared, type Chats, showChat, unavailable } from './chat-state.ts'

const NOT_SAVED =
  'Vellora could not save this chat on this Computer. The disk may be full, or the folder in use by another program.'
const NOT_DELETED =
  'Vellora could not delete that chat from this Computer. Another program may have it open, so try again in a moment.'

/** Lists a person's chats and opens the latest. */
export async function loadChats(chats: Chats, userId: string): Promise<void> {
  const { deps, logged, unfinished } = chats.shared
  await readDefaults(chats.shared)
  // A turn that a sign-out stopped may still be saving to this person.
  await Promise.allSettled(unfinished)
  if (chats.hasEnded) return
  const listed = await deps.store.list(userId).catch(logged('Could not list the chats: '))
  if (chats.hasEnded) return
  const summaries = listed?.chats ?? []
  const [latest] = mostRecentFirst(summaries)
  const chat =
    latest && (await readChat(chats, userId, latest.id).catch(logged('Could not read the latest chat: ')))
  chats.summaries = summaries
  chats.damaged = damagedWords(listed?.damaged ?? [])
  chats.phase = 'ready'
  if (chat) showChat(chats, chat)
  else chats.publish()
}

export async function readDefaults(shared: ChatShared): Promise<void> {
  const unread = shared.logged('Could not read the Model and effort kept for new chats: ')
  shared.defaults = (await shared.deps.aiDefaults.defaults().catch(unread)) ?? shared.defaults
}

export async function openChat(chats: Chats, chatId: unknown): Promise<void> {
  const { userId, current, summaries } = chats
  if (!isRecordId(chatId) || userId === undefined || unavailable(chats)) return
  chats.opening = chatId
  if (current?.id === chatId || !summaries.some(({ id }) => id === chatId)) return
  try {
    const chat = await readChat(chats, userId, chatId)
    if (unavailable(chats) || chats.opening !== chatId) return
    if (!chat) return forget(chats, chatId)
    showChat(chats, chat)
  } catch (error) {
    chats.shared.logged('Could not read a chat: ')(error)
  }
}

export async function removeChat(chats: Chats, chatId: unknown): Promise<void> {
  const { userId, shared } = chats
  if (!isRecordId(chatId) || userId === undefined || unavailable(chats)) return
  try {
    await shared.deps.store.remove(userId, chatId)
    chats.deleteProblem = undefined
    if (chats.keepProblem?.chatId === chatId) chats.keepProblem = undefined
    forget(chats, chatId)
  } catch (error) {
    shared.logged('Could not delete a chat: ')(error)
    chats.deleteProblem = withCode(NOT_DELETED, error)
    chats.publish()
  }
}

/** Never fails: a chat that could not be saved shows as the state's `saveProblem`. */
export async function saveChat(chats: Chats, chat: AgentChat): Promise<void> {
  const { userId, shared } = chats
  if (userId === undefined) return
  try {
    await shared.deps.store.write(userId, chat)
    chats.keepProblem = undefined
    chats.damaged = undefined
  } catch (error) {
    shared.logged('Could not keep a chat: ')(error)
    chats.keepProblem = { chatId: chat.id, words: withCode(NOT_SAVED, error) }
  }
  chats.publish()
}

export async function showAndSave(chats: Chats, chat: AgentChat): Promise<void> {
  showChat(chats, chat)
  await saveChat(chats, chat)
}

/** Changes a chat that may have been closed, or deleted, while the caller waited. */
export async function amendChat(
  chats: Chats,
  chatId: string,
  amend: (chat: AgentChat) => AgentChat,
): Promise<void> {
  const { userId, current, hasEnded } = chats
  if (!hasEnded && current?.id === chatId) return showAndSave(chats, amend(current))
  const stored = userId === undefined ? undefined : await chats.shared.deps.store.read(userId, chatId)
  if (stored) await saveChat(chats, amend(stored))
}

async function readChat(chats: Chats, userId: string, chatId: string): Promise<AgentChat | undefined> {
  const { deps, language, stamp } = chats.shared
  const stored = await deps.store.read(userId, chatId)
  if (!stored) return undefined
  const chat = spokenIn(language, () => closeOffUnanswered(stored, stamp()))
  if (chat !== stored) await saveChat(chats, chat)
  return chat
}

function damagedWords(files: readonly string[]): Wording | undefined {
  const [first] = files
  if (first === undefined) return undefined
  return sentenceBy(() =>
    tn(
      files.length,
      "One of your chats was damaged and can't be opened. Its file was set aside as {file}. If you have a backup of it, copy that into the same folder and start Vellora again.",
      "{count} of your chats were damaged and can't be opened. Their files were set aside in {folder}. If you have a backup of them, copy that into the same folder and start Vellora again.",
      { file: first, folder: dirname(first) },
    ),
  )
}

function forget(chats: Chats, chatId: string): void {
  chats.summaries = chats.summaries.filter(({ id }) => id !== chatId)
  if (chats.current?.id === chatId) chats.current = undefined
  chats.publish()
}

function withCode(wording: Wording, error: unknown): Wording {
  const { code } = fieldsOf(error)
  return typeof code === 'string' ? sentence('{0} ({1})', { 0: asSentence(wording), 1: code }) : wording
}
