import { t } from '../../core/words.ts'
import { needsNoTranslation, readsInLanguage } from '../said-in-language.ts'
import { type TextShape, textShape, valuesIn } from '../text-shapes.ts'

/** No Check writes a longer place; a damaged report may hold one. */
const LONGEST_PLACE = 10_000

const AND_MORE = / and (\d+) more$/
const BETWEEN_GROUPS = /;\s+/
/** Commas inside brackets separate no pieces. */
const BETWEEN_PIECES = /,\s+(?![^()]*\))/

const WITH_INSIDE = /^([^(]+?)\s*\((.*)\)$/s
const FILE_NAME = /^\S+\.(?:jpg|jpeg|png|webp|mp4|mov)$/i
const SECONDS_AND_QUOTE = /^(-?\d+(?:\.\d+)?) s( "[^"]*")?$/

/** Places that something may follow in brackets. */
const NUMBERED_PLACES = [
  'shots {first} and {second}',
  'pictures {first} and {second}',
  'lines {first} and {second}',
  'slides {first} and {second}',
  'shot {number}',
  'picture {number}',
  'line {number}',
  'slide {number}',
].map(place => textShape(place, 'i'))

const OTHER_PLACES = [
  '{from}–{to} s',
  '"{word}" at {seconds}',
  '"{word}" is heard as "{heardWord}" ({seconds})',
  '"{word}" is said but not shown ({seconds})',
  '"{word}" is shown but not heard ({seconds})',
  '"{word}" is shown where the script has "{scriptWord}" ({seconds})',
  '"{word}" of the script is not shown',
  '"{word}" is shown but is not in the script ({seconds})',
].map(place => textShape(place))

/** Translates the place of a problem. What has no translation is left out; null when nothing is left. */
export function checkPlaceWords(place: string): string | null {
  const text = place.trim()
  if (text === '') return null
  if (needsNoTranslation(text)) return text
  if (text.length > LONGEST_PLACE) return null
  const more = AND_MORE.exec(text)
  if (!more) return groupsTranslated(text)
  const value = checkPlaceWords(text.slice(0, more.index))
  return value === null ? null : t('{names} and {more} more', { names: value, more: more[1] ?? '' })
}

function groupsTranslated(text: string): string | null {
  const groups = text.split(BETWEEN_GROUPS).map(group => {
    const pieces = group.split(BETWEEN_PIECES).map(piece => pieceTranslated(piece.trim()))
    return pieces.filter(piece => piece !== null).join(', ')
  })
  return groups.filter(group => group !== '').join('; ') || null
}

function pieceTranslated(piece: string): string | null {
  const translated = numberedPlace(piece) ?? translatedByShape(OTHER_PLACES, piece) ?? momentOrFile(piece)
  return translated && readsInLanguage(translated) ? translated : null
}

function numberedPlace(piece: string): string | undefined {
  const [, outside = piece, inside = ''] = WITH_INSIDE.exec(piece) ?? []
  const place = translatedByShape(NUMBERED_PLACES, outside)
  const more = place && pieceTranslated(inside.trim())
  return more ? `${place} (${more})` : place
}

function translatedByShape(shapes: readonly TextShape[], text: string): string | undefined {
  for (const shape of shapes) {
    const values = valuesIn(shape, text)
    if (values) return t(shape.sentence, values)
  }
  return undefined
}

/** A moment, with what is heard or shown then, or a file. Quotes and names stay as they are. */
function momentOrFile(piece: string): string | undefined {
  const [, seconds, quote = ''] = SECONDS_AND_QUOTE.exec(piece) ?? []
  if (seconds !== undefined) return t('{seconds} s', { seconds }) + quote
  return FILE_NAME.test(piece) ? piece : undefined
}
