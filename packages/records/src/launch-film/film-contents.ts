/*
 * Tells what is in a finished film as labelled lines, picks the moments of its frames sheet, and
 * reads such a list back from an unknown value. Writing and reading share the same limits on text,
 * frames and moments, so a change to one side must hold for the other. Writing cuts or leaves out
 * what doesn't fit, whereas reading refuses the whole list at the first fault.
 */
import type { VideoFacts } from '../checks/video-facts.ts'
import { clamp } from '../core/clamp.ts'
import { textStart } from '../core/cut-text.ts'
import { isNumber, isRecord, isTextUpTo, type ReadResult, trimmedText, unreadable } from '../core/parsed.ts'
import { toDecimals } from '../core/rounding.ts'
import { by, type Read, readable, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { clockLength } from '../footage/uploaded/uploaded-clip-info.ts'
import type { LaunchFilmBrief } from './brief.ts'
import { LAUNCH_FILM } from './launch-film.ts'
import type { LaunchFilmScreens } from './screens.ts'
import type { LaunchFilmSelfCheck, LaunchFilmSound } from './step-reports.ts'

/** How far apart the frames of the frames sheet are. */
export const FRAMES_EVERY_SECONDS = 2.8

/**
 * The writer below makes at most seven lines, so this leaves room for more before the reader
 * refuses a list.
 */
const LINES_MOST = 12
const TEXT_MOST = 400
const FRAMES_MOST = 60

/**
 * `readWords` is declared further down; this works because function declarations are hoisted, and
 * a `const` arrow function there would fail when the module loads.
 */
const readLine = readerOf({ label: by(readWords), text: by(readWords) })

/** What is in a launch film, as its Post sheet lists it. */
export type FilmContents = {
  readonly lines: readonly Read<typeof readLine>[]
  /** The moments of the frames sheet, in seconds. */
  readonly frames: readonly number[]
}

type Shown = {
  readonly facts: VideoFacts
  readonly brief: LaunchFilmBrief | undefined
  readonly screens: LaunchFilmScreens | undefined
  readonly sound: LaunchFilmSound
  readonly selfCheck: LaunchFilmSelfCheck
  /** How many frames the frames sheet shows. */
  readonly frames: number
}

/** The moments of a film's frames sheet, as many as the list of what is in the film may tell. */
export function frameMoments(seconds: number): readonly number[] {
  // A film has no frame at the moment of its end.
  const count = isNumber(seconds) ? Math.ceil(toDecimals(seconds / FRAMES_EVERY_SECONDS, 3)) : 1
  // The clamp gives even a film of 0 s its first frame and stops at 60. The filter then drops
  // moments past the longest film: 240 s asks for 86 frames, is held to 60, and keeps only those
  // that `readFilmContents` would accept. The rounding of the count matters too: 84 / 2.8 comes
  // out a hair above 30 in floating point, and would be rounded up to a 31st frame at 84 s.
  return Array.from({ length: clamp(count, 1, FRAMES_MOST) }, (_, place) =>
    toDecimals(place * FRAMES_EVERY_SECONDS, 1),
  ).filter(isFilmMoment)
}

/** What is in a film, line by line. */
export function launchFilmContents(shown: Shown): FilmContents['lines'] {
  const { brief } = shown
  const lines: readonly (readonly [label: string, text: string | undefined])[] = [
    [t('Film'), filmWords(shown.facts)],
    [t('Features'), brief?.features.map(({ heading }) => heading).join(', ')],
    [t('Words'), brief && spokenWords(brief)],
    [t('Screens'), screensWords(shown.screens)],
    [t('Music'), musicWords(shown.sound)],
    [t('Self-check'), selfCheckWords(shown.selfCheck)],
    [t('Frames sheet'), sheetWords(shown.frames)],
  ]
  // An undefined text drops its line, so a film without a brief has no Features and no Words. The
  // others say 'None' or 'Not run' instead. The cut is at the length up to which `readWords`
  // accepts a text.
  return lines.flatMap(([label, text]) =>
    text === undefined ? [] : [{ label, text: textStart(text, TEXT_MOST) }],
  )
}

export function readFilmContents(value: unknown): ReadResult<FilmContents> {
  if (!isRecord(value) || !Array.isArray(value.lines) || !Array.isArray(value.frames)) {
    return unreadable('The list of what is in the film has no lines and no frames.')
  }
  const { lines, frames } = value
  // Tested before the entries are read, so an overlong list is refused without going through it.
  if (lines.length > LINES_MOST || frames.length > FRAMES_MOST) {
    return unreadable('The list of what is in the film is too long.')
  }
  const read = readable(lines, readLine)
  // `readable` leaves out entries that don't fit the form, so a shorter result means that at least
  // one line was wrong.
  if (read.length < lines.length) {
    return unreadable('A line of the list of what is in the film is not a label and its words.')
  }
  // `every` skips the holes of a sparse array; `Array.from` turns them into undefined, which is no
  // moment and is refused.
  return Array.from(frames).every(isFilmMoment)
    ? { ok: true, value: { lines: read, frames } }
    : unreadable('A frame of the film is not a moment within it.')
}

function filmWords(facts: VideoFacts): string | undefined {
  if (!facts.readable || !isNumber(facts.seconds)) return undefined
  const { seconds, width, height } = facts
  // The length is rounded to whole seconds: 59.6 s is told as 1:00.
  return t('{length}, {width}×{height}, wide', { length: clockLength(seconds), width, height })
}

function spokenWords({ problem, slogan, url }: LaunchFilmBrief): string {
  return url === ''
    ? t('"{problem}", {slogan}', { problem, slogan })
    : t('"{problem}", {slogan}, {url}', { problem, slogan, url })
}

function screensWords(screens: LaunchFilmScreens | undefined): string {
  const count = screens?.pictures.length ?? 0
  if (!screens || count === 0) return t('None')
  if (screens.source === 'uploaded') return t('{count} uploaded screenshots', { count })
  const { features = [] } = screens
  if (features.length === 0) return t('{count} captured from the product', { count })
  // Features with 2 and 3 presses are told as 5 presses in 2 features. The number of pictures is
  // used only when no features are listed.
  const presses = features.reduce((sum, feature) => sum + feature.presses.length, 0)
  return t('{presses} presses in {features} features, captured from the product', {
    presses,
    features: features.length,
  })
}

function musicWords({ music, keyTaps }: LaunchFilmSound): string {
  if (!music) return t('None yet')
  return keyTaps ? t('{title}, with key taps', { title: music.title }) : music.title
}

function selfCheckWords(check: LaunchFilmSelfCheck): string {
  if (!check.ran) return t('Not run')
  const { passed, fixed: count, notes = [] } = check
  // Failing comes first: notes and fixes are told only for a page that passed.
  if (!passed) return t('Found things it could not fix')
  if (notes.length > 0) {
    return count === 0 ? t('Passed, with notes') : t('Passed, {count} fixed, with notes', { count })
  }
  return count === 0 ? t('Passed') : t('Passed, {count} fixed', { count })
}

function sheetWords(count: number): string {
  return count === 0
    ? t('None')
    : t('{count} frames, one every {seconds} s', { count, seconds: FRAMES_EVERY_SECONDS })
}

function readWords(value: unknown): string | undefined {
  const words = trimmedText(value)
  return isTextUpTo(words, TEXT_MOST) ? words : undefined
}

/**
 * Both ends count as moments of a film: 0 and `maxSeconds` itself are accepted. It serves the
 * writer as a filter and the reader as a test.
 */
function isFilmMoment(value: unknown): value is number {
  return isNumber(value) && value >= 0 && value <= LAUNCH_FILM.maxSeconds
}
