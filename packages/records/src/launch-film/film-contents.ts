import {
  fieldsOf,
  isNumber,
  isRecord,
  isText,
  type ReadResult,
  typedText,
  unreadable,
} from '../core/parsed.ts'

const LINES_MOST = 12
const TEXT_MOST = 400
const FRAMES_MOST = 60
/** The longest film, in seconds. */
const FILM_SECONDS_MOST = 100

/** What is in a launch film, as its Post sheet lists it. */
export type FilmContents = {
  readonly lines: readonly { readonly label: string; readonly text: string }[]
  /** The moments of the frames sheet, in seconds. */
  readonly frames: readonly number[]
}

export function readFilmContents(value: unknown): ReadResult<FilmContents> {
  if (!isRecord(value) || !Array.isArray(value.lines) || !Array.isArray(value.frames)) {
    return unreadable('The list of what is in the film has no lines and no frames.')
  }
  const { lines, frames } = value
  if (lines.length > LINES_MOST || frames.length > FRAMES_MOST) {
    return unreadable('The list of what is in the film is too long.')
  }
  const read = Array.from(lines, readLine).filter(line => line !== undefined)
  if (read.length < lines.length) {
    return unreadable('A line of the list of what is in the film is not a label and its words.')
  }
  return Array.from(frames).every(isFilmMoment)
    ? { ok: true, value: { lines: read, frames } }
    : unreadable('A frame of the film is not a moment within it.')
}

function readLine(value: unknown): FilmContents['lines'][number] | undefined {
  const fields = fieldsOf(value)
  const label = typedText(fields.label).trim()
  const text = typedText(fields.text).trim()
  const areShort = label.length <= TEXT_MOST && text.length <= TEXT_MOST
  return isText(label) && isText(text) && areShort ? { label, text } : undefined
}

function isFilmMoment(value: unknown): value is number {
  return isNumber(value) && value >= 0 && value <= FILM_SECONDS_MOST
}
