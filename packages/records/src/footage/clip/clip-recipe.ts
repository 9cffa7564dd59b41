import {
  isCount,
  isNegative,
  isNotBlank,
  isNotNegative,
  isNumber,
  isPositive,
  isWholePositive,
} from '../../core/parsed.ts'
import { by, needs, oneOf, optional, type Read, readerOf, resultReaderOf } from '../../core/shape.ts'

/** The ids of a Clip Post's steps, which are their folders. */
export const CLIP_STEPS = {
  clip: 'cp_clip',
  transcript: 'cp_said',
  framing: 'cp_framing',
  words: 'cp_words',
  checks: 'cp_checks',
  upload: 'cp_upload',
} as const
/** @kept The layout of a Clip Post's folder. */
export const CLIP_FOLDERS: readonly string[] = Object.values(CLIP_STEPS)

export const CLIP_FILES = {
  info: 'cp_clip/info.json',
  clip: 'cp_clip/clip.mp4',
  words: 'cp_said/words.json',
  transcript: 'cp_said/transcript.txt',
  framing: 'cp_framing/framing.json',
  video: 'cp_framing/final.mp4',
  cover: 'cp_framing/cover.jpg',
  coverMoment: 'cp_framing/cover.json',
  text: 'cp_words/text.json',
  report: 'cp_checks/report.json',
  upload: 'cp_upload/upload.json',
} as const

export const CLIP_TAKE_ACTION = 'clip_take'
export const CLIP_FRAMING_ACTION = 'clip_framing'
/** What the `clip` setting of the AI step holds that writes a Clip's words. */
export const CLIP_TEXT_MARK = 'clip'

/** How a Clip became an upright video; the words are English texts for `t`. */
export const CLIP_FRAMING_WORDS = {
  stacked_given: "Stacked: the Creator's camera on top, from Snipwell's box",
  stacked_found: "Stacked: the Creator's camera on top, found by Vellora",
  fitted: 'Fitted: no camera found, so the whole video sits over a blurred copy',
} as const
export type ClipFramingKind = keyof typeof CLIP_FRAMING_WORDS

export function isClipFramingKind(value: unknown): value is ClipFramingKind {
  return typeof value === 'string' && Object.hasOwn(CLIP_FRAMING_WORDS, value)
}

/** The problems follow the step's name in a sentence. */
export const readClipFramingSettings = resultReaderOf({
  action: needs(oneOf([CLIP_FRAMING_ACTION]), `needs settings.action "${CLIP_FRAMING_ACTION}".`),
  /** The sound's loudness in LUFS. */
  loudness: needs(isNegative, 'needs settings.loudness, a loudness in LUFS below 0.'),
  /** The highest true peak in dB. */
  truePeak: needs(isNumber, 'needs settings.truePeak, a true peak in dB.'),
  maxMegabytes: needs(isPositive, 'needs settings.maxMegabytes, a number of megabytes above 0.'),
})
export type ClipFramingSettings = Read<typeof readClipFramingSettings>

const readPicture = readerOf({ width: isWholePositive, height: isWholePositive, fps: isNumber })
const readBox = readerOf({ x: isNumber, y: isNumber, w: isNumber, h: isNumber })
const readLooked = readerOf({ frames: isWholePositive, saw: isNotNegative })

/** Reads what the Framing step notes of its work, in "framing.json". */
export const readClipFramingRecord = resultReaderOf(
  {
    kind: needs(isClipFramingKind, 'The framing is not stacked or fitted.'),
    words: needs(isNotBlank, 'The framing has no words.'),
    /** The Clip's own picture. */
    from: needs(by(readPicture), 'The note on the framing does not say what picture it was made from.'),
    camera: optional(needs(by(readBox), "The framing's camera is not a box.")),
    game: optional(needs(by(readBox), "The framing's gameplay is not a box.")),
    cover: optional(needs(by(readBox), "The framing's blurred part is not a box.")),
    /** In how many of the frames that were looked at a face was seen. */
    looked: optional(needs(by(readLooked), 'The note on the face finding is not a count of frames.')),
    /** How many lines of subtitles were burned in. */
    subtitles: needs(isCount, 'The framing does not say how many lines of subtitles it has.'),
  },
  'The note on the framing is not an object.',
)
export type ClipFramingRecord = Read<typeof readClipFramingRecord>
