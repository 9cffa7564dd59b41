/*
 * Reads the sound of a film's plan from an unknown value into a typed plan, or into a list of
 * sentences on what is wrong. Tempo, bars, opening and fade are checked first, because they make
 * the clock by which scenes and typed lines are then judged. After that, problems are gathered
 * rather than returned at the first, and a single one refuses the plan. The schema describes the
 * same form, with some limits shared and others written in both places, which have to be changed
 * together.
 */
import {
  allRead,
  fieldsOf,
  givenText,
  isNotBlank,
  isNotNegative,
  isNumber,
  isRecord,
  isShare,
  isWholeBetween,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { closedObject, listField, textField } from '../../recipes/answer-fields.ts'
import type { StepSchema } from '../../recipes/answer-schema.ts'
import { LAUNCH_FILM } from '../launch-film.ts'
import { barStart, type FilmClock, LAUNCH_FILM_SOUND, plannedSeconds } from './sound-numbers.ts'

/** In each of the plan's lists. */
const MOST_LINES = 60
/**
 * Measured by `text.length`, so a character that takes two UTF-16 units, as many emoji do, counts
 * as two.
 */
const LONGEST_LINE = 240

const LEAST_BARS = 8
/**
 * Fractions are allowed because the frame of each letter is rounded up: at the usual 1.5, letters
 * fall 0, 2, 3 and 5 frames after the first.
 */
const FRAMES_PER_LETTER = { min: 0.5, max: 6, usual: 1.5 }

/** A film's clock, its scenes and its typed lines; the times are in seconds. */
export type LaunchFilmSoundPlan = {
  readonly bpm: number
  readonly bars: number
  /** The quiet before the first bar. */
  readonly open: number
  readonly fadeBars: number
  readonly fps: number
  /**
   * Kept in the order the plan lists them, which need not be the order of time; inTimeOrder sorts
   * them where that matters.
   */
  readonly scenes: readonly FilmScene[]
  readonly typed: readonly TypedLine[]
}

export type FilmScene = { readonly id: string; readonly start: number }

/**
 * `swap` and `input` are either true or absent, never false.
 */
export type TypedLine = {
  readonly text: string
  readonly start: number
  readonly framesPerLetter: number
  /** A word that replaces the one before it. */
  readonly swap?: true
  /** Typed into an input of the product. */
  readonly input?: true
}

/** The sentences are for the AI that wrote the plan: as many at once as can be told. */
export function readLaunchFilmSoundPlan(
  value: unknown,
  fps: number = LAUNCH_FILM.fps,
): ReadResult<LaunchFilmSoundPlan> {
  if (!isRecord(value)) return unreadable('The plan is not an object.')
  // Tempo and bars stand at the top of the plan and the rest under `sound`. Without `sound` the
  // defaults apply, and the plan has no scenes and no typed lines.
  const { bpm, bars, sound = {} } = value
  if (!isRecord(sound)) return unreadable("The plan's sound is not an object.")
  // The defaults stand in only for a missing value; a null goes on to the checks below.
  const { open = 0, fadeBars = LAUNCH_FILM_SOUND.fadeBars } = sound
  const { tempo, filmSeconds } = LAUNCH_FILM_SOUND
  // Each check is kept in a constant so that all four failures can be told together, while
  // TypeScript still narrows the values after the return.
  const isTempo = isNumber(bpm) && bpm >= tempo.min && bpm <= tempo.max
  const isBars = isWholeBetween(bars, LEAST_BARS)
  const isOpen = isShare(open)
  const isFade = isWholeBetween(fadeBars, 1, 4)
  if (!isTempo || !isBars || !isOpen || !isFade) {
    const problems = [
      !isTempo && `The plan's bpm ${givenText(bpm)} is not a tempo between ${tempo.min} and ${tempo.max}.`,
      !isBars && `The plan's bars ${givenText(bars)} is not a whole number of at least ${LEAST_BARS}.`,
      !isOpen && "The plan's sound.open is not a number of seconds from 0 to 1.",
      !isFade && "The plan's sound.fadeBars is not a whole number from 1 to 4.",
    ]
    return { ok: false, problems: problems.filter(problem => problem !== false) }
  }

  // At 120 BPM with an opening of 0.25 s, 32 bars make 64.25 s. No scene or line may start at or
  // after that.
  const clock = { bpm, open, seconds: plannedSeconds({ bpm, open, bars }) }
  // Places count from 1, as they are quoted in the sentences.
  const scenes = allRead(listed(sound.scenes).map((scene, index) => readScene(scene, index + 1, clock, fps)))
  const typed = allRead(listed(sound.typed).map((line, index) => readTypedLine(line, index + 1, clock)))
  // Length, list and item problems are told together, so one answer can mend them all.
  const problems = [
    ...(clock.seconds < filmSeconds.min || clock.seconds > filmSeconds.max
      ? [
          `${bars} bars at ${bpm} BPM make a ${clock.seconds.toFixed(1)} s film; a launch film is ${filmSeconds.min} to ${filmSeconds.max} s.`,
        ]
      : []),
    ...listProblems('scenes', sound.scenes),
    ...listProblems('typed', sound.typed),
    ...[scenes, typed].flatMap(read => (read.ok ? [] : read.problems)),
  ]
  if (!scenes.ok || !typed.ok || problems.length > 0) return { ok: false, problems }
  return { ok: true, value: { bpm, bars, open, fadeBars, fps, scenes: scenes.value, typed: typed.value } }
}

/** Equal starts keep their order. */
export function inTimeOrder<Timed extends { readonly start: number }>(
  list: readonly Timed[],
): readonly Timed[] {
  // Sorts a copy, so the plan's own list keeps its order.
  return list.toSorted((one, other) => one.start - other.start)
}

/** The form of the sound in a film's plan. */
export function launchFilmSoundSchema(): StepSchema {
  const start = { type: 'number', minimum: 0 }
  const scene = { id: textField(1, 60), start, bar: { type: 'number', minimum: 1 } }
  const typed = {
    text: textField(1, LONGEST_LINE),
    start,
    framesPerLetter: { type: 'number', minimum: FRAMES_PER_LETTER.min, maximum: FRAMES_PER_LETTER.max },
    swap: { type: 'boolean' },
    input: { type: 'boolean' },
  }
  // The second argument of each closedObject names the fields that readLaunchFilmSoundPlan can do
  // without. That a scene needs a start or a bar, and that the two agree, is not put in this form;
  // readScene checks it.
  const fields = {
    open: { type: 'number', minimum: 0, maximum: 1 },
    fadeBars: { type: 'integer', minimum: 1, maximum: 4 },
    scenes: listField(closedObject(scene, ['start', 'bar']), 0, MOST_LINES),
    typed: listField(closedObject(typed, ['framesPerLetter', 'swap', 'input']), 0, MOST_LINES),
  }
  return closedObject(fields, Object.keys(fields))
}

/**
 * Anything but a list reads as empty, so that reading can go on; listProblems reports it. Of 61
 * items the first 60 are read, so their own problems are told too, but the plan is still refused.
 */
function listed(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value.slice(0, MOST_LINES) : []
}

function listProblems(name: string, value: unknown): readonly string[] {
  // A missing list is allowed, unlike a null, which is reported as not being a list.
  if (value === undefined) return []
  if (!Array.isArray(value)) return [`The plan's sound.${name} is not a list.`]
  return value.length > MOST_LINES
    ? [`The plan's sound.${name} has ${value.length} items; at most ${MOST_LINES} are read.`]
    : []
}

function readScene(value: unknown, place: number, clock: FilmClock, fps: number): ReadResult<FilmScene> {
  const { id, start: given, bar } = fieldsOf(value)
  if (!isNotBlank(id)) return unreadable(`Scene ${place} has no id.`)
  const refused = (why: string) => unreadable(`Scene ${place} ("${id}") ${why}`)
  if (given === undefined && bar === undefined)
    return refused('has to say when it starts, by its start in seconds or by its bar.')
  // Stays undefined for a bar below 1 or one that is no number, so a scene with nothing else is
  // refused further down.
  const ofBar = isNumber(bar) && bar >= 1 ? barStart(clock, bar) : undefined
  // A start and a bar may differ by up to half a frame, 0.017 s at 30 fps. If bar 5 starts at 8.25
  // s, a start of 8.26 agrees with it and 8.3 is refused.
  if (isNumber(given) && ofBar !== undefined && Math.abs(given - ofBar) > 0.5 / fps) {
    return refused(
      `starts at ${given} s, but its bar ${bar} starts at ${ofBar.toFixed(2)} s: give one of them, or two that agree.`,
    )
  }
  // When both are given and agree, the start in seconds is the one kept, unrounded.
  const start = given === undefined ? ofBar : given
  if (!isNotNegative(start))
    return refused('has a start that is not a time in seconds from 0, or a bar from 1.')
  if (start >= clock.seconds)
    return refused(`starts at ${start.toFixed(1)} s, after the film ends at ${clock.seconds.toFixed(1)} s.`)
  return { ok: true, value: { id: id.trim(), start } }
}

/**
 * Takes only the film's length from the clock, so a typed line is placed by seconds and never by a
 * bar.
 */
function readTypedLine(value: unknown, place: number, { seconds }: FilmClock): ReadResult<TypedLine> {
  const { min, max, usual } = FRAMES_PER_LETTER
  const { text, start, framesPerLetter = usual, swap, input } = fieldsOf(value)
  if (!isNotBlank(text)) return unreadable(`Typed line ${place} has no text.`)
  if (text.length > LONGEST_LINE)
    return unreadable(`Typed line ${place} has ${text.length} letters; at most ${LONGEST_LINE} are read.`)
  // The first 20 characters are enough to tell the line by, and keep a long one from filling the
  // sentence.
  const named = `Typed line ${place} ("${text.slice(0, 20)}")`
  if (!isNotNegative(start) || start >= seconds)
    return unreadable(`${named} does not start at a time inside the film.`)
  if (!isNumber(framesPerLetter) || framesPerLetter < min || framesPerLetter > max) {
    return unreadable(`${named} takes ${givenText(framesPerLetter)} frames a letter, not ${min} to ${max}.`)
  }
  // Only a literal true sets `swap` or `input`; any other value leaves the key out. The text is
  // kept as written, unlike a scene's id, which is trimmed: leading spaces count in the timing of
  // the letters.
  return {
    ok: true,
    value: { text, start, framesPerLetter, ...(swap === true && { swap }), ...(input === true && { input }) },
  }
}
