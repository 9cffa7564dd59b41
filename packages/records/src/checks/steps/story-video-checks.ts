/*
 * Holds the facts of a made video to a Story's limits by handing its own numbers and advice to the
 * shared video check. Frame rate, length and size are imported constants; the file size limit is
 * set here. The same length constants fill a title in the list of Checks, so that text follows the
 * limits.
 */
import { PICTURE_SIZES } from '../../compositions/pictures/post-pictures.ts'
import { STORY_VIDEO_FPS } from '../../compositions/story-video.ts'
import { STORY_SECONDS } from '../../posts/pipeline-format.ts'
import type { Finding } from '../checks.ts'
import { checkVideoFacts, type VideoFacts, type VideoKind, type VideoRules } from '../video-facts.ts'

/** What a video Story is held to. */
export type StoryVideoRules = Pick<VideoRules, 'fps' | 'minSeconds' | 'maxSeconds' | 'maxMegabytes'>

/**
 * Width and height are missing on purpose: checkStoryVideoFacts adds them from the 9:16 picture
 * size.
 */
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

/**
 * The braces stay unfilled here and get their numbers from the rules, unlike the title above,
 * which is filled as the module loads.
 */
const STORY_LENGTH = 'Set the Video step to make the Story between {minSeconds} and {maxSeconds} s long.'

/**
 * Advice that is null turns its finding off: a Story with no loudness at all passes.
 */
const STORY_VIDEO: VideoKind = {
  name: 'story',
  lengthOwner: 'director',
  advice: {
    unreadable: 'Make the Story again.',
    size: 'Make it {width}×{height}, the size of a Story.',
    rate: 'Make it at {fps} frames a second.',
    tooShort: STORY_LENGTH,
    tooLong: STORY_LENGTH,
    noSound: null,
    silent: null,
    black: 'Keep a colour behind the words that is not black.',
    still: null,
    mostlyStill: null,
    tooLarge: 'Make the Story shorter, so that the file stays under {maxMegabytes} MB.',
  },
}

/** Holds a made video to the rules of a Story. */
export function checkStoryVideoFacts(facts: VideoFacts, rules: StoryVideoRules): readonly Finding[] {
  // The size is spread last, so it wins over a width or height that came in with the rules.
  return checkVideoFacts(facts, { ...rules, ...PICTURE_SIZES['9:16'] }, STORY_VIDEO)
}
