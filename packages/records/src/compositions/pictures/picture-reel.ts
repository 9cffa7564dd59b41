import { textStart } from '../../core/cut-text.ts'
import {
  checkedValue,
  fieldsOf,
  isNotBlank,
  isPositive,
  isRecord,
  isText,
  isWholeBetween,
  jsonText,
  type ReadResult,
  typedText,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { milliseconds } from '../../core/rounding.ts'
import { sumOf } from '../../core/sums.ts'
import { t } from '../../core/words.ts'
import { isPictureCount, PICTURES } from '../../posts/pipeline-format.ts'
import type { StepInputs } from '../../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'

export const PICTURE_REEL_ACTION = 'picture_reel'
export const PICTURE_REEL_FOLDER = 'reel'
export const PICTURE_REEL_FILES = { manifest: 'reel.json', video: 'reel.mp4' } as const
/** Where the manifest lies in a Post's folder. */
export const PICTURE_REEL_MANIFEST = `${PICTURE_REEL_FOLDER}/${PICTURE_REEL_FILES.manifest}`
/** The largest Reel that the online service takes. */
export const REEL_UPLOAD_MAX_BYTES = 200 * 1024 * 1024

/** How a Post's pictures become a Reel. */
export const PICTURE_REEL = {
  width: 1080,
  height: 1920,
  /** Each picture is fitted into this height. */
  pictureHeight: 1350,
  /** How long a picture is seen at least, with the swipes to it and from it. */
  secondsEach: 3,
  /** One whose words take longer to read is seen longer. */
  secondsBeforeReading: 1,
  secondsAWord: 1 / 3,
  swipeSeconds: 0.5,
  minSeconds: 5,
  maxSeconds: 90,
  framesPerSecond: 30,
} as const

/** When each picture of a Reel is seen. */
export type ReelTimes = {
  readonly slots: readonly { readonly start: number; readonly end: number }[]
  readonly seconds: number
}

/** What the Reel's step writes. */
export type MadeReel =
  | { readonly made: false; readonly reason: string }
  | ({ readonly made: true; readonly file: string; readonly bytes: number } & ReelFacts)

/** What the online service is told of a Reel. */
export type ReelFacts = {
  readonly seconds: number
  readonly pictures: number
  /** The music under it; without an id it is no Asset of the Library. */
  readonly track: { readonly assetId: string | null; readonly name: string }
}

type PictureReelInputs = StepInputs<(typeof INPUTS)[number]>

const INPUTS = ['pictures', 'words'] as const
const TRACK_NAME_MOST = 200
const MOOD_MOST = 80

export function parsePictureReelStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<PictureReelInputs> {
  const settings = fieldsOf(written)
  const { action, inputs } = settings
  const { pictures, words } = fieldsOf(inputs)
  return checkedValue(
    typeof pictures === 'string' && typeof words === 'string' ? { pictures, words } : undefined,
    [
      action !== PICTURE_REEL_ACTION &&
        t('needs settings.action "{action}" to make the Post\'s Reel (it has {given}).', {
          action: PICTURE_REEL_ACTION,
          given: jsonText(action),
        }),
      ...otherSettings(settings, ['action', 'inputs']).map(key =>
        t('has the setting "{key}", which the Reel does not have (only {known}).', { key, known: 'inputs' }),
      ),
      ...inputProblems(inputs, reads),
    ],
  )
}

/**
 * When the pictures of a Reel are seen: each is swiped away by the next, and the last is held until the end. `says` has
 * the words on each. Where they would take longer than a Reel may, all have the less time for them.
 */
export function pictureReelTimes(count: number, says: readonly string[] = []): ReelTimes {
  if (!isPictureCount(count)) {
    throw new RangeError(`A picture Reel has ${PICTURES.min} to ${PICTURES.max} pictures, not ${count}.`)
  }
  const { secondsEach, swipeSeconds, minSeconds, maxSeconds } = PICTURE_REEL
  const shortest = count * secondsEach - (count - 1) * swipeSeconds
  const longer = Array.from({ length: count }, (_, index) => readingSeconds(says[index] ?? '') - secondsEach)
  const share = Math.min(1, (maxSeconds - shortest) / Math.max(sumOf(longer), Number.EPSILON))
  let start = 0
  const slots = longer.map(more => {
    const slot = { start: milliseconds(start), end: milliseconds(start + secondsEach + more * share) }
    start = slot.end - swipeSeconds
    return slot
  })
  const seconds = Math.min(maxSeconds, Math.max(slots.at(-1)?.end ?? 0, minSeconds))
  return {
    slots: slots.map((slot, index) => (index === count - 1 ? { ...slot, end: seconds } : slot)),
    seconds,
  }
}

/** Not all languages write spaces. The first segmenter takes 70 ms, which no window may pay that only loads this. */
function readingSeconds(says: string): number {
  const { secondsEach, secondsBeforeReading, secondsAWord } = PICTURE_REEL
  const segments = new Intl.Segmenter(undefined, { granularity: 'word' }).segment(says)
  const words = Array.from(segments).filter(({ isWordLike }) => isWordLike).length
  return Math.max(secondsEach, secondsBeforeReading + words * secondsAWord)
}

export function parseMadeReel(value: unknown): ReadResult<MadeReel> {
  if (!isRecord(value)) return unreadable("The Reel's manifest is not an object.")
  const { made, reason } = value
  if (made === false) {
    return isText(reason)
      ? { ok: true, value: { made, reason } }
      : unreadable("The Reel's manifest says no Reel was made and not why.")
  }
  if (made !== true) return unreadable("The Reel's manifest does not say whether a Reel was made.")
  const { file, seconds, bytes, pictures } = value
  const { video } = PICTURE_REEL_FILES
  const { name, assetId = null } = fieldsOf(value.track)
  const isLength = isPositive(seconds) && seconds <= PICTURE_REEL.maxSeconds
  const isSize = isWholeBetween(bytes, 1, REEL_UPLOAD_MAX_BYTES)
  const isName = isNotBlank(name) && [...name].length <= TRACK_NAME_MOST
  const isAsset = assetId === null || isRecordId(assetId)
  return checkedValue(
    isLength && isSize && isPictureCount(pictures) && isName && isAsset
      ? { made, file: video, seconds, bytes, pictures, track: { assetId, name: name.trim() } }
      : undefined,
    [
      file !== video && t("The Reel's file is not {video}.", { video }),
      !isLength && t("The Reel's length is not between 0 and 90 seconds."),
      !isSize && t("The Reel's size is not a number of bytes the online service takes."),
      !isPictureCount(pictures) && t('The Reel does not say how many pictures it is made of.'),
      !isName && t('The Reel does not name its track.'),
      !isAsset && t("The Reel's track is an Asset with an id that is no id."),
    ],
  )
}

/** The feeling by which a Post's track is picked, as its words tell it. */
export function reelMoodOf(words: unknown): string {
  return textStart(typedText(fieldsOf(words).mood).trim(), MOOD_MOST)
}

export function reelFactsOf({ seconds, pictures, track }: ReelFacts): ReelFacts {
  return { seconds, pictures, track }
}

function inputProblems(inputs: unknown, reads: readonly string[]): readonly (string | false)[] {
  if (!isRecord(inputs)) {
    return [
      t('needs inputs in its settings: which of its reads is the {inputs}.', {
        inputs: 'pictures and the words',
      }),
    ]
  }
  return [
    ...INPUTS.map(name => {
      const path = inputs[name]
      if (typeof path !== 'string') {
        return t('needs the {name} among its inputs, as one of the paths it reads.', { name })
      }
      return (
        !reads.includes(path) &&
        t('has {name} {given} in its inputs, but does not read it.', { name, given: jsonText(path) })
      )
    }),
    ...otherSettings(inputs, INPUTS).map(name =>
      t('has the input "{name}", which the Reel does not have (only {known}).', {
        name,
        known: INPUTS.join(', '),
      }),
    ),
  ]
}
