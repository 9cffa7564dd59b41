import type { AgentChat, AgentMessage, PersonMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import type { BuildStart } from '@vellora/records/builds/build-folder.ts'
import { buildAskedOf, notMadeUnmetOf } from '@vellora/records/builds/build-result.ts'
import type { ProposalCard } from '@vellora/records/planning/proposal-card.ts'
import {
  helpUnmetOf,
  namesTheVideo,
  postKindOf,
  unmetRequestsOf,
} from '@vellora/records/planning/unmet-requests.ts'
import type { ChatShared } from './chat-state.ts'
import type { ReplyContent } from './reply-message.ts'

/** Tells Vellora's team, in the background, what these cards do without. */
export function noteUnmet(
  { deps, logged }: ChatShared,
  chat: AgentChat,
  cards: readonly ProposalCard[],
): void {
  if (!chat.planning) return
  const { texts, videoNames } = memberWordsOf(chat)
  for (const request of unmetRequestsOf(cards, texts, videoNames)) {
    void deps.planning
      ?.noteUnmet(chat.planning.pageId, request)
      .catch(logged("Could not keep an unmet request for Tavik's list: "))
  }
}

/** Tells them of a card whose Posts no Recipe makes. */
export function noteNotMade({ deps, logged }: ChatShared, chat: AgentChat, card: ProposalCard): void {
  const { start, example } = card
  const request = notMadeUnmetOf({ start, example, ...reportableOf(chat, card) })
  if (!chat.planning || !request) return
  void deps.planning
    ?.noteUnmet(chat.planning.pageId, request)
    .catch(logged("Could not keep an unmet request for Tavik's list: "))
}

/** What of a card may be reported: nothing that gives the Member away. */
export function reportableOf(chat: AgentChat, card: ProposalCard): Pick<BuildStart, 'postKind' | 'asked'> {
  const { texts, videoNames } = memberWordsOf(chat)
  const asked = buildAskedOf(card, texts)
  const namesVideo = asked && [asked.summary, asked.topic].some(text => namesTheVideo(text, videoNames))
  const postKind = postKindOf(card.postKind, texts)
  return { ...(postKind && { postKind }), ...(asked && !namesVideo && { asked }) }
}

/** Passes on the chat's last question, in the background, unless Help answered it after all. */
export function noteUnanswered({ deps, logged }: ChatShared, chat: AgentChat, answer: ReplyContent): void {
  const question = helpUnmetOf(chat.messages.findLast(isPersons)?.text ?? '')
  if (!question || answer.problem || answer.shown?.some(({ kind }) => kind === 'help_source')) return
  void deps
    .helpUnmet?.(question)
    .catch(logged("Could not keep a question Help has no answer to for Tavik's list: "))
}

/** What no report to Vellora's team may repeat. */
function memberWordsOf({ messages }: AgentChat) {
  const own = messages.filter(isPersons)
  return {
    texts: own.map(({ text }) => text),
    videoNames: own.flatMap(({ videos = [] }) => videos.map(({ name }) => name)),
  }
}

export function isPersons(message: AgentMessage): message is PersonMessage {
  return message.role === 'person'
}
