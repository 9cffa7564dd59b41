/*
 * Puts the measured numbers and the look of a video into one versioned record, and reads such a
 * record back from unknown data. A wrong version or a missing half ends the reading at once. Past
 * that, the readers pass each problem to a shared addProblem and go on, so one pass can tell of
 * several faults. They build new objects from the fields they know, which leaves unknown keys
 * behind. The measured length is read first, because the stretches of slow motion and zooms are
 * held to it.
 */
import {
  type Fields,
  fieldsOf,
  isCount,
  isNotNegative,
  isNumber,
  isOneOf,
  isPositive,
  isRecord,
  isShare,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type AddProblem, isComplete, readFields } from '../../core/read-fields.ts'
import {
  isReadingColour,
  READING_COLOURS_MOST,
  READING_PICTURES,
  READING_SOUNDS,
  READING_VOCABULARY,
  READING_ZONES,
  READING_ZONES_MOST,
  type ReadingLook,
  type WordsStyle,
} from './reading-look.ts'
import { READING_MAX_SECONDS, type ReadingMeasures } from './reading-measures.ts'
import type { ReadingSpan } from './reading-spans.ts'

/** How far a kept length, and the end of a stretch, may pass what was measured. */
const SLACK_SECONDS = 1
/**
 * A longer list is refused as a whole, not cut short.
 */
const SPANS_MOST = 200

/** The style of a video that a Member likes, as it is kept with a plan and its Pipeline. */
export type ReferenceReading = {
  /** The version of its form. */
  readonly reading: 1
  readonly measured: ReadingMeasures
  readonly looked: ReadingLook
}

/**
 * Checks nothing: both parts are taken as they come, and only readReading tests them. The version
 * written here must stay the one that readReading accepts.
 */
export function referenceReading(measured: ReadingMeasures, looked: ReadingLook): ReferenceReading {
  return { reading: 1, measured, looked }
}

/** Reads a kept reading. */
export function readReading(value: unknown): ReadResult<ReferenceReading> {
  const { reading, measured, looked } = fieldsOf(value)
  // The version is compared before anything else, so a reading of another form gets this one
  // answer and not a list of problems with its fields.
  if (reading !== 1) {
    return unreadable('The reading is not a reading of the version this Vellora knows.')
  }
  if (!isRecord(measured) || !isRecord(looked)) {
    return unreadable('The reading has no measured numbers and look.')
  }
  // Both halves are read before the result is judged, so problems in the numbers do not hide those
  // in the look.
  return readFields(addProblem => ({
    reading: 1,
    measured: readMeasured(measured, addProblem),
    looked: readLooked(looked, addProblem),
  }))
}

function readMeasured(value: Fields, addProblem: AddProblem): ReadingMeasures | undefined {
  const { seconds } = value
  // Without a usable length the stretches are still checked, against the longest one allowed, so
  // their problems are told as well.
  const length = isNumber(seconds) ? seconds : READING_MAX_SECONDS
  // Every field is read before completeness is tested. A length up to 181 s passes, being the
  // limit of 180 and one second of slack.
  const measured = {
    seconds:
      isPositive(seconds) && seconds <= READING_MAX_SECONDS + SLACK_SECONDS
        ? seconds
        : addProblem("The reading's length is not a number of seconds from 0 to 180."),
    cuts: readCuts(value.cuts, addProblem),
    beat: readBeat(value.beat, addProblem),
    slowMotion: readSlowMotion(value.slowMotion, length, addProblem),
    zooms: readZooms(value.zooms, length, addProblem),
  }
  return isComplete(measured) ? measured : undefined
}

function readCuts(value: unknown, addProblem: AddProblem): ReadingMeasures['cuts'] | undefined {
  const { count, perSecond, shotSeconds } = fieldsOf(value)
  if (!isRecord(shotSeconds)) return addProblem('The reading has no cuts.')
  const { average, shortest, longest } = shotSeconds
  // Equal lengths are allowed, since a video of one shot has the same value three times, such as
  // 12, 12 and 12. As the shortest is positive and the others are no smaller, all three are
  // positive.
  const areShots =
    isPositive(shortest) &&
    isNumber(average) &&
    isNumber(longest) &&
    shortest <= average &&
    average <= longest
  return isCount(count) && isNotNegative(perSecond) && areShots
    ? { count, perSecond, shotSeconds: { average, shortest, longest } }
    : addProblem(
        "The reading's cuts are not a count, a number a second and shot lengths from the shortest to the longest.",
      )
}

function readBeat(value: unknown, addProblem: AddProblem): ReadingMeasures['beat'] | undefined {
  const { found, bpm, onBeatShare } = fieldsOf(value)
  // Without a beat nothing else is kept, even if a tempo came along.
  if (found === false) return { found }
  if (found !== true) return addProblem('The reading says nothing of the beat.')
  // A missing share is valid: cutsOnBeat leaves it out when the video has no cuts.
  if (!isPositive(bpm) || !(onBeatShare === undefined || isShare(onBeatShare))) {
    return addProblem("The reading's beat has no tempo, or a share of the cuts that is not from 0 to 1.")
  }
  // Spreading false adds no key, so an absent share stays absent and does not become a key holding
  // undefined.
  return { found, bpm, ...(onBeatShare !== undefined && { onBeatShare }) }
}

