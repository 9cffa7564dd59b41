import { fieldsOf, isCount, isOneOf, isTime } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'

/** How many of a Pipeline's last Posts the online service looks at. */
export const RECENT_POSTS = 10

/** What a Post can need the Member for. */
export const NEEDED_YOU_TOPICS = [
  'publish',
  'by_hand',
  'plan',
  'video',
  'sound',
  'rules',
  'look',
  'fix',
  'redo',
  'checks',
  'caption',
  'cover',
  'music',
] as const
export type NeededYouTopic = (typeof NEEDED_YOU_TOPICS)[number]

/** What a Post needed the Member for, English texts for `t`. */
export const POST_LINE: Readonly<Record<NeededYouTopic, string>> = {
  publish: 'Publishing failed',
  by_hand: 'Finished by hand',
  plan: 'The plan or a source did not pass its Check',
  video: 'The finished video did not pass its Check',
  sound: 'The sound or the captions did not pass their Check',
  rules: "The Pipeline's rules or a platform's limits did not pass their Check",
  look: 'The look of the shots did not pass its Check',
  fix: 'Fix it was pressed',
  redo: 'It was sent back with a Redo',
  checks: 'It went out with Checks that did not pass',
  caption: 'The caption was rewritten',
  cover: 'The cover was chosen by hand',
  music: 'The music was changed',
}

/** A recent Post; its topic is null when it needed nothing. */
export type RecentPost = {
  readonly id: string
  readonly slotAt: string
  readonly topic: NeededYouTopic | null
}

/** What the online service concludes from a Pipeline's last Posts. */
export type PipelineSuggestion =
  | { readonly kind: 'autopilot'; readonly neededNothing: number }
  | {
      readonly kind: 'keeps_needing_you'
      readonly neededYou: number
      readonly mostFor: NeededYouTopic | null
      readonly posts: readonly RecentPost[]
    }

export function readPipelineSuggestion(value: unknown): PipelineSuggestion | undefined {
  const { kind, neededNothing, neededYou, mostFor, posts } = fieldsOf(value)
  if (kind === 'autopilot') return isPostCount(neededNothing) ? { kind, neededNothing } : undefined
  if (kind !== 'keeps_needing_you' || !isPostCount(neededYou) || !isTopicOrNull(mostFor)) return undefined
  if (!Array.isArray(posts)) return undefined
  const read = Array.from(posts, readRecentPost).filter(post => post !== undefined)
  return read.length === posts.length ? { kind, neededYou, mostFor, posts: read } : undefined
}

function readRecentPost(value: unknown): RecentPost | undefined {
  const { id, slotAt, topic } = fieldsOf(value)
  return isRecordId(id) && isTime(slotAt) && isTopicOrNull(topic) ? { id, slotAt, topic } : undefined
}

function isPostCount(value: unknown): value is number {
  return isCount(value) && value <= RECENT_POSTS
}

function isTopicOrNull(value: unknown): value is NeededYouTopic | null {
  return value === null || isOneOf(NEEDED_YOU_TOPICS, value)
}
