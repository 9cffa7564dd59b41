/*
 * Turns the stops of each shot into a camera for every frame. The shots are walked in film order,
 * and the view on a shot's last drawn frame is carried to the next, which may go on from it. Stops
 * are first fitted to the picture, then joined to the carried view where that applies, and then
 * eased between to give the view at any second. The times must be final before this runs, since
 * frames are counted from `from` to `end`.
 */
import { roundTo2, toDecimals } from '../../core/rounding.ts'
import {
  frameCamera,
  framedStop,
  glide,
  type ScreenFit,
  screenFit,
  stopZoom,
  type View,
} from '../film-camera.ts'
import { LAUNCH_FILM_RUNTIME, type ScheduledShot } from '../film-schedule.ts'
import type { FilmTiming, TimedShot, TimedStop } from './draft.ts'

const { wipeFrames, move } = LAUNCH_FILM_RUNTIME

/**
 * `asked` keeps the zoom from the film data beside the fitted view, whose zoom may differ.
 */
type DrawnStop = TimedStop & { readonly asked: number }
/**
 * At least one stop, so there is a view to show at any time.
 */
type Stops = readonly [DrawnStop, ...DrawnStop[]]

/** Works out the camera for every frame of every shot. A shot that hosts an input keeps to its own stops. */
export function withCameras(
  shots: readonly TimedShot[],
  hosts: ReadonlySet<TimedShot>,
  timing: FilmTiming,
): readonly ScheduledShot[] {
  const { fps, frames, beat } = timing
  let carried: { readonly fit: ScreenFit; readonly view: View } | undefined
  return shots.map((shot, place) => {
    const { id, n, picture, from } = shot
    const [before, next] = [shots[place - 1], shots[place + 1]]
    const fit = screenFit(picture)
    const wipesIn = shot.enter === 'wipe' && runsUpTo(before, shot)
    // A shot is drawn on beneath the wipe that covers it: with the next one starting at 270 and a
    // wipe of 12 frames it ends at 282, not at 270.
    const end =
      next?.enter === 'wipe' && runsUpTo(shot, next) ? Math.min(frames, next.from + wipeFrames) : shot.to
    const own = ownStops(shot, fit, fps)
    // The camera goes on only over a plain cut between pages of the same size. A shot with an
    // input is left out because its camera must be still, where its own stops put it, when the
    // input is ready.
    const goesOn =
      carried && !wipesIn && !hosts.has(shot) && runsUpTo(before, shot) && isSamePage(carried.fit, fit)
    const stops = carried && goesOn ? continued(carried.view, own, from / fps, beat) : own
    const viewAt = (frame: number) => viewAtSecond(stops, frame / fps, beat)
    // Taken at `end`, not at `shot.to`, so that frames drawn under a wipe count. It must follow
    // the use of the old value above.
    carried = { fit, view: viewAt(end - 1) }
    return {
      id,
      n,
      src: picture.file,
      natural: [picture.width, picture.height],
      page: [roundTo2(fit.page[0]), roundTo2(fit.page[1])],
      card: fit.card || fit.whole < 1,
      from,
      end,
      ...(wipesIn && { wipe: [from, Math.min(end, from + wipeFrames)] }),
      cam: Array.from({ length: end - from }, (_, frame) => frameCamera(viewAt(from + frame), fit)),
      stops: stops.map(({ at, asked, view }) => ({
        at: roundTo2(at),
        asked: toDecimals(asked, 3),
        zoom: toDecimals(view[2], 3),
      })),
    }
  })
}

function runsUpTo(before: TimedShot | undefined, shot: TimedShot): boolean {
  // A gap of one frame still counts as joined.
  return before !== undefined && before.to >= shot.from - 1
}

function isSamePage(one: ScreenFit, other: ScreenFit): boolean {
  return !one.card && !other.card && Math.abs(one.page[1] - other.page[1]) <= 0.5
}

function ownStops({ stops, from, picture }: TimedShot, fit: ScreenFit, fps: number): Stops {
  const middle = [fit.page[0] / 2, fit.page[1] / 2] as const
  const drawn = ({ view: [x, y, asked], ...stop }: TimedStop): DrawnStop => {
    const centre = fit.card ? middle : ([x, y] as const)
    return { ...stop, asked, view: framedStop([...centre, stopZoom(asked, fit)], fit, picture.content) }
  }
  // Without stops the camera stands on the page's middle at zoom 1 from the shot's start. A card
  // is centred whatever point its stops name.
  const [first = { at: from / fps, view: [...middle, 1] as const, beats: move.defaultBeats }, ...later] =
    stops
  return [drawn(first), ...later.map(drawn)]
}

/** Begins where the shot before ended, and gives each move from there its whole time. */
function continued(view: View, own: Stops, startsAt: number, beat: number): Stops {
  const first: DrawnStop = { at: startsAt, view, asked: view[2], beats: 0 }
  const later: DrawnStop[] = []
  for (const stop of own) {
    const before = later.at(-1) ?? first
    const [x, y, zoom] = stop.view
    const moves =
      Math.hypot(x - before.view[0], y - before.view[1]) > 0.5 || Math.abs(zoom - before.view[2]) > 0.001
    // A stop may land later than asked so that its move isn't rushed: from a view at 5 s, a stop
    // at 5 s with 8 beats of 0.5 s lands at 9 s. The next one is measured from that later time. A
    // stop that barely changes the view needs no travel and keeps its time.
    later.push(moves ? { ...stop, at: Math.max(stop.at, before.at + stop.beats * beat) } : stop)
  }
  return [first, ...later]
}

function viewAtSecond([first, ...later]: Stops, second: number, beat: number): View {
  let before = first
  for (const stop of later) {
    if (second < stop.at) {
      // A move can't begin before the stop before it: one that lands at 3 s with 4 s of beats
      // starts at 0 when that stop is at 0. If no time is left for the move, `second <= starts`
      // holds and the division by zero isn't reached.
      const starts = Math.max(stop.at - stop.beats * beat, before.at)
      const share = second <= starts ? 0 : glide((second - starts) / (stop.at - starts))
      const eased = (axis: 0 | 1 | 2) => before.view[axis] + (stop.view[axis] - before.view[axis]) * share
      return [eased(0), eased(1), eased(2)]
    }
    before = stop
  }
  // After the last stop its view is held.
  return before.view
}
