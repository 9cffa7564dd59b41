import { isRecord, isText, isWholePositive, type ReadResult, unreadable } from '../core/parsed.ts'
import { oneOf, optional, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { PICTURE_RATIOS } from '../posts/post-thumbnail.ts'

/** A finished picture of a Version. */
const readPicture = readerOf({
  /** Its place in the order that people see, from 1. */
  position: isWholePositive,
  /** Names its file and its link, whatever its place. */
  number: isWholePositive,
  /** In bytes. */
  size: isWholePositive,
  width: isWholePositive,
  height: isWholePositive,
  ratio: oneOf(PICTURE_RATIOS),
  /** All words on it, where Vellora put them there. */
  says: optional(isText),
})
export type VersionPicture = Read<typeof readPicture>

export function readPictureList(body: unknown): ReadResult<readonly VersionPicture[]> {
  if (!isRecord(body) || !Array.isArray(body.pictures)) {
    return unreadable(t('It did not list the pictures.'))
  }
  const pictures: VersionPicture[] = []
  for (const [index, entry] of body.pictures.entries()) {
    const value = index + 1
    const picture = readPicture(entry)
    if (!picture) return unreadable(t('Picture {number} is not one this app can show.', { number: value }))
    if (picture.position !== value) return unreadable(t('The pictures are not in order.'))
    pictures.push(picture)
  }
  return { ok: true, value: pictures }
}
