import {
  isRecord,
  isString,
  isWholePositive,
  matchesPattern,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import {
  matching,
  needs,
  oneOf,
  optional,
  type Read,
  readerOf,
  resultReaderOf,
  wholeListOf,
  within,
} from '../../core/shape.ts'
import { isPictureCount, PICTURES } from '../../posts/pipeline-format.ts'
import { PICTURE_RATIOS } from '../../posts/post-thumbnail.ts'
import { type PictureBox, readPictureBox } from './post-pictures.ts'

/** Lists the pictures that a step made, in the step's folder. */
export const PICTURES_MANIFEST_FILE = 'pictures.json'
export const PICTURE_CHECKS_ACTION = 'picture_checks'

export type MadePicture = Read<ReturnType<typeof pictureReader>>

const VIDEO_NAME = /^[A-Za-z0-9][A-Za-z0-9._-]{0,100}\.mp4$/
const readVideo = readerOf({ file: matching(VIDEO_NAME), bytes: isWholePositive })

export type MadePictures = {
  /** In the order in which they are posted. */
  readonly pictures: readonly MadePicture[]
  /** What the words were kept within. */
  readonly safe: PictureBox
  /** What a video Story's picture is the cover of. */
  readonly video?: Read<typeof readVideo>
}

const PICTURE_NAME = /^[A-Za-z0-9][A-Za-z0-9._-]{0,100}\.jpg$/

export function parseMadePictures(value: unknown): ReadResult<MadePictures> {
  if (!isRecord(value) || !Array.isArray(value.pictures)) {
    return unreadable("The pictures' manifest is not an object with a list of pictures.")
  }
  const problems: string[] = []
  const count = value.pictures.length
  if (!isPictureCount(count)) {
    problems.push(`The manifest lists ${count} pictures; a Post has ${PICTURES.min} to ${PICTURES.max}.`)
  }
  const readPicture = pictureReader()
  const pictures = Array.from(value.pictures, (entry: unknown, index) => {
    const picture = readPicture(entry)
    if (picture.ok) return picture.value
    problems.push(...picture.problems.map(problem => `Picture ${index + 1} of the manifest ${problem}`))
    return undefined
  }).filter(picture => picture !== undefined)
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

/** Reads the pictures of one list. Each problem ends a sentence that names the picture. */
function pictureReader() {
  const names = new Set<string>()
  return resultReaderOf(
    {
      /** Its name in the folder of the list. */
      file: within(file => readName(file, names)),
      width: needs(isWholePositive, 'has no pixels.'),
      height: needs(isWholePositive, 'has no pixels.'),
      bytes: needs(isWholePositive, 'has no bytes.'),
      ratio: needs(oneOf(PICTURE_RATIOS), 'is neither 4:5 nor 9:16.'),
      /** Where each line of its words lies; nowhere when another tool drew them. */
      text: needs(wholeListOf(readPictureBox), 'has text boxes that are not boxes.'),
      /** All its words. */
      says: optional(needs(isString, 'has words that are not text.')),
    },
    'is not an object.',
  )
}

function readName(file: unknown, names: Set<string>): ReadResult<string> {
  if (!matchesPattern(PICTURE_NAME, file)) return unreadable('has a file that is not a plain .jpg name.')
  if (names.has(file)) return unreadable(`repeats the file ${file}.`)
  names.add(file)
  return { ok: true, value: file }
}
