import { quoteWords } from '@vellora/records/checks/pipeline-rules.ts'
import type { IdeaStats } from '@vellora/records/stats/idea-stats.ts'

/** What a past reel was about. */
export type PastBrief = {
  readonly lane: string
  readonly theme: string
  readonly family?: string
  readonly idea?: string
}

/** What a past reel said. Its lesson is its subject, or else its hook. */
export type PastScript = {
  readonly quote: string
  readonly hook: string
  readonly script: string
  readonly structure?: string
  readonly subject?: string
}

/** What a Pipeline's reels told before; the past stands oldest first. */
export type StoryMemory = {
  /** The ideas that wait, in their order. */
  readonly ideas: readonly string[]
  readonly briefs: readonly PastBrief[]
  readonly scripts: readonly PastScript[]
  /** A line for each of the Pipeline's Posts, whatever made them. */
  readonly said: readonly string[]
  readonly stats?: IdeaStats
}

export const NO_MEMORY: StoryMemory = { ideas: [], briefs: [], scripts: [], said: [] }

const SAME_LESSON_SHARE = 0.8

/** Words that two lessons may share without saying the same. */
const SMALL_WORDS = new Set(
  (
    "a an and are as at be been being but by can do does for from has have how i if in into is it its it's just " +
    'me my of on or our so than that the their them then there they this to too up us was we what when where ' +
    "which who why will with you your you're"
  ).split(' '),
)

/** The past quote that a new one repeats. */
export function usedQuote(quote: string, past: readonly string[]): string | undefined {
  const words = quoteWords(quote)
  return words === '' ? undefined : past.find(used => quoteWords(used) === words)
}

/** The past lesson that a new one teaches again. */
export function sameLesson(subject: string, past: readonly string[]): string | undefined {
  const words = lessonWords(subject)
  return past.find(taught => {
    const before = lessonWords(taught)
    const shared = [...words].filter(word => before.has(word)).length
    return shared > 0 && shared / (words.size + before.size - shared) >= SAME_LESSON_SHARE
  })
}

/** The last entries of a list that stands oldest first. */
export function newest<Entry>(entries: readonly Entry[], count: number): readonly Entry[] {
  return count === 0 ? [] : entries.slice(-count)
}

function lessonWords(lesson: string): ReadonlySet<string> {
  const words = quoteWords(lesson).split(' ')
  return new Set(words.filter(word => word !== '' && !SMALL_WORDS.has(word)).map(withoutPlural))
}

function withoutPlural(word: string): string {
  return word.length > 3 && /[^s]s$/.test(word) ? word.slice(0, -1) : word
}
