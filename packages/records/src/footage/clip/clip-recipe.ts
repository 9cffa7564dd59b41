import {
  fieldsOf,
  isCount,
  isNotBlank,
  isNotNegative,
  isNumber,
  isPositive,
  isRecord,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { readFields } from '../../core/read-fields.ts'
import type { ClipBox } from './clip.ts'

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

export type ClipFramingSettings = {
  readonly action: typeof CLIP_FRAMING_ACTION
  /** The sound's loudness in LUFS. */
  readonly loudness: number
  /** The highest true peak in dB. */
  readonly truePeak: number
  readonly maxMegabytes: number
}

/** What the Framing step notes of its work, in "framing.json". */
export type ClipFramingRecord = {
  readonly kind: ClipFramingKind
  readonly words: string
  /** The Clip's own picture. */
  readonly from: { readonly width: number; readonly height: number; readonly fps: number }
  readonly camera?: ClipBox
  readonly game?: ClipBox
  readonly cover?: ClipBox
  /** In how many of the frames that were looked at a face was seen. */
  readonly looked?: { readonly frames: number; readonly saw: number }
  /** How many lines of subtitles were burned in. */
  readonly subtitles: number
}

export function isClipFramingKind(value: unknown): value is ClipFramingKind {
  return typeof value === 'string' && Object.hasOwn(CLIP_FRAMING_WORDS, value)
}

/** The problems follow the step's name in a sentence. */
export function readClipFramingSettings(value: unknown): ReadResult<ClipFramingSettings> {
  const { action, loudness, truePeak, maxMegabytes } = fieldsOf(value)
  if (action !== CLIP_FRAMING_ACTION) return unreadable(`needs settings.action "${CLIP_FRAMING_ACTION}".`)
  return readFields(addProblem => ({
    action,
    loudness:
      isNumber(loudness) && loudness < 0
        ? loudness
        : addProblem('needs settings.loudness, a loudness in LUFS below 0.'),
    truePeak: isNumber(truePeak) ? truePeak : addProblem('needs settings.truePeak, a true peak in dB.'),
    maxMegabytes: isPositive(maxMegabytes)
      ? maxMegabytes
      : addProblem('needs settings.maxMegabytes, a number of megabytes above 0.'),
  }))
}

export function readClipFramingRecord(value: unknown): ReadResult<ClipFramingRecord> {
  if (!isRecord(value)) return unreadable('The note on the framing is not an object.')
  const { kind, words, subtitles } = value
  const read = readFields(addProblem => {
    const ifPresent = <Part>(
      part: unknown,
      readPart: (part: unknown) => Part | undefined,
      problem: string,
    ) => (part === undefined ? null : (readPart(part) ?? addProblem(problem)))
    return {
      kind: isClipFramingKind(kind) ? kind : addProblem('The framing is not stacked or fitted.'),
      words: isNotBlank(words) ? words : addProblem('The framing has no words.'),
      from:
        readPicture(value.from) ??
        addProblem('The note on the framing does not say what picture it was made from.'),
      camera: ifPresent(value.camera, readBox, "The framing's camera is not a box."),
      game: ifPresent(value.game, readBox, "The framing's gameplay is not a box."),
      cover: ifPresent(value.cover, readBox, "The framing's blurred part is not a box."),
      looked: ifPresent(value.looked, readLooked, 'The note on the face finding is not a count of frames.'),
      subtitles: isCount(subtitles)
        ? subtitles
        : addProblem('The framing does not say how many lines of subtitles it has.'),
    }
  })
  if (!read.ok) return read
  const { camera, game, cover, looked, ...record } = read.value
  return {
    ok: true,
    value: {
      ...record,
      ...(camera && { camera }),
      ...(game && { game }),
      ...(cover && { cover }),
      ...(looked && { looked }),
    },
  }
}

function readPicture(value: unknown): ClipFramingRecord['from'] | undefined {
  const { width, height, fps } = fieldsOf(value)
  return isWholePositive(width) && isWholePositive(height) && isNumber(fps)
    ? { width, height, fps }
    : undefined
}

function readBox(value: unknown): ClipBox | undefined {
  const { x, y, w, h } = fieldsOf(value)
  return isNumber(x) && isNumber(y) && isNumber(w) && isNumber(h) ? { x, y, w, h } : undefined
}

function readLooked(value: unknown): ClipFramingRecord['looked'] {
  const { frames, saw } = fieldsOf(value)
  return isWholePositive(frames) && isNotNegative(saw) ? { frames, saw } : undefined
}
