import type { ChatRefusal } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { PLANNING_FACTS_MAX_AGE_MS, type PlanningFacts } from '@vellora/records/planning/planning-facts.ts'
import { wordingOf } from '../base/worded-error.ts'
import type { AgentChatDeps } from './chat-deps.ts'
import { type Chats, refused } from './chat-state.ts'

export const CANNOT_PLAN = 'This build of Vellora cannot plan Pipelines.'

/** The facts of a Page for the planning agent. The last read is cached for a while, and one under way is shared. */
export async function factsOf(chats: Chats, pageId: string): Promise<PlanningFacts> {
  const { factsKept: kept, factsReading, shared } = chats
  if (!shared.deps.planning) throw new Error(CANNOT_PLAN)
  if (kept?.facts.pageId === pageId && shared.now() - kept.at < PLANNING_FACTS_MAX_AGE_MS) return kept.facts
  if (factsReading?.pageId === pageId) return factsReading.read

  const { planning, lacksOf } = shared.deps
  const mine = { pageId, read: planning.readPage(pageId).then(facts => withLacks(facts, lacksOf)) }
  chats.factsReading = mine
  try {
    const facts = await mine.read
    if (chats.factsReading === mine) chats.factsKept = { facts, at: shared.now() }
    return facts
  } finally {
    if (chats.factsReading === mine) chats.factsReading = undefined
  }
}

/** A copy goes without the same as its Pipeline. */
async function withLacks(
  facts: PlanningFacts,
  lacksOf: AgentChatDeps['lacksOf'] = async () => ({}),
): Promise<PlanningFacts> {
  const pipelines = facts.pipelines.map(async pipeline => ({ ...pipeline, ...(await lacksOf(pipeline.id)) }))
  return { ...facts, pipelines: await Promise.all(pipelines) }
}

export async function readFacts(
  chats: Chats,
  pageId: string,
): Promise<{ readonly ok: true; readonly facts: PlanningFacts } | ChatRefusal> {
  try {
    return { ok: true, facts: await factsOf(chats, pageId) }
  } catch (error) {
    chats.shared.logged('Could not read the Page to plan for: ')(error)
    return refused(wordingOf(error))
  }
}

/** For when the Page has changed: a read that began before the change is no good either. */
export function forgetFacts(chats: Chats, pageId: string): void {
  if (chats.factsKept?.facts.pageId === pageId) chats.factsKept = undefined
  if (chats.factsReading?.pageId === pageId) chats.factsReading = undefined
}
