import { isCount, isTime } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { oneOf, orNull, type Read, readerOf, wholeListOf } from '../core/shape.ts'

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
const readRecentPost = readerOf({
  id: isRecordId,
  slotAt: isTime,
  topic: orNull(oneOf(NEEDED_YOU_TOPICS)),
})
export type RecentPost = Read<typeof readRecentPost>

const readAutopilot = readerOf({ kind: oneOf(['autopilot']), neededNothing: isPostCount })
const readNeedsYou = readerOf({
  kind: oneOf(['keeps_needing_you']),
  neededYou: isPostCount,
  mostFor: orNull(oneOf(NEEDED_YOU_TOPICS)),
  posts: wholeListOf(readRecentPost),
})
/** What the online service concludes from a Pipeline's last Posts. */
export type PipelineSuggestion = Read<typeof readAutopilot> | Read<typeof readNeedsYou>

export function readPipelineSuggestion(value: unknown): PipelineSuggestion | undefined {
  return readAutopilot(value) ?? readNeedsYou(value)
}

function isPostCount(value: unknown): value is number {
  return isCount(value) && value <= RECENT_POSTS
}
