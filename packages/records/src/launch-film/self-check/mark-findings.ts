/*
 * Checks how long pills and toasts can be read and how often the logo appears. Both checks pick
 * their elements by role with `elementsOf`, then turn the trace into runs of frames with
 * `shownRuns`. A run is a first frame and an end that is not included, so its length is the end
 * minus the start. Pills are judged one element at a time, while the logo's elements are judged
 * together.
 */
import { frameRuns } from '../film-lines.ts'
import type { FrameRange } from '../film-schedule.ts'
import type { FilmScene } from '../sound/sound-plan.ts'
import { type FilmRole, type FilmTrace, LAUNCH_FILM_SELF_CHECK, type SelfCheckFinding } from './self-check.ts'
import { clockText, findingAt } from './self-check-text.ts'

const { shownOpacity, readableOpacity, pillHoldSeconds, logoAppearances, logoGapSeconds } =
  LAUNCH_FILM_SELF_CHECK

/** The runs of frames on which any of the elements is at least this opaque. */
export function shownRuns(
  { frames }: FilmTrace,
  elements: readonly number[],
  opacity: number,
): readonly FrameRange[] {
  // With several elements a run lasts as long as one of them is opaque enough, so a logo passed
  // from one element to another without a gap is one run.
  return frameRuns(
    0,
    frames.length,
    frame => frames[frame]?.some(mark => mark.opacity >= opacity && elements.includes(mark.element)) === true,
  )
}

/** The marked elements of some roles, each with its place in the trace. */
export function elementsOf({ elements }: FilmTrace, ...roles: readonly FilmRole[]) {
  // The index is taken before filtering, because the marks in the frames refer to elements by that
  // place.
  return elements.flatMap(({ role, label }, index) =>
    role && roles.includes(role) ? [{ index, name: `${role} ${label}` }] : [],
  )
}

export function pillFindings(
  trace: FilmTrace,
  shots: readonly FilmScene[],
  fps: number,
): readonly SelfCheckFinding[] {
  return elementsOf(trace, 'pill', 'toast').flatMap(({ index, name }) => {
    const readable = shownRuns(trace, [index], readableOpacity)
    return shownRuns(trace, [index], shownOpacity).flatMap(([from, end]): SelfCheckFinding[] => {
      // The longest single readable run inside this appearance counts, not the sum of several. The
      // 0 covers a pill that is shown but does not become readable.
      const readableFrames = Math.max(
        0,
        ...readable.filter(run => run[0] >= from && run[1] <= end).map(run => run[1] - run[0]),
      )
      // One frame of leeway: for 2 s at 30 fps, 59 frames pass and 58 do not.
      if (readableFrames >= pillHoldSeconds * fps - 1) return []
      return [
        {
          rule: 'pill',
          ...findingAt(shots, from / fps),
          problem: `The ${name} is readable for only ${clockText(readableFrames / fps)} (from ${clockText(from / fps)}). A pill or a toast holds at least 2 s (rule 12).`,
          fix: `Keep the ${name} fully on screen for at least 2 s.`,
        },
      ]
    })
  })
}

export function logoFindings(
  trace: FilmTrace,
  shots: readonly FilmScene[],
  fps: number,
): readonly SelfCheckFinding[] {
  const logos = elementsOf(trace, 'logo').map(({ index }) => index)
  // A film without a marked logo is not judged, whereas one that is marked but not shown goes on
  // and is reported as "never".
  if (logos.length === 0) return []
  const time = (frames: number) => clockText(frames / fps)
  const stretches = shownRuns(trace, logos, shownOpacity)
  const flickers = stretches.flatMap(([from, end], place): SelfCheckFinding[] => {
    const before = stretches[place - 1]
    if (!before || from - before[1] >= logoGapSeconds * fps) return []
    return [
      {
        rule: 'logo',
        ...findingAt(shots, from / fps),
        problem: `The logo flickers: it is gone for ${time(from - before[1])} (from ${time(before[1])}) and comes back at ${time(from)}. It appears and animates once each time (rule 6).`,
        fix: `Keep the logo on screen without a gap from ${time(before[0])} to ${time(end - 1)}.`,
      },
    ]
  })
  // Flickers are reported alone, since a broken appearance also raises the number of stretches and
  // would be reported twice.
  if (flickers.length > 0 || stretches.length === logoAppearances) return flickers
  const starts = stretches.map(([from]) => time(from)).join(', ') || 'never'
  return [
    {
      rule: 'logo',
      problem: `The logo is on screen in ${stretches.length} separate stretches (${starts}). It appears twice: after "Meet", and at the end with the address (rule 6).`,
      fix: 'Show the logo twice: once after "Meet" and once in the closing lockup, each time animating once.',
    },
  ]
}
