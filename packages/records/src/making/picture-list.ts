import { isOneOf, isRecord, isWholePositive, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { PICTURE_RATIOS } from '../posts/post-thumbnail.ts'

/** A finished picture of a Version. */
export type VersionPicture = {
  /** Its place in the order that people see, from 1. */
  readonly position: number
  /** Names its file and its link, whatever its place. */
  readonly number: number
  /** In bytes. */
  readonly size: number
  readonly width: number
  readonly height: number
  readonly ratio: (typeof PICTURE_RATIOS)[number]
}

export function readPictureList(body: unknown): ReadResult<readonly VersionPicture[]> {
  if (!isRecord(body) || !Array.isArray(body.pictures)) {
    return unreadable(t('It did not list the pictures.'))
  }
  const pictures: VersionPicture[] = []
  for (const [index, entry] of body.pictures.entries()) {
    const value = index + 1
    const picture = readPicture(entry)
    if (!picture) return unreadable(t('Picture {value} is not one this app can show.', { value }))
    if (picture.position !== value) return unreadable(t('The pictures are not in order.'))
    pictures.push(picture)
  }
  return { ok: true, value: pictures }
}

function readPicture(value: unknown): VersionPicture | undefined {
  if (!isRecord(value)) return undefined
  const { position, number, size, width, height, ratio } = value
  if (!isWholePositive(position) || !isWholePositive(number) || !isWholePositive(size)) return undefined
  if (!isWholePositive(width) || !isWholePositive(height) || !isOneOf(PICTURE_RATIOS, ratio)) return undefined
  return { position, number, size, width, height, ratio }
}
