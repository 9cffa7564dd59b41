import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import {
  type NeededYouTopic,
  type PipelineSuggestion,
  POST_LINE,
  RECENT_POSTS,
  type RecentPost,
} from '../../pipelines/pipeline-suggestion.ts'
import type { PipelineEntry } from '../../pipelines/pipelines-list.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'

/** A Pipeline whose Posts keep needing the Member. */
type KeepsNeedingYou = Extract<PipelineSuggestion, { readonly kind: 'keeps_needing_you' }>
type ListedPipeline = Pick<PipelineEntry, 'name' | 'suggestion'>

/** What Vellora knows of a Pipeline that the agent is asked to fix. */
export type FixFacts = {
  readonly pageId: string
  readonly pipelineId: string
  /** Null when the Pipeline is gone. */
  readonly pipelineName: string | null
  readonly suggestion: KeepsNeedingYou | null
  /** By Post, why its Checks did not pass. */
  readonly said: ReadonlyMap<string, readonly string[]>
}

/** The most reasons of one Post. */
const SAID_MAX = 3

const PRESSED = 'The Member pressed "Fix it with the agent"'
const SAY_SO = 'Say so in one short sentence, and ask for no change.'
const WHAT_TO_DO = [
  'Say what keeps going wrong in one or two short sentences, from these records alone: never guess at more than they say, and do not repeat the list.',
  'Then offer exactly one change that would stop it, asked with ask_to_do at once (Vellora draws its card and waits for the Member\'s press; do not ask them first): edit_lessons with set {"edit":"add","text":"..."} when the trouble is about how a Post is made, or change_recipe_in_words with set {"words":"..."} when it is about what a Post is made of. Call read_recipe first if you need the Pipeline\'s Lessons or chart. One change only: no other ask_to_do in this answer.',
]

/** The Posts whose sheets say what went wrong. */
export function fixPostsToRead(pipeline: ListedPipeline | undefined): readonly string[] {
  return neededPosts(suggestionOf(pipeline)).map(({ id }) => id)
}

export function fixFactsOf(
  pageId: string,
  pipelineId: string,
  pipeline: ListedPipeline | undefined,
  sheets: readonly Pick<PostSheet, 'id' | 'versions'>[],
): FixFacts {
  const suggestion = suggestionOf(pipeline)
  const needed = fixPostsToRead(pipeline)
  const said = sheets
    .filter(({ id }) => needed.includes(id))
    .map(sheet => [sheet.id, reasonsOf(sheet)] as const)
  return {
    pageId,
    pipelineId,
    pipelineName: pipeline?.name ?? null,
    suggestion,
    said: new Map(said.filter(([, reasons]) => reasons.length > 0)),
  }
}

/** What the Posts needed the Member for, the most common first. */
export function neededYouTopics(suggestion: KeepsNeedingYou): readonly NeededYouTopic[] {
  const counts = new Map<NeededYouTopic, number>()
  for (const { topic } of neededPosts(suggestion)) counts.set(topic, (counts.get(topic) ?? 0) + 1)
  return [...counts].toSorted(([, first], [, second]) => second - first).map(([topic]) => topic)
}

/** Tells the agent what to fix; without facts, that nothing is known. */
export function fixWithAgentLine(facts: FixFacts | undefined): string {
  if (!facts || facts.pipelineName === null) {
    return `${PRESSED} on a Pipeline Vellora could not read just now, so nothing is known of what goes wrong with it. ${SAY_SO}`
  }
  const { pageId, pipelineId, suggestion, said } = facts
  const name = quoted(facts.pipelineName)
  if (!suggestion) {
    return `${PRESSED} on the Pipeline ${name}, but Vellora's records no longer say it keeps needing them: fewer than 4 of its last ${RECENT_POSTS} Posts did. ${SAY_SO} ${QUOTED_NOTE}`
  }
  const reasons = neededYouTopics(suggestion).map(topic => POST_LINE[topic])
  return [
    `${PRESSED} on the Pipeline ${name} (pipeline ${pipelineId}, page ${pageId}): it keeps needing them. Vellora's records of its last ${RECENT_POSTS} Posts, newest first (Vellora has shown the Member the same, on its own card above your answer):`,
    ...suggestion.posts.map(post => postLine(post, said.get(post.id))),
    `What they needed the Member for, the most common first: ${reasons.join('; ')}.`,
    ...WHAT_TO_DO,
    QUOTED_NOTE,
  ].join('\n')
}

function suggestionOf(pipeline: ListedPipeline | undefined): KeepsNeedingYou | null {
  return pipeline?.suggestion?.kind === 'keeps_needing_you' ? pipeline.suggestion : null
}

function neededPosts(
  suggestion: KeepsNeedingYou | null,
): readonly (RecentPost & { readonly topic: NeededYouTopic })[] {
  return (suggestion?.posts ?? []).flatMap(post => (post.topic ? [{ ...post, topic: post.topic }] : []))
}

function reasonsOf({ versions }: Pick<PostSheet, 'versions'>): readonly string[] {
  const reasons = versions
    .flatMap(({ checks }) => checks ?? [])
    .flatMap(({ passed, reason }) => (passed ? [] : (reason?.trim() ?? [])))
  return [...new Set(reasons)].filter(Boolean).slice(0, SAID_MAX)
}

function postLine({ id, slotAt, topic }: RecentPost, said: readonly string[] = []): string {
  const day = slotAt.slice(0, 10)
  if (topic === null) return `- ${day}: needed nothing from them.`
  const reasons = said.length > 0 ? ` Its Checks said: ${said.map(quoted).join(' ')}` : ''
  return `- ${day}, Post ${id}: needed them. ${POST_LINE[topic]}.${reasons}`
}
