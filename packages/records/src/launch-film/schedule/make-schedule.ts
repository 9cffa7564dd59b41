/*
 * Builds the schedule from the film data, the sound plan and the pictures in passes that depend on
 * each other's results. Typed lines are matched with their placings and shots are turned into
 * frames; then inputs are hosted, which still moves shots. Heading blocks and cameras are worked
 * out last, from the settled times. Each of the first three passes collects its own problems and
 * carries on, so wrong data costs a shot or a placing but not the film.
 */
import { clamp } from '../../core/clamp.ts'
import type { LaunchFilmData, LinePlacing } from '../film-data.ts'
import { frameRuns, lineFrames, orderedLine } from '../film-lines.ts'
import {
  type FrameRange,
  LAUNCH_FILM_RUNTIME,
  type LaunchFilmSchedule,
  type ScheduledShot,
} from '../film-schedule.ts'
import { LAUNCH_FILM } from '../launch-film.ts'
import type { ScreenPicture, TypedField } from '../screens.ts'
import { plannedSeconds } from '../sound/sound-numbers.ts'
import type { LaunchFilmSoundPlan } from '../sound/sound-plan.ts'
import { DEFAULT_INK, type FilmTiming, type PlacedLine, type TimedShot } from './draft.ts'
import { headingBlocks } from './heading-blocks.ts'
import { withCameras } from './shot-cameras.ts'
import { hostInputs } from './typed-inputs.ts'

const DEFAULT_LOOK = { font: "Inter, 'Segoe UI', system-ui, sans-serif", size: 96 }

/** The film frame by frame. It is always made; the problems say what the film data got wrong. */
export function launchFilmSchedule(
  data: LaunchFilmData,
  plan: LaunchFilmSoundPlan,
  pictures: readonly ScreenPicture[],
  fields: readonly TypedField[] = [],
): { readonly schedule: LaunchFilmSchedule; readonly problems: readonly string[] } {
  const { fps } = plan
  const frames = Math.round(plannedSeconds(plan) * fps)
  const timing: FilmTiming = {
    fps,
    frames,
    beat: 60 / plan.bpm,
    // A time past the end lands on the last boundary, so a shot that lies wholly after the film
    // gets no length and drops out.
    frameAt: seconds => clamp(Math.round(seconds * fps), 0, frames),
  }
  const placed = placeLines(data.lines, plan)
  const timed = timeShots(data, pictures, timing)
  // Changes `from`, `to` and `stops` of the timed shots in place. The filter, the headings and the
  // cameras below must therefore come after it.
  const typed = hostInputs(placed.lines, timed.shots, fields, timing)
  const shots = timed.shots.filter(shot => shot.to > shot.from)
  const blocks = headingBlocks(
    typed.headings,
    typed.inputs.map(input => input.ready),
    timing,
  )
  // The index counts in the filtered list, the same one that is written to the schedule. An input
  // whose shot was left without frames goes with it.
  const inputs = typed.inputs.flatMap(({ host, ready: _, ...input }) =>
    shots.includes(host) ? [{ shot: shots.indexOf(host), ...input }] : [],
  )
  const { font = DEFAULT_LOOK.font, color = DEFAULT_INK, size = DEFAULT_LOOK.size } = data.look
  return {
    schedule: {
      version: LAUNCH_FILM_RUNTIME.version,
      width: LAUNCH_FILM.width,
      height: LAUNCH_FILM.height,
      fps,
      frames,
      look: { font, color, size },
      shots: withCameras(shots, new Set(typed.inputs.map(input => input.host)), timing),
      hide: blocks.map(({ from, end }) => [from, end]),
      blocks,
      inputs,
    },
    problems: [...placed.problems, ...timed.problems, ...typed.problems],
  }
}

/** Up to three frames on which a shot is surely seen. */
export function shotProbeFrames(shot: ScheduledShot, hide: readonly FrameRange[]): readonly number[] {
  // A shot that wipes in is counted from the end of its wipe, and the frames under a heading block
  // are left out.
  const runs = frameRuns(
    shot.wipe?.[1] ?? shot.from,
    shot.end,
    frame => !hide.some(([from, end]) => frame >= from && frame < end),
  )
  const [longest] = runs.sort((one, other) => other[1] - other[0] - (one[1] - one[0]))
  if (!longest) return []
  const [from, end] = longest
  // The run's end is exclusive, hence the `- 1`. A run from 343 to 600 gives 471, 407 and 535, the
  // middle first; a run of one frame gives the same number three times, and the set keeps one.
  return [...new Set([0.5, 0.25, 0.75].map(share => from + Math.floor((end - 1 - from) * share)))]
}

/** Each typed line of the plan takes the first placing with its text; without one it is a heading. */
function placeLines(placings: readonly LinePlacing[], { typed, fps }: LaunchFilmSoundPlan) {
  // A copy, because a placing is taken out once it is used. Two typed lines with the same text so
  // get the first and the second placing with that text, and what is left at the end matched
  // nothing.
  const left = [...placings]
  const film = typed.map(({ text }) => text).join(' ')
  const lines = typed.map((line, n): PlacedLine => {
    const { text } = line
    const place = left.findIndex(placing => placing.text === text)
    const [placing = { text, kind: 'heading' as const }] = place < 0 ? [] : left.splice(place, 1)
    const frames = lineFrames(line, fps)
    return { placing, line: { n, ...frames, ...orderedLine(text, frames.due, film) } }
  })
  const problems = left.map(
    ({ text }) =>
      `The film data places the line "${text.slice(0, 60)}", which is not a typed line of the plan; only the plan's typed lines are typed.`,
  )
  return { lines, problems }
}

function timeShots(data: LaunchFilmData, pictures: readonly ScreenPicture[], { frameAt }: FilmTiming) {
  const { minBeats, maxBeats, defaultBeats } = LAUNCH_FILM_RUNTIME.move
  const problems: string[] = []
  // `n` is the shot's place in the film data, taken before sorting by time. Sorting the new array
  // leaves the data's own order alone.
  const shots = data.shots
    .map((shot, n) => ({ ...shot, n }))
    .sort((one, other) => one.from - other.from)
    .flatMap(({ id, n, screen, enter, ...shot }): TimedShot[] => {
      const picture = pictures.find(({ file }) => file === screen)
      if (!picture) {
        problems.push(
          `The film data's shot "${id}" shows ${screen}, which is not one of the list of screens; use a screen of the list, at exactly the path it gives.`,
        )
      }
      const [from, to] = [frameAt(shot.from), frameAt(shot.to)]
      const stops = shot.stops
        .map(({ at, c, mv = defaultBeats }) => ({ at, view: c, beats: clamp(mv, minBeats, maxBeats) }))
        .sort((one, other) => one.at - other.at)
      // Tested after rounding to frames, so a shot that is too short to fill one is dropped
      // without a problem being reported.
      return picture && to > from ? [{ id, n, picture, enter, from, to, stops }] : []
    })
  // Shots may overlap in the data, but the later one wins: 0–150 before 120–300 becomes 0–120. Of
  // two that start on the same frame, the first is left empty here and is filtered out after the
  // inputs are hosted.
  for (const [place, shot] of shots.entries()) shot.to = Math.min(shot.to, shots[place + 1]?.from ?? shot.to)
  return { shots, problems }
}
