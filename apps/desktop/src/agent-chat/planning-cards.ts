import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { buildComputerOf, cardBuildTerms } from '@vellora/records/planning/build-terms.ts'
import { declinedWords } from '@vellora/records/planning/declined-words.ts'
import {
  cardWithFit,
  fitMadeOf,
  fitRequestOf,
  type NamedCard,
} from '@vellora/records/planning/fit/fit-chat.ts'
import type { FitResult } from '@vellora/records/planning/fit/fit-test.ts'
import { planningBlockOpened, planningCardsOpened } from '@vellora/records/planning/planning-block.ts'
import { planningFormat } from '@vellora/records/planning/planning-format.ts'
import type { ProposalCard } from '@vellora/records/planning/proposal-card.ts'
import { cardInMakersWorld, cardWithLibraryMusic } from '@vellora/records/planning/proposal-card-uses.ts'
import type { ChatShared } from './chat-state.ts'
import { readingOf, withReading } from './liked-video.ts'
import { fitOfOtherWish, type Prepared, type Turn } from './planning-turn.ts'
import { messageFor, type PlanningWorld, type Reply, type ReplyContent, withLead } from './reply-message.ts'
import { untilAborted } from './turn-clock.ts'
import { noteUnmet } from './unmet-notes.ts'

/**
 * The message of a planning turn, with its proposal cards finished: their Recipe, tools, music, terms and look.
 * `undefined` when the turn was stopped before they were.
 */
export async function planningMessage(
  turn: Turn,
  reply: Reply,
  prepared: Prepared,
): Promise<ReplyContent | undefined> {
  const { chats, running, chat } = turn
  const { shared } = chats
  const { deps, logged } = shared
  const { facts, fit, notFiled } = prepared
  const text = reply.kind === 'reply' ? reply.text : ''
  if (planningCardsOpened(text) && fit && fit.start !== 'as_it_is' && deps.composeRecipe) {
    running.card = 'recipe'
    chats.publish()
  }
  const world = planningBlockOpened(text)
    ? await deps.planning
        ?.routerWorld?.()
        .catch(logged('Could not read what the router needs to pick tools: '))
    : undefined
  const planning = { facts, world }
  const written = messageFor(shared, reply, chat, planning)
  const cards = fit && written.plan?.proposals
  const other = cards ? await untilAborted(fitOfOtherWish(shared, chat, cards), turn.signal) : {}
  if (!other) return undefined
  if (other.reply) return messageFor(shared, other.reply, chat)
  const finished = fit
    ? await withFit(turn, written, other.fit ?? fit, planning)
    : withTerms(shared, written, planning)
  if (!finished) return undefined
  const content = withReading(shared, finished, chat)
  noteUnmet(shared, chat, content.plan?.proposals ?? [])
  return withLead(notFiled, content)
}

async function withFit(
  { chats: { shared }, chat, signal }: Turn,
  content: ReplyContent,
  fit: FitResult,
  planning: PlanningWorld,
): Promise<ReplyContent | undefined> {
  const { deps, language, logged } = shared
  if (!content.plan?.proposals) return content
  const made = fitMadeOf(fit)
  const stage = planningFormat(chat.messages)
  const reading = readingOf(shared, chat)?.reading
  const request = fitRequestOf(chat.messages, undefined, reading)

  async function finish(card: NamedCard): Promise<ProposalCard> {
    const blueprint =
      made && !card.recipeFrom
        ? await deps
            .composeRecipe?.(made, card, request)
            .catch(logged('Could not make the Recipe for a card: '))
        : undefined
    const fitted =
      stage.stage === 'chosen'
        ? spokenIn(language, () => cardWithFit(card, fit, stage.format, reading, blueprint))
        : card
    return termsOf(shared, { ...fitted, ...(blueprint && { blueprint }) }, planning, card.tools)
  }

  const proposals = await untilAborted(Promise.all(content.plan.proposals.map(finish)), signal)
  if (!proposals) return undefined
  const declined = fit.start === 'declined' ? spokenIn(language, () => declinedWords(fit).text) : undefined
  return withLead(declined, { ...content, plan: { ...content.plan, proposals } })
}

function withTerms(shared: ChatShared, content: ReplyContent, planning: PlanningWorld): ReplyContent {
  const proposals = content.plan?.proposals?.map(card => termsOf(shared, card, planning))
  return proposals ? { ...content, plan: { ...content.plan, proposals } } : content
}

function termsOf(
  { deps }: ChatShared,
  { leftOutNamed, ...written }: NamedCard,
  { facts, world }: PlanningWorld,
  toolsWritten?: readonly StepTool[],
): ProposalCard {
  const card = cardWithLibraryMusic(cardInMakersWorld(written, world, toolsWritten), facts.folders)
  return { ...card, build: cardBuildTerms(card, buildComputerOf(deps.planning?.graphicsCard?.() ?? null)) }
}
