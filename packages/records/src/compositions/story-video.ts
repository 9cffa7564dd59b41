import { checkedValue, fieldsOf, isPositive, jsonText, type ReadResult } from '../core/parsed.ts'
import { roundTo2 } from '../core/rounding.ts'
import { t } from '../core/words.ts'
import { STORY_SECONDS } from '../posts/pipeline-format.ts'
import type { WrittenStep } from '../recipes/step-settings.ts'
import type { LineTimes } from './pictures/quote-ass.ts'
import {
  parseQuotePictureRender,
  QUOTE_PICTURE_ACTION,
  type QuotePictureRender,
} from './pictures/quote-picture.ts'
import type { WordsLayout } from './pictures/words-layout.ts'

export const STORY_VIDEO_ACTION = 'story_video'
/** The video, and the still that it ends on. */
export const STORY_VIDEO_FILES = { video: 'story.mp4', cover: 'cover.jpg' } as const
export const STORY_VIDEO_FPS = 30
/** The most seconds that the step draws, whatever a Story may last. */
export const STORY_VIDEO_DRAW_CEILING = 600

/** The ids of the steps of the Story Example. */
export const STORY_STEPS = {
  story: 'story',
  picture: 'picture',
  video: 'video',
  checks: 'checks',
  upload: 'upload',
} as const

export type StoryVideoRender = QuotePictureRender & { readonly seconds: number }

/** When each line and the rule come up, in seconds. */
export type StoryVideoTimes = LineTimes & {
  readonly rule: number
  /** From here on nothing changes any more. */
  readonly settled: number
}

const FIRST_LINE = 0.4
const FADE_IN = 0.5
const MOST_BETWEEN_LINES = 0.7
const HOLD_AT_END = 2
const SETTLED_AFTER = 0.1

/** Reads the settings of a quote picture, and how long the video runs. */
export function parseStoryVideoRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<StoryVideoRender> {
  const { action, seconds: length, ...others } = fieldsOf(written)
  const picture = parseQuotePictureRender({ settings: { ...others, action: QUOTE_PICTURE_ACTION }, reads })
  const isLength = isPositive(length) && length <= STORY_VIDEO_DRAW_CEILING
  return checkedValue(picture.ok && isLength ? { ...picture.value, seconds: length } : undefined, [
    action !== STORY_VIDEO_ACTION &&
      t('needs settings.action "{action}" to make the video Story (it has {given}).', {
        action: STORY_VIDEO_ACTION,
        given: jsonText(action),
      }),
    !isLength &&
      t(
        'needs seconds, how long the video runs: a number above 0 and up to {most} (a Story must run {min} to {max} s, which the Checks hold it to).',
        { most: STORY_VIDEO_DRAW_CEILING, ...STORY_SECONDS },
      ),
    ...(picture.ok ? [] : picture.problems),
  ])
}

/** Lets the lines come up one after the other, and the rule with the first that stands under it. */
export function storyVideoTimes(
  { lead = [], lines, author }: Pick<WordsLayout, 'lead' | 'lines' | 'author'>,
  length: number,
): StoryVideoTimes {
  const aboveRule = lead.length + lines.length
  const count = aboveRule + author.length
  const first = Math.min(FIRST_LINE, length / 8)
  const fade = Math.min(FADE_IN, length / 6)
  const hold = Math.min(HOLD_AT_END, length / 3)
  const room = Math.max(0, length - first - fade - hold)
  const gap = count > 1 ? Math.min(MOST_BETWEEN_LINES, room / (count - 1)) : 0
  const starts = Array.from({ length: count }, (_, line) => roundTo2(first + line * gap))
  const rule = roundTo2(Math.max(0, Math.min(first + aboveRule * gap, length - fade)))
  const lastChange = Math.max((starts.at(-1) ?? 0) + fade, rule)
  return {
    starts,
    fade,
    end: length,
    rule,
    settled: roundTo2(Math.min(lastChange + SETTLED_AFTER, length)),
  }
}
