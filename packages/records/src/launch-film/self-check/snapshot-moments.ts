/*
 * Chooses the frames of a film to photograph, and words what the page's marks leave unmeasured.
 * snapshotMoments gathers everything in one map from frame to label: first the moments that
 * matter, then middles for the gaps still too long. A frame keeps the first label it gets, so the
 * order of the steps decides the wording. Filling has to come last, because it works between the
 * frames already taken. missingMarks reads the same trace but shares no state with it.
 */
import { clamp } from '../../core/clamp.ts'
import { roundTo2 } from '../../core/rounding.ts'
import { FRAMES_EVERY_SECONDS } from '../film-contents.ts'
import { lineFrames } from '../film-lines.ts'
import { type FilmScene, inTimeOrder, type LaunchFilmSoundPlan } from '../sound/sound-plan.ts'
import { elementsOf, shownRuns } from './mark-findings.ts'
import { type FilmRole, type FilmTrace, LAUNCH_FILM_SELF_CHECK, type SelfCheckFinding } from './self-check.ts'
import { clockText, quotedText } from './self-check-text.ts'
import { restFrame } from './typed-findings.ts'

export type SnapshotMoment = { readonly seconds: number; readonly label: string }

type LookedAt = {
  readonly plan: Pick<LaunchFilmSoundPlan, 'typed'>
  readonly shots: readonly FilmScene[]
  readonly trace: FilmTrace
  /** The timeline's length. */
  readonly seconds: number
  readonly fps: number
  readonly found: readonly SelfCheckFinding[]
}

/** The moments of the film that are photographed for the AI, in time order. */
export function snapshotMoments({
  plan,
  shots,
  trace,
  seconds,
  fps,
  found,
}: LookedAt): readonly SnapshotMoment[] {
  // At least one frame, so that the upper bound in `take`, total - 1, is never below 0, even for a
  // timeline of no length.
  const total = Math.max(1, Math.floor(seconds * fps))
  const labels = new Map<number, string>()
  function take(at: number, label: string) {
    // Callers may pass fractions or moments outside the film, such as the rest after a line that
    // ends late; these land on the nearest frame that exists.
    const frame = clamp(Math.round(at), 0, total - 1)
    if (!labels.has(frame)) labels.set(frame, label)
  }
  // Halves a gap until no piece is longer than FRAMES_EVERY_SECONDS: a gap four times as long gets
  // three frames. That limit must be at least one frame, since a gap of one frame cannot be halved
  // and the recursion would not end.
  function fill(from: number, to: number) {
    if ((to - from) / fps <= FRAMES_EVERY_SECONDS) return
    const middle = Math.round((from + to) / 2)
    take(middle, `at ${clockText(middle / fps)}`)
    fill(from, middle)
    fill(middle, to)
  }
  const taken = () => [...labels].sort(([one], [other]) => one - other)

  take(0, 'start')
  inTimeOrder(shots).forEach(({ id, start }, place, all) => {
    const [before, next] = [all[place - 1], all[place + 1]]
    const from = Math.round(start * fps)
    // The two frames lie on either side of the cut: for a scene that starts at 2 s and 30 fps they
    // are 59 and 61.
    if (before) take(from - 1, `end of ${before.id}`)
    take(from + 1, `start of ${id}`)
    take((from + (next ? Math.round(next.start * fps) : total)) / 2, `middle of ${id}`)
  })
  for (const line of plan.typed) {
    const { first, last } = lineFrames(line, fps)
    const quoted = quotedText(line.text)
    take(first, `typing ${quoted}`)
    take(last, `typed ${quoted}`)
    take(restFrame(line, fps), `held ${quoted}`)
  }
  // Each pill or toast is looked up by itself, so one that shows twice gives an in and an out for
  // both runs. `end` is the frame after a run, hence end - 1.
  for (const { index, name } of elementsOf(trace, 'pill', 'toast')) {
    for (const [from, end] of shownRuns(trace, [index], LAUNCH_FILM_SELF_CHECK.readableOpacity)) {
      take(from, `${name} in`)
      take(end - 1, `${name} out`)
    }
  }
  // A finding without a time belongs to the whole page and has no frame to photograph.
  for (const { rule, seconds: at } of found)
    if (rule === 'hand-off' && at !== undefined) take(at * fps, `hand-off at ${clockText(at)}`)
  take(total - 1, 'end')
  const keyFrames = taken().map(([frame]) => frame)
  // Walks a copy made before filling, so the added middles are not walked again. The last frame is
  // paired with itself, a gap of 0, which returns at once.
  for (const [place, frame] of keyFrames.entries()) fill(frame, keyFrames[place + 1] ?? frame)
  return taken().map(([frame, label]) => ({ seconds: roundTo2(frame / fps), label }))
}

/** What could not be measured, because the page marks none of it. */
export function missingMarks(trace: FilmTrace, plan: Pick<LaunchFilmSoundPlan, 'typed'>): readonly string[] {
  const lacks = (...roles: FilmRole[]) => elementsOf(trace, ...roles).length === 0
  const types = plan.typed.length > 0
  // A trace without camera views counts as an empty list, and the camera phrase is then left out;
  // it appears only when there are views and each of them is null.
  const { elements, camera = [] } = trace
  return [
    !elements.some(({ handOff }) => handOff) && 'hand-offs (no data-handoff)',
    lacks('heading', 'text', 'pill', 'toast') &&
      "the position of the film's text, pills and toasts (no data-film heading, text, pill or toast)",
    lacks('logo') && 'the logo\'s two appearances (no data-film="logo")',
    types && lacks('heading') && 'how long a heading holds, and the caret (no data-film="heading")',
    types && lacks('caret') && 'the caret (no data-film="caret")',
    camera.length > 0 &&
      !camera.some(Boolean) &&
      "the camera's moves and zoom, and an input's placeholder (no screen is a picture that fills the frame)",
  ].filter(phrase => phrase !== false)
}
