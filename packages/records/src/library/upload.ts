import { DAY_MS } from '../core/calendar-days.ts'
import { isWholePositive } from '../core/parsed.ts'

const MEBIBYTE = 1024 * 1024

/** The largest file of each kind in a Post's upload. */
export const UPLOAD_MAX_BYTES = {
  video: 500 * MEBIBYTE,
  cover: 10 * MEBIBYTE,
  story: 100 * MEBIBYTE,
} as const
export const UPLOAD_MIN_PART_BYTES = 8 * MEBIBYTE
export const UPLOAD_LINK_SECONDS = 60 * 60
/** How long an unfinished upload can be taken up again. */
export const UPLOAD_RESUME_DAYS = 6

const MD5 = /^[0-9a-f]{32}$/

export type UploadPart = { readonly partNumber: number; readonly size: number }

/** A part that the storage has already. */
export type HeldPart = UploadPart & { readonly etag: string }

/** The parts in the storage's XML list; what does not read as a part is passed over. */
export function readHeldParts(answer: string): readonly HeldPart[] {
  const elements = answer.split('<Part>').slice(1)
  return elements.flatMap(element => {
    const end = element.indexOf('</Part>')
    return end < 0 ? [] : readPart(element.slice(0, end))
  })
}

/** Our parts that the storage may hold already, each beside the one it holds. */
export function partsToCompare<Part extends UploadPart>(
  parts: readonly Part[],
  heldParts: readonly HeldPart[],
): readonly { readonly part: Part; readonly held: HeldPart }[] {
  // A large file has ten thousand parts: to look through them all for each takes the better part of a second.
  const byNumber = Map.groupBy(heldParts, ({ partNumber }) => partNumber)
  return parts.flatMap(part => {
    const held = byNumber.get(part.partNumber)?.find(({ size }) => size === part.size)
    return held ? [{ part, held }] : []
  })
}

/** Whether a held part has our bytes. An ETag that is no MD5 does not say. */
export function heldPartIsSame({ etag }: HeldPart, md5: string): boolean {
  const storedTag = etag.toLowerCase()
  return MD5.test(storedTag) && storedTag === md5
}

export function canResumeUpload(startedAt: string, now: number): boolean {
  return now - Date.parse(startedAt) < UPLOAD_RESUME_DAYS * DAY_MS
}

function readPart(element: string): readonly HeldPart[] {
  const partNumber = Number(tagText(element, 'PartNumber'))
  const size = Number(tagText(element, 'Size'))
  const etag = unquoted(tagText(element, 'ETag'))
  return isWholePositive(partNumber) && isWholePositive(size) && etag ? [{ partNumber, size, etag }] : []
}

function tagText(element: string, tag: string): string {
  return new RegExp(`<${tag}>([^<]*)</${tag}>`).exec(element)?.[1] ?? ''
}

function unquoted(text: string): string {
  return text.replaceAll('&quot;', '"').replace(/^"/, '').replace(/"$/, '')
}
