import { QUOTE_PICTURE_ACTION, readQuoteAnswer } from '../../compositions/pictures/quote-picture.ts'
import { picturesIn, readSwipeAnswer } from '../../compositions/pictures/swipe-pictures.ts'
import type { ReadResult } from '../../core/parsed.ts'
import type { CanvaPictures } from './canva-step.ts'

/** The words of one picture; `detail` is empty when it has no smaller ones. */
export type PictureWords = { readonly text: string; readonly detail: string }

/** The words of each picture, from the file that the free way would read them from. */
export function canvaPictureWords(
  { standIn, looks, pictures }: CanvaPictures,
  file: unknown,
): ReadResult<readonly PictureWords[]> {
  if (standIn.action === QUOTE_PICTURE_ACTION) {
    const read = readQuoteAnswer(file, looks)
    return read.ok ? { ok: true, value: [{ text: read.value.quote, detail: read.value.author }] } : read
  }
  // The Pipeline may have wanted another number than its Recipe was started with.
  const read = readSwipeAnswer(file, looks, picturesIn(file) ?? pictures)
  return read.ok ? { ok: true, value: read.value.slides.map(({ text, detail }) => ({ text, detail })) } : read
}

/** What a Post's people are told when Canva could not make its pictures. */
export function canvaFreeWayNote(why: string): string {
  return `Canva could not make these pictures (${why}), so they were made the free Built-in way.`
}
