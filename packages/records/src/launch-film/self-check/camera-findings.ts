/*
 * Finds camera moves that take too long and stops where a screen is badly framed, from the view
 * measured at each film frame. Frames are first sorted into moving and still by comparing each
 * view with the one before. Runs of moving frames become moves and go to `creep`; long enough
 * still runs are sampled once and go to `blurred` and then `edgesCut`. Those checks return just
 * the words of a finding, and `cameraFindings` adds the rule, the place and the limit on how many
 * are reported.
 */
import type { DrawingBox } from '../../drawing/drawing-marks.ts'
import { limitFindings } from '../../drawing/drawing-self-check.ts'
import { frameRuns } from '../film-lines.ts'
import { LAUNCH_FILM_RUNTIME } from '../film-schedule.ts'
import { LAUNCH_FILM } from '../launch-film.ts'
import type { FilmScene } from '../sound/sound-plan.ts'
import {
  type CameraView,
  type CameraViews,
  LAUNCH_FILM_SELF_CHECK,
  type SelfCheckFinding,
} from './self-check.ts'
import { clockText, findingAt } from './self-check-text.ts'

const CAMERA = LAUNCH_FILM_SELF_CHECK.camera
/** A move that rests no longer than this is still one move. */
const PAUSE_FRAMES = 2

type Words = Pick<SelfCheckFinding, 'problem' | 'fix'>
/** In seconds. */
type Span = { readonly start: number; readonly end: number }

/**
 * The largest change among a box's numbers, so a box that grows in place counts as moved just as
 * one that slides does. A number the other box lacks is taken as 0.
 */
export function boxMoved(one: DrawingBox, other: DrawingBox): number {
  return Math.max(...one.map((number, place) => Math.abs(number - (other[place] ?? 0))))
}

/** Moves that creep, and stops at which a screen is blurred or has its edges cut. */
export function cameraFindings(
  camera: CameraViews,
  shots: readonly FilmScene[],
  fps: number,
  bpm: number,
): readonly SelfCheckFinding[] {
  // False on frame 0 and wherever this frame or the one before has no view, so a screen that
  // appears does not count as a camera move.
  const hasMoved = (frame: number) => {
    const [before, view] = [camera[frame - 1], camera[frame]]
    return Boolean(before && view && boxMoved(before.box, view.box) > CAMERA.movedPixels)
  }
  // Gives a list of one or none, so that `flatMap` drops the moves and stops that have no fault.
  const finding = (frame: number, words: Words | undefined | null): SelfCheckFinding[] =>
    words ? [{ rule: 'camera', ...findingAt(shots, frame / fps), ...words }] : []

  const creeping = moves(camera, hasMoved).flatMap(([from, to]) => {
    const [first, last] = [camera[from], camera[to]]
    return finding(from, first && last && creep(first, last, { start: from / fps, end: to / fps }, bpm))
  })
  // A missing view also reads as not moved, so the view is asked for separately; otherwise
  // stretches without a screen would pass as stops.
  const badStops = frameRuns(0, camera.length, frame => Boolean(camera[frame]) && !hasMoved(frame))
    .filter(([from, end]) => end - from >= CAMERA.stillSeconds * fps)
    .flatMap(([from, end]) => {
      // The run's end is exclusive, so its last frame is `end - 1`. One frame from the middle
      // stands for the stop, and edges are checked only if it is not blurred, which gives a stop
      // at most one finding.
      const view = camera[Math.round((from + end - 1) / 2)]
      const span = `from ${clockText(from / fps)} to ${clockText((end - 1) / fps)}`
      return finding(from, view && (blurred(view, span) ?? edgesCut(view, span)))
    })
  return limitFindings([...creeping, ...badStops])
}

/** Each move's first and last frame. */
function moves(
  camera: CameraViews,
  hasMoved: (frame: number) => boolean,
): readonly (readonly [number, number])[] {
  // A frame has moved relative to the one before it, so a move starts one frame ahead of its run:
  // moving frames 10 to 19 give the move [9, 19]. If the next run starts at frame 22, the rest is
  // 22 − 1 − 19 = 2 frames and the two are joined. They stay apart when a frame between them has
  // no view, since that is a break and not a pause.
  const found: [number, number][] = []
  for (const [from, end] of frameRuns(0, camera.length, hasMoved)) {
    const last = found.at(-1)
    if (last && from - 1 - last[1] <= PAUSE_FRAMES && camera.slice(last[1], from).every(Boolean))
      last[1] = end - 1
    else found.push([from - 1, end - 1])
  }
  return found
}

/**
 * Compares just the first and last views of a move, so the path between them does not count. Zooms
 * and pans have separate limits in beats, and a slow move whose zoom and shift both stay within
 * the drift limits is let through.
 */
