/*
 * Reads a written HeyGen step into a typed HeygenVideo or a list of everything wrong with it. The
 * parser tests the settings once, builds the video from the ones that pass, and gives checkedValue
 * both the video and the problems. One problem is enough for a refusal, even when a video could be
 * built.
 */
import {
  checkedValue,
  fieldsOf,
  isNotBlankUpTo,
  isOneOf,
  isPositive,
  jsonText,
  type ReadResult,
} from '../../core/parsed.ts'
import { HEYGEN_SECONDS_MAX } from '../../costs/heygen-price.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'

export const HEYGEN_VIDEO_ACTION = 'video'
export const HEYGEN_ASPECT_RATIOS = ['auto', '16:9', '9:16', '4:5', '5:4', '1:1'] as const
export const HEYGEN_RESOLUTIONS = ['720p', '1080p', '4k'] as const

const HEYGEN_ID_MOST = 120
/**
 * Names as they are written in a step. A new setting has to be added here as well as read below,
 * or otherSettings reports it as unknown.
 */
const SETTINGS = ['action', 'avatar_id', 'voice_id', 'aspect_ratio', 'resolution', 'seconds']

export type HeygenVideo = {
  readonly tool: 'heygen'
  readonly action: typeof HEYGEN_VIDEO_ACTION
  readonly avatarId: string
  readonly voiceId?: string
  readonly aspectRatio?: (typeof HEYGEN_ASPECT_RATIOS)[number]
  readonly resolution?: (typeof HEYGEN_RESOLUTIONS)[number]
  /** The length that the video is priced for; else that of its script is. */
  readonly seconds?: number
  /** The script that the presenter says. */
  readonly input: string
}

export function parseHeygenVideoStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<HeygenVideo> {
  const settings = fieldsOf(written)
  const { action, avatar_id: avatar, voice_id: voice, aspect_ratio: ratio, resolution, seconds } = settings
  // Takes the first file only; the count check at the end refuses a step with more, so no file is
  // silently ignored.
  const [input] = reads
  const isRatio = isOneOf(HEYGEN_ASPECT_RATIOS, ratio)
  const isResolution = isOneOf(HEYGEN_RESOLUTIONS, resolution)
  const isLength = isPositive(seconds) && seconds <= HEYGEN_SECONDS_MAX
  // An avatar id and a file are enough for a video. An optional setting that fails its test is
  // left out of the object here and gets its sentence below, so it is not lost unnoticed.
  const video: HeygenVideo | undefined =
    isHeygenId(avatar) && input !== undefined
      ? {
          tool: 'heygen',
          action: HEYGEN_VIDEO_ACTION,
          avatarId: avatar.trim(),
          ...(isHeygenId(voice) && { voiceId: voice.trim() }),
          ...(isRatio && { aspectRatio: ratio }),
          ...(isResolution && { resolution }),
          ...(isLength && { seconds }),
          input,
        }
      : undefined
  // An entry is false when its rule holds and a sentence when it does not. The tests against
  // undefined let optional settings be missing; avatar_id has no such test because it is required.
  return checkedValue(video, [
    action !== undefined &&
      action !== HEYGEN_VIDEO_ACTION &&
      `has settings.action ${jsonText(action)}; a HeyGen step makes a "video".`,
    ...otherSettings(settings, SETTINGS).map(
      name => `has the setting "${name}", which a HeyGen step does not have (only ${SETTINGS.join(', ')}).`,
    ),
    !isHeygenId(avatar) &&
      `needs avatar_id: the avatar look's id from HeyGen, up to ${HEYGEN_ID_MOST} characters.`,
    voice !== undefined &&
      !isHeygenId(voice) &&
      `needs voice_id: the voice look's id from HeyGen, up to ${HEYGEN_ID_MOST} characters.`,
    ratio !== undefined &&
      !isRatio &&
      `has aspect_ratio ${jsonText(ratio)}; HeyGen takes ${HEYGEN_ASPECT_RATIOS.join(', ')}.`,
    resolution !== undefined &&
      !isResolution &&
      `has resolution ${jsonText(resolution)}; HeyGen takes ${HEYGEN_RESOLUTIONS.join(', ')}.`,
    seconds !== undefined &&
      !isLength &&
      `has seconds that is not a length from 1 to ${HEYGEN_SECONDS_MAX} seconds.`,
    reads.length !== 1 &&
      `reads ${reads.length} files; a HeyGen step reads one, the script the presenter says.`,
  ])
}

/**
 * The length is taken before any trimming, so the spaces around an id count towards the limit
 * although the parser trims them off afterwards.
 */
function isHeygenId(value: unknown): value is string {
  return isNotBlankUpTo(value, HEYGEN_ID_MOST)
}
