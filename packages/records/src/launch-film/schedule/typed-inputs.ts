/*
 * Sorts the placed lines into inputs, typed on a screen, and headings, typed on their own. An
 * input needs a shot and a box; the box comes from a measured field if one fits, else from the
 * placing. Hosting an input changes the given shots in place, so callers must read their times
 * afterwards. A line that can't be hosted is still typed, as a heading, with a problem reported.
 */
import { safeStyle } from '../film-data.ts'
import { blink } from '../film-lines.ts'
import { LAUNCH_FILM_RUNTIME, type TypedInput } from '../film-schedule.ts'
import { plainName } from '../page-controls.ts'
import type { TypedField } from '../screens.ts'
import { DEFAULT_INK, type FilmTiming, type PlacedLine, type TimedShot } from './draft.ts'

const DEFAULT_PAPER = '#ffffff'
const USUAL_SIZE_OF_BOX = 0.6

/** From `ready` on, the empty input must be seen with the camera still. */
type HostedInput = Omit<TypedInput, 'shot'> & { readonly host: TimedShot; readonly ready: number }

/** Finds each input line its shot and its field, and moves that shot to be ready for it. The other lines are headings. */
export function hostInputs(
  lines: readonly PlacedLine[],
  shots: readonly TimedShot[],
  fields: readonly TypedField[],
  timing: FilmTiming,
) {
  const inputs: HostedInput[] = []
  const headings: PlacedLine[] = []
  const problems: string[] = []
  for (const placed of lines) {
    const { placing, line } = placed
    const host = shots.find(({ id }) => id === placing.shot)
    const field =
      host &&
      fieldOf(
        line.text,
        fields.filter(({ screen }) => screen === host.picture.file),
      )
    const box = field?.box ?? placing.box
    if (placing.kind === 'input' && host && box) {
      const ready = line.first - Math.round(LAUNCH_FILM_RUNTIME.placeholderLeadSeconds * timing.fps)
      // For the first shot the index is -1, which gives `undefined`: no shot before it has to give
      // way.
      makeReady(host, shots[shots.indexOf(host) - 1], ready, line.last, timing.fps)
      inputs.push({
        host,
        ready,
        ...typedInput(placed, box, field, placing.out === undefined ? host.to : timing.frameAt(placing.out)),
      })
      continue
    }
    headings.push(placed)
    if (placing.kind === 'input') {
      problems.push(
        `The input line "${line.text.slice(0, 60)}" has no ${host ? 'box' : 'shot of the film data'}: it is typed as a heading. Give it the shot it is typed in and the placeholder's box.`,
      )
    }
  }
  return { inputs, headings, problems }
}

function fieldOf(text: string, candidates: readonly TypedField[]): TypedField | undefined {
  // A field with the same plain name wins. Failing that, a lone field on the screen is taken
  // whatever its text, but among several none is guessed.
  return (
    candidates.find(field => plainName(field.text ?? '') === plainName(text)) ??
    (candidates.length === 1 ? candidates[0] : undefined)
  )
}

function makeReady(
  host: TimedShot,
  before: TimedShot | undefined,
  ready: number,
  lastLetter: number,
  fps: number,
) {
  if (host.from > ready) {
    // The shot before keeps at least one frame, so the host may start later than `ready` when
    // there is no room. Otherwise, a host at 285 with an input ready at 270 starts at 270, and the
    // shot before ends there.
    host.from = Math.max(before ? before.from + 1 : 0, ready)
    if (before) before.to = Math.min(before.to, host.from)
  }
  // A camera move that would land during the typing lands at `ready` instead. Stops after the last
  // letter keep their time.
  host.stops = host.stops.map(stop =>
    stop.at * fps > ready && stop.at * fps <= lastLetter ? { ...stop, at: ready / fps } : stop,
  )
}

function typedInput(
  { placing, line }: PlacedLine,
  box: TypedInput['box'],
  field: TypedField | undefined,
  out: number,
): Omit<TypedInput, 'shot'> {
  const { coverLeadFrames, inputSizeOfBox } = LAUNCH_FILM_RUNTIME
  const { first, last } = line
  // Even when asked to leave earlier, the input stays one frame past its last letter.
  const to = Math.max(out, last + 1)
  // Without a measured size the text is sized from the box: 40 high gives 24. A size from the
  // placing is capped by the box too, while a measured one is taken as it is.
  const height = box[3]
  const font = safeStyle(field?.font)
  // The cover starts a few frames before the first letter, but not before frame 0. The caret is
  // steady while letters come and blinks from then until the input leaves.
  return {
    line: { ...line, from: first, to },
    box,
    size:
      field?.size ??
      Math.min(
        placing.size ?? Math.round(USUAL_SIZE_OF_BOX * height),
        Math.max(1, Math.floor(inputSizeOfBox * height)),
      ),
    color: safeStyle(field?.color) ?? placing.color ?? DEFAULT_INK,
    bg: safeStyle(field?.bg) ?? placing.bg ?? DEFAULT_PAPER,
    ...(font && { font }),
    cover: [Math.max(0, first - coverLeadFrames), to],
    caret: [[first, last + 1], ...blink(last + 1, to)],
  }
}
