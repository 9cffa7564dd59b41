import { isNumber, isWholePositive } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { type Read, readerOf } from '../../core/shape.ts'
import type { PICTURE_RATIOS } from '../../posts/post-thumbnail.ts'

export type PictureRatio = (typeof PICTURE_RATIOS)[number]
export type PictureSize = { readonly width: number; readonly height: number }

/** A part of a picture, in pixels from its top left corner. */
export const readPictureBox = readerOf({
  x: isNumber,
  y: isNumber,
  width: isWholePositive,
  height: isWholePositive,
})
export type PictureBox = Read<typeof readPictureBox>

/** What names a Post's picture. */
export type PostPicture = {
  readonly postId: string
  readonly version: number
  /** Its place in the Version, from 1. */
  readonly number: number
}

export const PICTURE_SIZES = {
  '4:5': { width: 1080, height: 1350 },
  '9:16': { width: 1080, height: 1920 },
} as const satisfies Readonly<Record<PictureRatio, PictureSize>>

export const PICTURE_MAX_BYTES = 8 * 1024 * 1024
/** The largest picture that the online service takes. */
export const PICTURE_UPLOAD_MAX_BYTES = 20 * 1024 * 1024
/** How long a signed link to a picture lasts. */
export const PICTURE_LINK_SECONDS = 3600
export const PICTURE_CONTENT_TYPE = 'image/jpeg'

const LINK_PREFIX = '/p/'
const FILE_ENDING = '.jpg'
const VERSION = /^[1-9]\d{0,5}$/
const NUMBER = /^[1-9]\d{0,2}$/

/** The ratio of a size of any scale. */
export function pictureRatioOf(width: number, height: number): PictureRatio | undefined {
  if (width * 5 === height * 4) return '4:5'
  return width * 16 === height * 9 ? '9:16' : undefined
}

/** The whole picture, as a box. */
export function pictureCanvas(ratio: PictureRatio): PictureBox {
  return { x: 0, y: 0, ...PICTURE_SIZES[ratio] }
}

/** Where the online service keeps a picture. */
export function pictureKey(postId: string, version: number, number: number): string {
  return `posts/${postId}/${version}/pictures/${number}${FILE_ENDING}`
}

export function readPictureKey(key: string): PostPicture | undefined {
  const [posts, postId, version, pictures, file, ...more] = key.split('/')
  return posts === 'posts' && pictures === 'pictures' && more.length === 0
    ? namedPicture(postId, version, file)
    : undefined
}

export function isPictureNumberText(text: string): boolean {
  return NUMBER.test(text)
}

/** The key of the picture that a signed link's path leads to. */
export function pictureKeyOfLinkPath(path: string): string | undefined {
  if (!path.startsWith(LINK_PREFIX)) return undefined
  const [postId, version, file, ...more] = path.slice(LINK_PREFIX.length).split('/')
  const picture = more.length === 0 ? namedPicture(postId, version, file) : undefined
  return picture && pictureKey(picture.postId, picture.version, picture.number)
}

function namedPicture(postId: unknown, version = '', file = ''): PostPicture | undefined {
  const number = file.endsWith(FILE_ENDING) ? file.slice(0, -FILE_ENDING.length) : ''
  return isRecordId(postId) && VERSION.test(version) && isPictureNumberText(number)
    ? { postId, version: Number(version), number: Number(number) }
    : undefined
}
