import type { Finding } from '../checks/checks.ts'
import type { ReadableVideo, VideoFacts } from '../checks/video-facts.ts'
import { BYTES_IN_A_MEGABYTE, megabytes, seconds, stretchPlaces } from '../checks/words/shown-values.ts'
import { checkedValue, fieldsOf, isNumber, isPositive, jsonText, type ReadResult } from '../core/parsed.ts'
import { roundTo2, toDecimals } from '../core/rounding.ts'
import { t } from '../core/words.ts'
import { STORY_SECONDS } from '../posts/pipeline-format.ts'
import type { WrittenStep } from '../recipes/step-settings.ts'
import { PICTURE_SIZES } from './pictures/post-pictures.ts'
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

/** What a video Story is held to. */
export type StoryVideoRules = {
  readonly fps: number
  readonly minSeconds: number
  readonly maxSeconds: number
  readonly maxMegabytes: number
}
export const STORY_VIDEO_RULES: StoryVideoRules = {
  fps: STORY_VIDEO_FPS,
  minSeconds: STORY_SECONDS.min,
  maxSeconds: STORY_SECONDS.max,
  maxMegabytes: 60,
}

/** The Checks as they are shown for a video Story; both texts are for `t`. */
export const STORY_VIDEO_CHECKS = [
  { name: 'Frame and video', title: 'The frame and the video are there, as they were made' },
  {
    name: 'The finished Story',
    title: `Right size, frame rate and length (${STORY_SECONDS.min} to ${STORY_SECONDS.max} s), no black frames, a JPEG frame under the platforms' limit`,
  },
  { name: 'Words on the Story', title: 'Words inside the safe area and big enough to read' },
  {
    name: 'Rules',
    title: "The Pipeline's rules hold for the words on the Story (words to avoid, quote memory)",
  },
  { name: 'Agent review', title: 'The agent looked at frames of the Story against the brief' },
] as const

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
      t('needs settings.action "{STORY_VIDEO_ACTION}" to make the video Story (it has {value}).', {
        STORY_VIDEO_ACTION,
        value: jsonText(action),
      }),
    !isLength &&
      t(
        'needs seconds, how long the video runs: a number above 0 and up to {STORY_VIDEO_DRAW_CEILING} (a Story must run {min} to {max} s, which the Checks hold it to).',
        { STORY_VIDEO_DRAW_CEILING, ...STORY_SECONDS },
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

/** Holds a made video to the rules of a Story. */
export function checkStoryVideoFacts(facts: VideoFacts, rules: StoryVideoRules): readonly Finding[] {
  if (!facts.readable) {
    return [
      {
        owner: 'director',
        problem: t('The video cannot be read: {reason}', { reason: facts.reason }),
        fix: 'Make the Story again.',
      },
    ]
  }
  const found = [
    wrongSize(facts),
    wrongRate(facts, rules),
    wrongLength(facts, rules),
    goesBlack(facts),
    tooLarge(facts, rules),
  ]
  return found.flatMap(finding => (finding ? [{ owner: 'director', ...finding }] : []))
}

type Found = Omit<Finding, 'owner'> | undefined

function wrongSize({ width, height }: ReadableVideo): Found {
  const size = PICTURE_SIZES['9:16']
  if (width === size.width && height === size.height) return undefined
  return {
    problem: t('The video is {width}×{height}, not {width2}×{height2}.', {
      width,
      height,
      width2: size.width,
      height2: size.height,
    }),
    fix: t('Make it {width}×{height}, the size of a Story.', size),
  }
}

function wrongRate({ fps: measured }: ReadableVideo, { fps }: StoryVideoRules): Found {
  if (Math.round(measured) === fps) return undefined
  return {
    problem: t('The video runs at {Number} frames a second, not {fps}.', {
      Number: toDecimals(measured, 2),
      fps,
    }),
    fix: t('Make it at {fps} frames a second.', { fps }),
  }
}

function wrongLength({ seconds: length }: ReadableVideo, { minSeconds, maxSeconds }: StoryVideoRules): Found {
  if (!isNumber(length)) {
    return { problem: t("The video's length cannot be told."), fix: t('Make the Story again.') }
  }
  if (length >= minSeconds && length <= maxSeconds) return undefined
  const shown = seconds(length, minSeconds, maxSeconds)
  return {
    problem: `The video is ${shown} long; a Story runs from ${minSeconds} to ${maxSeconds} s.`,
    fix: t('Set the Video step to make the Story between {minSeconds} and {maxSeconds} s long.', {
      minSeconds,
      maxSeconds,
    }),
  }
}

function goesBlack({ black }: ReadableVideo): Found {
  if (black.length === 0) return undefined
  return {
    problem: t('The picture goes black.'),
    fix: t('Keep a colour behind the words that is not black.'),
    where: stretchPlaces(black),
  }
}

function tooLarge({ bytes }: ReadableVideo, { maxMegabytes }: StoryVideoRules): Found {
  if (bytes <= maxMegabytes * BYTES_IN_A_MEGABYTE) return undefined
  return {
    problem: `The file is ${megabytes(bytes, maxMegabytes)}; the most is ${maxMegabytes} MB.`,
    fix: t('Make the Story shorter, so that the file stays under {maxMegabytes} MB.', { maxMegabytes }),
  }
}