function readSlowMotion(
  value: unknown,
  length: number,
  addProblem: AddProblem,
): ReadingMeasures['slowMotion'] | undefined {
  const { share, segments } = fieldsOf(value)
  if (!isShare(share))
    return addProblem("The reading's slow motion is not a share of the video and its stretches.")
  const spans = readSpans(segments, "The reading's slow motion", length, addProblem)
  // Drops the direction that readSpans carries along for the zooms.
  return { share, segments: spans.map(({ from, to }) => ({ from, to })) }
}

function readZooms(
  value: unknown,
  length: number,
  addProblem: AddProblem,
): ReadingMeasures['zooms'] | undefined {
  const { count, segments } = fieldsOf(value)
  if (!isCount(count)) return addProblem("The reading's zooms are not a count and their stretches.")
  const zooms = readSpans(segments, "The reading's zooms", length, addProblem).flatMap(
    ({ from, to, direction }) => {
      if (direction === 'in' || direction === 'out') return [{ from, to, direction } as const]
      addProblem("The reading's zooms have a stretch that does not say whether it goes in or out.")
      return []
    },
  )
  // Compared after bad stretches are dropped: a count of 2 with one bad stretch tells of that
  // stretch and of the count.
  return zooms.length === count
    ? { count, segments: zooms }
    : addProblem("The reading's zooms are not as many as it counts.")
}

/**
 * Reads the stretches that slow motion and zooms share. Bad ones are reported and left out, and
 * the direction is passed on unchecked for readZooms to judge. An empty result can therefore mean
 * no stretches or a refused list; only addProblem knows which.
 */
function readSpans(
  value: unknown,
  what: string,
  length: number,
  addProblem: AddProblem,
): readonly (ReadingSpan & { readonly direction?: unknown })[] {
  if (!Array.isArray(value) || value.length > SPANS_MOST) {
    addProblem(`${what} is not a list of at most ${SPANS_MOST} stretches.`)
    return []
  }
  // Array.from turns holes into undefined, which flatMap would otherwise skip without a problem
  // being told.
  return Array.from(value).flatMap(span => {
    const { from, to, direction } = fieldsOf(span)
    // In a video of 12 s a stretch may end as late as 13. One that ends where it begins is
    // refused.
    if (isNotNegative(from) && isNumber(to) && to > from && to <= length + SLACK_SECONDS) {
      return [{ from, to, direction }]
    }
    addProblem(`${what} has a stretch that is not { from, to } in seconds inside the video.`)
    return []
  })
}

function readLooked(value: Fields, addProblem: AddProblem): ReadingLook | undefined {
  const { sound, colours, picture, popups } = value
  const looked = {
    sound: isOneOf(READING_SOUNDS, sound)
      ? sound
      : addProblem(`The reading's sound is not one of ${READING_SOUNDS.join(', ')}.`),
    colours: areColours(colours) ? colours : addProblem("The reading's colours are not up to 3 of #rrggbb."),
    words: value.words === 'none' ? ('none' as const) : readWords(value.words, addProblem),
  }
  if (!isComplete(looked)) return undefined
  // The picture and popups are kept together or not at all, and an unknown picture is no problem.
  // With a known picture, anything but true for popups is read as false.
  return isOneOf(READING_PICTURES, picture) ? { ...looked, picture, popups: popups === true } : looked
}

function readWords(value: unknown, addProblem: AddProblem): WordsStyle | undefined {
  const { sit, size, look, font, arrive, line } = fieldsOf(value)
  // Without valid zones the other fields are not looked at, so the words give one problem at a
  // time.
  if (!areZones(sit)) return addProblem("The reading's words do not say where they sit.")
  const known = READING_VOCABULARY
  return isOneOf(known.size, size) &&
    isOneOf(known.look, look) &&
    isOneOf(known.font, font) &&
    isOneOf(known.arrive, arrive) &&
    isOneOf(known.line, line)
    ? { sit, size, look, font, arrive, line }
    : addProblem("The reading's words are not set in a size, look, font, arrival and kind of line it knows.")
}

function areZones(value: unknown): value is WordsStyle['sit'] {
  return (
    Array.isArray(value) &&
    value.length > 0 &&
    value.length <= READING_ZONES_MOST &&
    Array.from(value).every(zone => isOneOf(READING_ZONES, zone))
  )
}

function areColours(value: unknown): value is readonly string[] {
  // Unlike the zones, an empty list of colours passes.
  return (
    Array.isArray(value) && value.length <= READING_COLOURS_MOST && Array.from(value).every(isReadingColour)
  )
}
