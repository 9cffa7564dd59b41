import { oneLine } from '../core/line-fitting.ts'
import { fieldsOf, isNotBlank, isWholeBetween, type ReadResult, unreadable } from '../core/parsed.ts'
import { wholeList } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { KEPT_ROUNDS_MAX, PLANNING_PROPOSALS_MAX, PLANNING_SUGGESTIONS_MAX } from './planning-limits.ts'
import { type CardDecision, type ProposalCard, readProposal } from './proposal-card.ts'

/** A question with answers to tap, the agent's best first. */
export type PlanQuestion = { readonly ask: string; readonly suggestions: readonly string[] }

export type PlanRound = {
  /** Its place among the chat's rounds, from 1. */
  readonly number: number
  readonly questions: readonly PlanQuestion[]
  /** Vellora itself asks what a dropped video is for. */
  readonly about?: 'video'
}

/** What a message of the agent asks or proposes beside its words. */
export type AgentPlan = {
  /** It asks for the Pipeline's Format. */
  readonly askFormat?: true
  readonly round?: PlanRound
  readonly proposals?: readonly ProposalCard[]
}

/** The place of the answer tapped under each question of a round; null for none. */
export type RoundPicks = readonly (number | null)[]

/** What a count of rounds needs to know of a chat's message. */
type PlanMessage = {
  readonly role: 'person' | 'agent'
  readonly problem?: boolean
  readonly plan?: AgentPlan
}

/** The rounds of questions that the agent has asked. */
export function roundsAsked(messages: readonly PlanMessage[]): number {
  return messages.filter(
    ({ role, problem, plan }) => role === 'agent' && !problem && plan?.round && plan.round.about !== 'video',
  ).length
}

/** Reads a plan as a chat keeps it. Cards count only all together. */
export function readAgentPlan(value: unknown): AgentPlan | undefined {
  const fields = fieldsOf(value)
  const round = readRound(fields.round)
  const proposals = wholeList(fields.proposals, readProposal, PLANNING_PROPOSALS_MAX)
  const plan: AgentPlan = {
    ...(fields.askFormat === true && { askFormat: true }),
    ...(round && { round }),
    ...(proposals?.length && { proposals }),
  }
  return Object.keys(plan).length > 0 ? plan : undefined
}

/** Reads the answers to a round. One that is to no such question voids them all. */
export function readPicks(value: unknown, round: PlanRound | undefined): RoundPicks | undefined {
  if (!round || !Array.isArray(value) || value.length !== round.questions.length) return undefined
  const picks = round.questions.flatMap(({ suggestions }, place) => {
    const pick: unknown = value[place]
    return pick === null || isWholeBetween(pick, 0, suggestions.length - 1) ? [pick] : []
  })
  return picks.length === value.length ? picks : undefined
}

/** The Member's taps as a message of theirs. */
export function composeAnswers(
  round: PlanRound,
  tapped: unknown,
): ReadResult<{ readonly text: string; readonly picks: RoundPicks }> {
  const picks = readPicks(tapped, round)
  if (!picks) return unreadable(t('Those answers are not to the questions that were asked.'))
  if (picks.every(pick => pick === null)) {
    return unreadable(t('Tap an answer to at least one question first.'))
  }
  const answers = round.questions.map(
    ({ suggestions }, place) => suggestions[picks[place] ?? -1] ?? t('No answer: your call.'),
  )
  const lines = answers.length > 1 ? answers.map((answer, place) => `${place + 1}. ${answer}`) : answers
  return { ok: true, value: { text: lines.join('\n'), picks } }
}

/** A plan with the Member's decision on one card. A card is decided once. */
export function withDecision(plan: AgentPlan, place: number, decision: CardDecision): AgentPlan {
  const card = plan.proposals?.[place]
  if (!plan.proposals || !card || card.decision) return plan
  return { ...plan, proposals: plan.proposals.with(place, { ...card, decision }) }
}

function readRound(value: unknown): PlanRound | undefined {
  const { number, about, ...fields } = fieldsOf(value)
  const questions = wholeList(fields.questions, readQuestion, KEPT_ROUNDS_MAX)
  if (!isWholeBetween(number, 1, KEPT_ROUNDS_MAX) || !questions?.length) return undefined
  return { number, questions, ...(about === 'video' && { about }) }
}

function readQuestion(value: unknown): PlanQuestion | undefined {
  const { ask, suggestions: typed } = fieldsOf(value)
  const suggestions = Array.isArray(typed) ? typed.filter(isNotBlank).map(oneLine) : []
  return isNotBlank(ask) && suggestions.length > 0
    ? { ask: oneLine(ask), suggestions: suggestions.slice(0, PLANNING_SUGGESTIONS_MAX) }
    : undefined
}
