import { PICTURE_SIZES } from '../../compositions/pictures/post-pictures.ts'
import { STORY_VIDEO_FPS } from '../../compositions/story-video.ts'
import { BYTES_IN_A_MEGABYTE } from '../../core/file-size.ts'
import { isNumber } from '../../core/parsed.ts'
import { toDecimals } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import { STORY_SECONDS } from '../../posts/pipeline-format.ts'
import type { Finding } from '../checks.ts'
import type { ReadableVideo, VideoFacts } from '../video-facts.ts'
import { megabytes, seconds, stretchPlaces } from '../words/shown-values.ts'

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
