import {
  fieldsOf,
  isOneOf,
  isRecord,
  isWholePositive,
  matchesPattern,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isPictureCount, PICTURES } from '../../posts/pipeline-format.ts'
import { PICTURE_RATIOS } from '../../posts/post-thumbnail.ts'
import { type PictureBox, type PictureRatio, type PictureSize, readPictureBox } from './post-pictures.ts'

/** Lists the pictures that a step made, in the step's folder. */
export const PICTURES_MANIFEST_FILE = 'pictures.json'
export const PICTURE_CHECKS_ACTION = 'picture_checks'

export type MadePicture = PictureSize & {
  /** Its name in the folder of the list. */
  readonly file: string
  readonly bytes: number
  readonly ratio: PictureRatio
  /** Where each line of its words lies; nowhere when another tool drew them. */
  readonly text: readonly PictureBox[]
  /** All its words. */
  readonly says?: string
}

export type MadePictures = {
  /** In the order in which they are posted. */
  readonly pictures: readonly MadePicture[]
  /** What the words were kept within. */
  readonly safe: PictureBox
  /** What a video Story's picture is the cover of. */
  readonly video?: { readonly file: string; readonly bytes: number }
}

const PICTURE_NAME = /^[A-Za-z0-9][A-Za-z0-9._-]{0,100}\.jpg$/
const VIDEO_NAME = /^[A-Za-z0-9][A-Za-z0-9._-]{0,100}\.mp4$/

export function parseMadePictures(value: unknown): ReadResult<MadePictures> {
  if (!isRecord(value) || !Array.isArray(value.pictures)) {
    return unreadable("The pictures' manifest is not an object with a list of pictures.")
  }
  const problems: string[] = []
  const count = value.pictures.length
  if (!isPictureCount(count)) {
    problems.push(`The manifest lists ${count} pictures; a Post has ${PICTURES.min} to ${PICTURES.max}.`)
  }
  const names = new Set<string>()
  const pictures = Array.from(value.pictures, (entry: unknown, index) =>
    readPicture(entry, names, problem => problems.push(`Picture ${index + 1} of the manifest ${problem}`)),
  ).filter(picture => picture !== undefined)
  const safe = readPictureBox(value.safe)
  if (!safe) problems.push('The manifest has no safe box.')
  const video = value.video === undefined ? undefined : readVideo(value.video)
  if (value.video !== undefined && !video) {
    problems.push("The manifest's video is not { file, bytes } with a plain .mp4 name.")
  }
  return safe && problems.length === 0
    ? { ok: true, value: { pictures, safe, ...(video && { video }) } }
    : { ok: false, problems }
}

function readPicture(
  value: unknown,
  names: Set<string>,
  addProblem: (problem: string) => void,
): MadePicture | undefined {
  if (!isRecord(value)) {
    addProblem('is not an object.')
    return undefined
  }
  const { file, width, height, bytes, ratio, says } = value
  const isFile = matchesPattern(PICTURE_NAME, file)
  if (!isFile) addProblem('has a file that is not a plain .jpg name.')
  else if (names.has(file)) addProblem(`repeats the file ${file}.`)
  else names.add(file)
  const isSize = isWholePositive(width) && isWholePositive(height)
  if (!isSize) addProblem('has no pixels.')
  if (!isWholePositive(bytes)) addProblem('has no bytes.')
  const isRatio = isOneOf(PICTURE_RATIOS, ratio)
  if (!isRatio) addProblem('is neither 4:5 nor 9:16.')
  const text = readBoxes(value.text)
  if (!text) addProblem('has text boxes that are not boxes.')
  const isSaid = says === undefined || typeof says === 'string'
  if (!isSaid) addProblem('has words that are not text.')
  return isFile && isSize && isWholePositive(bytes) && isRatio && text && isSaid
    ? { file, width, height, bytes, ratio, text, ...(says !== undefined && { says }) }
    : undefined
}

function readBoxes(value: unknown): readonly PictureBox[] | undefined {
  if (!Array.isArray(value)) return undefined
  const boxes = Array.from(value, readPictureBox).filter(box => box !== undefined)
  return boxes.length === value.length ? boxes : undefined
}

function readVideo(value: unknown): MadePictures['video'] {
  const { file, bytes } = fieldsOf(value)
  return matchesPattern(VIDEO_NAME, file) && isWholePositive(bytes) ? { file, bytes } : undefined
}