function creep(first: CameraView, last: CameraView, { start, end }: Span, bpm: number): Words | undefined {
  const beat = 60 / bpm
  // The tiny subtraction keeps a move of exactly the longest length from failing through rounding.
  // At 120 BPM a beat is 0.5 s, so 60 frames at 30 fps are 4 beats.
  const beats = (end - start) / beat - 1e-9
  const zoom = last.box[2] / Math.max(1, first.box[2])
  // Taking the larger of the ratio and its inverse treats zooming out like zooming in: 0.5 counts
  // as 2.
  const zooms = Math.max(zoom, 1 / zoom) > CAMERA.drift.zoom
  const centre = ({ box }: CameraView, axis: 0 | 1) => box[axis] + box[axis === 0 ? 2 : 3] / 2
  const shift = Math.hypot(centre(last, 0) - centre(first, 0), centre(last, 1) - centre(first, 1))
  if (
    !(zooms && beats > CAMERA.longestMoveBeats) &&
    !(shift > CAMERA.drift.pixels && beats > CAMERA.longestPanBeats)
  )
    return undefined

  const zoomsWhole = zooms && isWholeScreen(first) && isWholeScreen(last)
  const zooming = zoomsWhole
    ? `zooms from ${zoomText(first)} to ${zoomText(last)}`
    : `zooms ${zoom > 1 ? 'in' : 'out'} by ${Math.round(Math.abs(zoom - 1) * 100)} %`
  const wholeScreenFix =
    zoomsWhole && screenZoom(first) <= CAMERA.cutScreen.from
      ? ` A whole screen is shown whole: keep it at zoom ${zoomText(first)} (the stop's c[2] = 1) and do not push in on it.`
      : ''
  const { minBeats, maxBeats } = LAUNCH_FILM_RUNTIME.move
  // The landing time is the move's start plus the longest allowed glide; the advice asks for
  // stillness from there on.
  const [from, to, landing] = [start, end, start + maxBeats * beat].map(clockText)
  return {
    problem: `The camera creeps for ${(end - start).toFixed(1)} s, from ${from} to ${to}: it ${zooms ? zooming : `pans ${Math.round(shift)} px`} the whole time instead of landing and holding still. A move is a calm glide of ${minBeats} to ${maxBeats} beats (${(minBeats * beat).toFixed(1)} to ${(maxBeats * beat).toFixed(1)} s at ${Math.round(bpm * 10) / 10} BPM) that lands before the viewer reads, and a stop where a result shows is still (rules 13 and 15).`,
    fix: `Make the camera still from ${landing} to ${to}. In the page's camera stops a move runs from at − mv to at: give the stop this move goes to an mv of at most ${maxBeats} beats and an at of ${landing} or earlier, so the move starts at ${from} and has landed by ${landing}, and add no move until ${to}.${wholeScreenFix} Changing only the ease or the speed of the same move does not mend it.`,
  }
}

function blurred(view: CameraView, span: string): Words | undefined {
  const {
    picture,
    box,
    natural: [width],
  } = view
  // Film pixels per pixel of the picture: a 3840 px wide capture drawn 1920 px wide gives 0.5, and
  // passes 1 only beyond zoom 2.
  const scale = box[2] / Math.max(1, width)
  if (scale <= CAMERA.sharpZoom) return undefined
  const isWhole = isWholeScreen(view)
  const most = (width / LAUNCH_FILM.width).toFixed(2)
  return {
    problem: `The screen ${picture} is drawn at ${scale.toFixed(2)}× its own pixels ${span} (it is ${width} px wide), so it is blurred${isWhole ? ' and its edges are cut' : ''}. A capture at scale S is sharp up to zoom S (rule 18).`,
    fix: isWhole
      ? `On ${picture} the camera's zoom may be at most ${most} (its width, ${width} px, over the frame's ${LAUNCH_FILM.width}); it is ${zoomText(view)} ${span}. Set that stop's zoom (c[2]) to ${most} or less, or lay a 6x close-up of the part over it for a closer shot.`
      : `Draw ${picture} at no more than its own pixels ${span}: bring the camera back until it is, or capture that region again at a higher scale.`,
  }
}

function edgesCut(view: CameraView, span: string): Words | undefined {
  const zoom = screenZoom(view)
  if (!isWholeScreen(view) || zoom <= CAMERA.cutScreen.from || zoom >= CAMERA.cutScreen.to) return undefined
  // Half of the overflow is lost on each side, and dividing by the zoom turns it back into the
  // screen's pixels at zoom 1. At zoom 1.1 on a 1920 px frame, (2112 − 1920) / 2 / 1.1 is about
  // 87.
  const cut = Math.round((view.box[2] - LAUNCH_FILM.width) / 2 / zoom)
  return {
    problem: `The camera holds the screen ${view.picture} at zoom ${zoomText(view)} ${span}: about ${cut} px of the screen is cut off at its left and right, and more at the top and bottom, where the sidebar's and the header's words are. A whole screen is shown whole, or the camera goes in on the one part being used (rule 17).`,
    fix: `Set this stop's zoom (c[2]) to 1.00 ${span} so the whole screen shows, or go in to 1.30 or closer on the one part being used. Nothing between.`,
  }
}

/**
 * Tells a full screen from a cropped capture by its shape, and asks that it nearly fill the
 * frame's width; a screen drawn smaller is not held to the whole-screen rules.
 */
function isWholeScreen(view: CameraView): boolean {
  const aspect = view.natural[0] / Math.max(1, view.natural[1])
  return aspect >= CAMERA.wholeAspect.min && aspect <= CAMERA.wholeAspect.max && screenZoom(view) >= 0.98
}

function screenZoom({ box }: CameraView): number {
  return box[2] / LAUNCH_FILM.width
}

function zoomText(view: CameraView): string {
  return screenZoom(view).toFixed(2)
}
