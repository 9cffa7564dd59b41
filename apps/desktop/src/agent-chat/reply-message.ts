import type { RouterWorld } from '@vellora/records/addons/routing/router-candidates.ts'
import type { AgentChat, AgentReply } from '@vellora/records/agent/chat/agent-chat.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { type AgentPlan, roundsAsked } from '@vellora/records/planning/agent-plan.ts'
import { readBuildAgainBlock } from '@vellora/records/planning/build-again.ts'
import { agentWritingText, readChoices } from '@vellora/records/planning/chat-choices.ts'
import { launchFilmChat } from '@vellora/records/planning/launch-film-chat.ts'
import type { PlanningFacts } from '@vellora/records/planning/planning-facts.ts'
import { planningFormat } from '@vellora/records/planning/planning-format.ts'
import { planningFormatQuestion, readPlanningReply } from '@vellora/records/planning/planning-reply.ts'
import type { ChatShared } from './chat-state.ts'
import type { TurnOutcome } from './claude-turn.ts'

/** How a turn ended: as the agent's turn runner says, in Vellora's own words, or cut off at a plan that came too early. */
export type Reply =
  | TurnOutcome
  | { readonly kind: 'said'; readonly text: string; readonly plan?: AgentPlan }
  | { readonly kind: 'cut'; readonly text: string }

/** An agent message without its id and time. */
export type ReplyContent = Omit<AgentReply, 'id' | 'at' | 'role'>

export type PlanningWorld = { readonly facts: PlanningFacts; readonly world: RouterWorld | undefined }

export function failedWith(words: string): Reply {
  return { kind: 'failed', failure: { words } }
}

export function messageFor(
  { language, translated }: ChatShared,
  reply: Reply,
  chat: AgentChat,
  planning?: PlanningWorld,
): ReplyContent {
  switch (reply.kind) {
    case 'said':
      return { text: reply.text, ...(reply.plan && { plan: reply.plan }) }
    case 'cut':
      return withFormatQuestion(reply.text)
    case 'stopped': {
      const text = agentWritingText(withoutBlocks(reply.text))
      return text ? { text } : { text: translated('Stopped before the agent answered.'), problem: true }
    }
    case 'failed':
      return { text: reply.failure.words, problem: true }
    case 'reply': {
      const { text } = readBuildAgainBlock(reply.text)
      const content = planning
        ? spokenIn(language, () => planningReply(text, chat, planning))
        : readChoices(text)
      return withShownOf(reply, content)
    }
  }
}

/** A reply's words, with Vellora's own question for the Format in place of any block. */
export function withFormatQuestion(text: string): ReplyContent {
  return planningFormatQuestion(withoutBlocks(text)).value
}

export function withShownOf(
  { notes }: Extract<Reply, { kind: 'reply' }>,
  content: ReplyContent,
): ReplyContent {
  return notes && notes.shown.length > 0 && !content.problem ? { ...content, shown: notes.shown } : content
}

/** Puts a line of Vellora's own before a message's words. */
export function withLead(lead: string | undefined, content: ReplyContent): ReplyContent {
  return lead ? { ...content, text: [lead, content.text].filter(Boolean).join('\n\n') } : content
}

function planningReply(
  reply: string,
  { messages }: AgentChat,
  { facts, world }: PlanningWorld,
): ReplyContent {
  const format = planningFormat(messages)
  const launch = launchFilmChat(messages)
  const { text, choices } = readChoices(
    reply,
    format.stage === 'chosen' ? { format: format.format, ideas: !launch } : { ideas: false },
  )
  const read = readPlanningReply(text, {
    facts,
    roundsAsked: roundsAsked(messages),
    format,
    world,
    launch,
    earlier: messages,
  })
  return read.ok
    ? { ...read.value, ...(choices && { choices }) }
    : { text: read.problems.join(' '), problem: true }
}

function withoutBlocks(text: string): string {
  return readChoices(readBuildAgainBlock(text).text).text
}
