import {
  type AgentContext,
  type AgentMessage,
  checkAgentMessage,
  type PersonMessage,
  parseAgentContext,
  startAgentChat,
  withAgentMessage,
} from '@vellora/records/agent/chat/agent-chat.ts'
import { withChoice } from '@vellora/records/agent/chat/agent-chat-choice.ts'
import type { ChatRefusal } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { isAbsent } from '@vellora/records/core/parsed.ts'
import { sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import { composeAnswers, type RoundPicks } from '@vellora/records/planning/agent-plan.ts'
import { type ChatFile, readChatFiles } from '@vellora/records/planning/chat-files.ts'
import type { DroppedVideo } from '@vellora/records/planning/reference/reference-video.ts'
import { type Chats, choiceOf, planningScopeOf, refused, unavailable } from './chat-state.ts'
import { beginTurn, type StartedTurn } from './chat-turn.ts'
import { droppedVideosOf } from './dropped-videos.ts'
import { readBuildNote, readChatNotes, readFixLine } from './message-notes.ts'
import { forgetFacts, readFacts } from './page-facts.ts'

const FILES_UNREADABLE = 'Vellora could not tell which files go with the message. Drop them again.'
const VIDEOS_UNREADABLE = 'Vellora could not tell which video goes with the message. Drop it again.'

/** What is said when another chat was opened while a message was being prepared. */
const CHANGED = {
  send: {
    page: 'The chat changed while the Page was being read. Send the message again.',
    notes: 'The chat changed while the message was being sent. Send it again.',
  },
  retry: {
    page: 'The chat changed while the Page was being read. Try again.',
    notes: 'The chat changed while the message was being sent. Try again.',
  },
}

export type Sent = StartedTurn | ChatRefusal

type Dropped = { readonly files: readonly ChatFile[]; readonly videos: readonly DroppedVideo[] }
type Written = Dropped & { readonly text: string; readonly picks?: RoundPicks }

export async function sendMessage(
  chats: Chats,
  typed: unknown,
  context?: unknown,
  files?: unknown,
  videoIds?: unknown,
): Promise<Sent> {
  const text = checkAgentMessage(typed)
  if (!text.ok) return refused(sentences(...text.problems))
  const dropped = await readDropped(chats, files, videoIds)
  if ('problem' in dropped) return dropped
  return (
    unavailable(chats) ?? startMessage(chats, { ...dropped, text: text.value }, parseAgentContext(context))
  )
}

/** Sends the Member's taps under the agent's last round of questions as their message. */
export async function answerRound(
  chats: Chats,
  picks: unknown,
  context?: unknown,
  files?: unknown,
  videoIds?: unknown,
): Promise<Sent> {
  const dropped = await readDropped(chats, files, videoIds)
  if ('problem' in dropped) return dropped
  const refusal = unavailable(chats)
  if (refusal) return refusal
  const last = chats.current?.planning && chats.current.messages.at(-1)
  const round = last?.role === 'agent' && !last.problem && last.plan?.round
  if (!round) return refused('There is no round of questions to answer.')
  const answers = composeAnswers(round, picks)
  if (!answers.ok) return refused(sentences(...answers.problems))
  return startMessage(chats, { ...dropped, ...answers.value }, parseAgentContext(context))
}

/** Asks the person's last message again, in place of the answer that failed. */
export async function retryMessage(chats: Chats, typedContext?: unknown): Promise<Sent> {
  const { current: chat, shared } = chats
  const refusal = unavailable(chats)
  if (refusal) return refusal
  const [asked, failed] = chat?.messages.slice(-2) ?? []
  if (!chat || asked?.role !== 'person' || failed?.role !== 'agent' || !failed.problem) {
    return refused('There is nothing to try again.')
  }
  const context = parseAgentContext(typedContext)
  const overtaken = watchChat(chats)
  const page = chat.planning && (await readFacts(chats, chat.planning.pageId))
  if (page?.ok === false) return page
  const [build, fixLine, plain] = await Promise.all([
    readBuildNote(shared, asked.buildChange?.pipelineId),
    readFixLine(shared, asked.fix),
    readChatNotes(shared, chat.messages, page ? undefined : context?.pageId),
  ])
  const isForBuild = build && buildStillAsked(chat.messages.slice(0, -2)) !== build.pipelineId
  const again = {
    ...chat,
    // An answer that has change cards stays for their Undo, so the message is asked anew below it.
    messages: failed.shown ? [...chat.messages, { ...asked, ...shared.stamp() }] : chat.messages.slice(0, -1),
    updatedAt: new Date(shared.now()).toISOString(),
  }
  return (
    overtaken(CHANGED.retry[page ? 'page' : 'notes']) ??
    beginTurn(
      chats,
      withChoice(again, choiceOf(chats)),
      { context, build, isForBuild, fixLine, ...plain },
      page?.facts,
    )
  )
}

async function startMessage(chats: Chats, written: Written, context?: AgentContext): Promise<Sent> {
  const { current, shared } = chats
  const planning = planningScopeOf(chats)
  const fix =
    !planning && context?.pageId && context.fix
      ? { pageId: context.pageId, pipelineId: context.fix }
      : undefined
  if (planning && written.files.length > 0) forgetFacts(chats, planning.pageId)

  const overtaken = watchChat(chats)
  const [page, build, fixLine, plain] = await Promise.all([
    planning && readFacts(chats, planning.pageId),
    readBuildNote(shared, context?.build ?? buildStillAsked(current?.messages)),
    readFixLine(shared, fix),
    readChatNotes(shared, current?.messages ?? [], planning ? undefined : context?.pageId),
  ])
  if (page?.ok === false)
    return refused(
      sentences(
        sentenceBy(() => page.problem),
        'The message was not sent.',
      ),
    )
  const refusal = overtaken(CHANGED.send[page ? 'page' : 'notes'])
  if (refusal) return refusal

  const { text, picks, files, videos } = written
  const choice = choiceOf(chats)
  const chat = current ? withChoice(current, choice) : startAgentChat({ ...shared.stamp(), ...choice })
  const message: PersonMessage = {
    ...shared.stamp(),
    role: 'person',
    text,
    ...(picks && { picks }),
    ...(planning && files.length > 0 && { files }),
    ...(planning && videos.length > 0 && { videos }),
    ...(!planning && context?.picked && { picked: context.picked }),
    ...(build && { buildChange: { pipelineId: build.pipelineId } }),
    ...(fix && { fix }),
  }
  const asked = withAgentMessage({ ...chat, ...(planning && { planning }) }, message)
  const isForBuild = context?.build !== undefined
  return beginTurn(chats, asked, { context, build, isForBuild, fixLine, ...plain }, page?.facts)
}

/** The Build that the last message was about, when the agent asked something back or only answered. */
function buildStillAsked(messages: readonly AgentMessage[] = []): string | undefined {
  const [asked, answer] = messages.slice(-2)
  if (asked?.role !== 'person' || answer?.role !== 'agent' || answer.buildAgain || answer.plan)
    return undefined
  return asked.buildChange?.pipelineId
}

async function readDropped(
  chats: Chats,
  typedFiles: unknown,
  videoIds: unknown,
): Promise<Dropped | ChatRefusal> {
  const files = isAbsent(typedFiles) ? [] : readChatFiles(typedFiles)
  if (!files) return refused(FILES_UNREADABLE)
  const videos = await droppedVideosOf(chats.shared, videoIds)
  return videos ? { files, videos } : refused(VIDEOS_UNREADABLE)
}

/** Returns the check to make after a wait: the same chat is still open, unchanged, and free for a message. */
function watchChat(chats: Chats): (changed: string) => ChatRefusal | undefined {
  const { current, pending } = chats
  return changed =>
    chats.hasEnded || chats.current !== current || chats.pending !== pending
      ? refused(changed)
      : unavailable(chats)
}
