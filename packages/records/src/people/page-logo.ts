import { describeFileSize } from '../core/file-size.ts'
import { type CheckResult, isNumber, isRecord } from '../core/parsed.ts'
import { hasBytesAt, pictureType } from '../core/picture-type.ts'
import { isRecordId } from '../core/record-id.ts'
import { t, type WordValues } from '../core/words.ts'

export const PAGE_LOGO_MIME = { png: 'image/png', jpeg: 'image/jpeg', svg: 'image/svg+xml' } as const
/** The largest picture file that the window takes, and the largest side of a picture it opens. */
export const PAGE_LOGO_FILE_MAX_BYTES = 5 * 1024 * 1024
export const PAGE_LOGO_PICTURE_MAX_SIDE = 8000
/** The stored logo is a square PNG within these limits. */
export const PAGE_LOGO_MAX_BYTES = 2 * 1024 * 1024
export const PAGE_LOGO_SIDE_MIN = 128
export const PAGE_LOGO_SIDE_MAX = 512

const IHDR = [73, 72, 68, 82]
const HEADER_BYTES = 24

export type LogoProblem =
  | { readonly rule: 'type' | 'empty' | 'unreadable' }
  | { readonly rule: 'too_large'; readonly bytes: number; readonly limit: number }
  | {
      readonly rule: 'too_small' | 'too_big_picture' | 'not_square'
      readonly width: number
      readonly height: number
    }

/** What is wrong with a picture, whatever it is for. These are English texts for `t`. */
const TEXTS_FOR_ALL = {
  empty: 'That file is empty. Pick the picture again.',
  unreadable: 'Vellora could not open that picture. Pick another file, or save the picture again as a PNG.',
}

const LOGO_TEXTS: Readonly<Record<Exclude<LogoProblem['rule'], keyof typeof TEXTS_FOR_ALL>, string>> = {
  type: 'A logo has to be a PNG, JPG or SVG picture. Pick one of those, or save the picture as one of them first.',
  too_large:
    'That file is {size}, and a logo can be at most {most}. Pick a smaller file, or save the picture again at a smaller size.',
  too_small:
    'That picture is {width} by {height} pixels. A logo needs at least {least} by {least} to stay sharp. Pick a bigger picture.',
  too_big_picture:
    'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {most} pixels on a side, or as an SVG.',
  not_square:
    'A logo has to be square. Pick the picture again: Vellora crops it to a square from the middle.',
}

/** Holds a stored logo to its limits by its first bytes; the rest of the picture is not read. */
export function checkStoredLogo(bytes: Uint8Array): CheckResult<{ readonly side: number }, LogoProblem> {
  const size = bytes.length
  if (size === 0) return refused({ rule: 'empty' })
  if (size > PAGE_LOGO_MAX_BYTES) {
    return refused({ rule: 'too_large', bytes: size, limit: PAGE_LOGO_MAX_BYTES })
  }
  if (size < HEADER_BYTES || pictureType(bytes) !== 'image/png' || !hasBytesAt(bytes, 12, IHDR)) {
    return refused({ rule: 'type' })
  }
  const header = new DataView(bytes.buffer, bytes.byteOffset, HEADER_BYTES)
  const width = header.getUint32(16)
  const height = header.getUint32(20)
  if (width !== height) return refused({ rule: 'not_square', width, height })
  if (width < PAGE_LOGO_SIDE_MIN) return refused({ rule: 'too_small', width, height })
  if (width > PAGE_LOGO_SIDE_MAX) return refused({ rule: 'too_big_picture', width, height })
  return { ok: true, value: { side: width } }
}

export function pageLogoProblemText(problem: LogoProblem): string {
  return pictureProblemText(problem, LOGO_TEXTS)
}

export function pictureProblemText(problem: LogoProblem, texts: typeof LOGO_TEXTS): string {
  return t({ ...TEXTS_FOR_ALL, ...texts }[problem.rule], valuesOf(problem))
}

/** The id of a Page's logo. */
export function readPageLogo(value: unknown): string | null {
  return isRecordId(value) ? value : null
}

/** The problem that the online service gives with a refused picture. */
export function readPageLogoProblem(value: unknown): LogoProblem | null {
  if (!isRecord(value)) return null
  const { rule, bytes, limit, width, height } = value
  switch (rule) {
    case 'type':
    case 'empty':
    case 'unreadable':
      return { rule }
    case 'too_large':
      return isNumber(bytes) && isNumber(limit) ? { rule, bytes, limit } : null
    case 'too_small':
    case 'too_big_picture':
    case 'not_square':
      return isNumber(width) && isNumber(height) ? { rule, width, height } : null
    default:
      return null
  }
}

function valuesOf(problem: LogoProblem): WordValues | undefined {
  if ('bytes' in problem) {
    return { size: describeFileSize(problem.bytes), most: describeFileSize(problem.limit) }
  }
  if (!('width' in problem)) return undefined
  const { width, height } = problem
  return { width, height, least: PAGE_LOGO_SIDE_MIN, most: PAGE_LOGO_PICTURE_MAX_SIDE }
}

function refused(problem: LogoProblem): CheckResult<never, LogoProblem> {
  return { ok: false, problems: [problem] }
}
