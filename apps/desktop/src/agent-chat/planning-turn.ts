import type { AgentChat } from '@vellora/records/agent/chat/agent-chat.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { formatWithoutChannelWords } from '@vellora/records/planning/closed-format.ts'
import { launchFilmChat } from '@vellora/records/planning/launch-film-chat.ts'
import type { PlanningFacts } from '@vellora/records/planning/planning-facts.ts'
import { planningFormat } from '@vellora/records/planning/planning-format.ts'
import { LINK_LINE, videoLinkIn } from '@vellora/records/planning/reference/video-links.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { messageOf } from '../base/error-message.ts'
import { type ChatFit, fitOf } from './chat-fit.ts'
import { type Chats, latestOf, type RunningTurn } from './chat-state.ts'
import { ensureReading } from './liked-video.ts'
import { forgetFacts, readFacts } from './page-facts.ts'
import { failedWith, type Reply } from './reply-message.ts'
import { showAndSave } from './stored-chats.ts'
import { untilAborted } from './turn-clock.ts'
import { fileLikedVideo, sortVideos } from './video-sorter.ts'

/** A turn under way. Its `chat` changes when videos are sorted. */
export type Turn = {
  readonly chats: Chats
  readonly running: RunningTurn
  readonly signal: AbortSignal
  chat: AgentChat
}

/** What a planning turn has found out before the agent is asked. */
export type Prepared = ChatFit & {
  readonly facts: PlanningFacts
  /** Tells the Member of dropped videos that did not reach the Library. */
  readonly notFiled?: string
}

/**
 * A message that may be about a Build is no wish to test: should the agent plan with it, its cards are tested.
 * `usesLiked`: the video that the Posts were to look like is to be in them after all.
 */
export async function preparePlanning(
  turn: Turn,
  facts: PlanningFacts,
  mayBeOfBuild: boolean,
  usesLiked = false,
): Promise<Prepared> {
  const { chats, signal } = turn
  if (videoLinkIn(turn.chat.messages.at(-1)?.text ?? '')) {
    return { facts, reply: ownWords(turn.chat, chats.shared.translated(LINK_LINE)) }
  }
  const sorted = await takeVideos(turn, facts, usesLiked ? fileLikedVideo : sortVideos)
  const { messages } = turn.chat
  const stage = planningFormat(messages)
  if (sorted.reply || signal.aborted || mayBeOfBuild || stage.stage !== 'chosen') return sorted
  const ready = { ...sorted, facts: await factsWithChannel(chats, sorted.facts, stage.format) }
  const closed = spokenIn(chats.shared.language, () =>
    formatWithoutChannelWords(stage.format, ready.facts.channels),
  )
  if (closed) return { ...ready, reply: { kind: 'said', text: closed, plan: { askFormat: true } } }
  if (signal.aborted || launchFilmChat(messages)) return ready

  const problem = await ensureReading(chats, turn.running, turn.chat)
  if (signal.aborted) return ready
  if (problem) return { ...ready, reply: failedWith(problem) }
  const fitted = await untilAborted(fitOf(chats.shared, turn.chat, stage.format), signal)
  return signal.aborted ? ready : { ...ready, ...fitted }
}

/** The Page's facts, read anew when no connected Channel takes the Format: one may have been connected since. */
async function factsWithChannel(
  chats: Chats,
  facts: PlanningFacts,
  format: PipelineFormat,
): Promise<PlanningFacts> {
  const usable = facts.channels.filter(({ connected }) => connected)
  if (!formatWithoutChannelWords(format, usable)) return facts
  forgetFacts(chats, facts.pageId)
  const page = await readFacts(chats, facts.pageId)
  return page.ok ? page.facts : facts
}

async function takeVideos(turn: Turn, facts: PlanningFacts, sort: typeof sortVideos): Promise<Prepared> {
  const { chats, signal } = turn
  const { deps, language, logged, translated } = chats.shared
  const { pageId } = facts
  if (!deps.videos || signal.aborted) return { facts }
  try {
    const before = turn.chat.messages
    const sorted = await sort({ messages: before, pageId, port: deps.videos, signal, language })
    if (sorted.kind === 'none') return { facts }
    if (sorted.kind === 'ask')
      return { facts, reply: { kind: 'said', text: '', plan: { round: sorted.round } } }
    turn.chat = { ...latestOf(chats, turn.chat), messages: sorted.messages }
    await showAndSave(chats, turn.chat)
    if (sorted.kind === 'say') return { facts, reply: ownWords(turn.chat, sorted.text) }
    const { isFiled, notFiled } = sorted
    if (!isFiled) return { facts, notFiled }
    forgetFacts(chats, pageId)
    const page = await readFacts(chats, pageId)
    return page.ok ? { facts: page.facts, notFiled } : { facts, notFiled, reply: failedWith(page.problem) }
  } catch (error) {
    logged('Could not sort the videos of a message: ')(error)
    if (signal.aborted) return { facts }
    const words =
      messageOf(error) || translated('Vellora could not take in the video you dropped. Try again.')
    return { facts, reply: failedWith(words) }
  }
}

/** A Format question that is still open is asked again, since only the last message's cards can be tapped. */
function ownWords({ messages }: AgentChat, text: string): Reply {
  return {
    kind: 'said',
    text,
    ...(planningFormat(messages).stage === 'asked' && { plan: { askFormat: true } }),
  }
}
