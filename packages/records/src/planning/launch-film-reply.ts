import type { RouterWorld } from '../addons/routing/router-candidates.ts'
import { fieldsOf, isRecord, isWholePositive, type ReadResult, unreadable } from '../core/parsed.ts'
import { blockJson } from '../core/reply-block.ts'
import { t } from '../core/words.ts'
import { formatAllowsPlatform } from '../posts/pipeline-format.ts'
import type { PlanQuestion } from './agent-plan.ts'
import {
  type LaunchFilmChat,
  launchFilmCardWords,
  launchFilmLead,
  launchFilmQuestionFits,
  launchFilmQuestionsLeft,
  launchFilmRound,
  launchFilmWordsFit,
} from './launch-film-chat.ts'
import { unusable } from './planning-block.ts'
import type { PlanningFacts } from './planning-facts.ts'
import { readBlockProposal, readBlockQuestion, type WrittenReply } from './planning-proposal.ts'

/**
 * Reads a reply in a chat that plans a launch film: it proposes the one film, or asks while it may, whatever else
 * the agent wrote. The Member may still want another Format, or just ask something once the film is proposed.
 */
export function readLaunchFilmReply(
  block: string | undefined,
  text: string,
  {
    facts,
    roundsAsked,
    world,
    launch,
  }: {
    readonly facts: PlanningFacts
    readonly roundsAsked: number
    readonly world?: RouterWorld
    readonly launch: LaunchFilmChat
  },
): ReadResult<WrittenReply> {
  const { askFormat, proposals, round } = fieldsOf(blockJson(block ?? ''))
  if (askFormat === true) return { ok: true, value: { text, plan: { askFormat } } }
  if (launch.isPlanned && block === undefined && text) return { ok: true, value: { text } }
  if (Array.isArray(proposals) && proposals.length > 0) {
    const card = readBlockProposal(launchFilmProposal(proposals[0], facts), facts, 'film', world)
    if (!card.ok) return unreadable(unusable(card.problems.join(' ')))
    return {
      ok: true,
      value: {
        // What the film can't have is to be said, and the card says it, too.
        text: launchFilmWordsFit(text) || (card.value.unmet && text) ? text : launchFilmLead('proposal'),
        plan: { proposals: [{ ...card.value, ...launchFilmCardWords(card.value) }] },
      },
    }
  }
  const left = launchFilmQuestionsLeft(launch, roundsAsked)
  if (left === 0) {
    return unreadable(
      t(
        'The agent did not propose the launch film, and it has asked all the questions it may. Press Try again, or tell it more in the box and ask it to propose.',
      ),
    )
  }
  const own = launchFilmQuestions(round, left)
  return {
    ok: true,
    value: {
      text: own.length > 0 && launchFilmWordsFit(text) ? text : launchFilmLead('round'),
      plan: {
        round: { number: roundsAsked + 1, questions: own.length > 0 ? own : launchFilmRound(facts, left) },
      },
    },
  }
}

/** A proposal made into one of a launch film, on the Page's Channels that take one. */
function launchFilmProposal(proposal: unknown, { channels }: PlanningFacts): unknown {
  if (!isRecord(proposal)) return proposal
  const fitting = channels.flatMap(({ platform }, place) =>
    formatAllowsPlatform('film', platform) ? [place + 1] : [],
  )
  const named = Array.isArray(proposal.channels) ? proposal.channels : []
  const kept = named.filter(number => isWholePositive(number) && fitting.includes(number))
  return {
    ...proposal,
    example: 'launch_film',
    recipeFrom: undefined,
    channels: kept.length > 0 ? kept : fitting,
  }
}

/** The agent's own questions that may be asked. */
function launchFilmQuestions(round: unknown, most: number): readonly PlanQuestion[] {
  const { questions } = fieldsOf(round)
  return (Array.isArray(questions) ? questions : [])
    .flatMap(question => {
      const read = readBlockQuestion(question)
      return read.ok && launchFilmQuestionFits(read.value) ? [read.value] : []
    })
    .slice(0, most)
}
