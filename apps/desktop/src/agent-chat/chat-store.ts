import { mkdir, readdir, readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import {
  type AgentChat,
  type AgentChatSummary,
  agentChatSummary,
} from '@vellora/records/agent/chat/agent-chat.ts'
import { parseAgentChat } from '@vellora/records/agent/chat/agent-chat-file.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { hasCode } from '../base/error-code.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { setAside, withoutBom } from '../files/json-file.ts'
import { discard, moveOver, remove } from '../files/move-and-remove.ts'
import { whenUnlocked } from '../files/when-unlocked.ts'
import { writeAndSync } from '../files/write-atomically.ts'
import { describeFailure } from '../session/describe-failure.ts'

/** Each person's chats, one JSON file a chat. */
export type ChatStore = {
  /** Unsorted. A damaged chat is set aside, and named in `damaged` by its new file, once. */
  readonly list: (userId: string) => Promise<ListedChats>
  /** `undefined` for a missing or damaged file. */
  readonly read: (userId: string, chatId: string) => Promise<AgentChat | undefined>
  readonly write: (userId: string, chat: AgentChat) => Promise<void>
  readonly remove: (userId: string, chatId: string) => Promise<void>
}

export type ListedChats = {
  readonly chats: readonly AgentChatSummary[]
  readonly damaged: readonly string[]
}

const EXTENSION = '.json'
/** A fixed name, so that deleting a chat also deletes what a crash left of it. */
const PART = '.part'
const LOCKED_WAITS_MS = [40, 80, 120, 160, 200]

export function createChatStore(root: string, logger?: WarningLog): ChatStore {
  const { warn } = createWarnings(logger)
  const lastTasks = new Map<string, Promise<unknown>>()

  function folderOf(userId: string): string {
    if (!isRecordId(userId)) throw new Error("That is not a Member of Vellora's.")
    return join(root, userId)
  }

  /** Runs one task at a time on a chat's file. */
  async function onFile<Result>(userId: string, chatId: string, task: (file: string) => Promise<Result>) {
    const folder = folderOf(userId)
    if (!isRecordId(chatId)) throw new Error("That is not a chat of Vellora's.")
    const file = join(folder, chatId + EXTENSION)
    const mine = (lastTasks.get(file) ?? Promise.resolve()).then(() => task(file))
    const ended = mine.catch(() => {})
    lastTasks.set(file, ended)
    await ended
    if (lastTasks.get(file) === ended) lastTasks.delete(file)
    return mine
  }

  const read = (userId: string, chatId: string, onDamaged?: (file: string, text: string) => void) =>
    onFile(userId, chatId, async file => {
      const text = await whenUnlocked(() => readFile(file, 'utf8'), LOCKED_WAITS_MS).catch(unlessMissing)
      return text === undefined ? undefined : chatIn(text, chatId, warn, () => onDamaged?.(file, text))
    })

  async function list(userId: string) {
    const damaged: string[] = []
    const onDamaged = (file: string, text: string) =>
      setAside(file, text, (line, aside) => {
        warn(line)
        if (aside !== undefined) damaged.push(aside)
      })
    const names = (await readdir(folderOf(userId)).catch(unlessMissing)) ?? []
    const chats = await Promise.all(
      names
        .filter(name => name.endsWith(EXTENSION))
        .map(name =>
          read(userId, name.slice(0, -EXTENSION.length), onDamaged).catch(error =>
            warn(`Could not read a chat: ${describeFailure(error)}`),
          ),
        ),
    )
    return { chats: chats.flatMap(chat => (chat ? [agentChatSummary(chat)] : [])), damaged }
  }

  return {
    list,
    read: (userId, chatId) => read(userId, chatId),
    write: (userId, chat) => onFile(userId, chat.id, file => writeChat(file, chat)),
    remove: (userId, chatId) =>
      onFile(userId, chatId, async file => {
        await remove(file + PART)
        await remove(file)
      }),
  }
}

function chatIn(
  text: string,
  chatId: string,
  warn: (line: string) => void,
  onDamaged: () => void,
): AgentChat | undefined {
  try {
    const read = parseAgentChat(JSON.parse(withoutBom(text)))
    if (read.ok && read.value.id === chatId) return read.value
    const why = read.ok ? "its id is not its file's" : read.problems.join(' ')
    warn(`A chat file is not a chat of this Member: ${why}`)
  } catch (error) {
    warn(`A chat file is not JSON: ${describeFailure(error)}`)
    onDamaged()
  }
  return undefined
}

async function writeChat(file: string, chat: AgentChat): Promise<void> {
  await mkdir(dirname(file), { recursive: true })
  try {
    await writeAndSync(file + PART, `${JSON.stringify(chat, null, 2)}\n`)
    await moveOver(file + PART, file)
  } catch (error) {
    await discard(file + PART)
    throw error
  }
}

function unlessMissing(error: unknown): undefined {
  if (!hasCode(error, 'ENOENT')) throw error
}
