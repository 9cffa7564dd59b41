import { footageJumps } from './footage-jumps.ts'
import { type FootageMoment, footageMoment, momentDistance, sightDistance } from './footage-moments.ts'

/** Footage is looked at this often. */
export const LOOK_STEP_SECONDS = 0.5

/** From a frame of the footage to the one after the last. */
export type FrameRange = readonly [from: number, to: number]

export type ShotStartsInput = {
  /** How many frames of the footage each shot plays. */
  readonly played: readonly number[]
  readonly fps: number
  readonly footageFrames: number
  readonly looks: readonly (readonly number[])[]
  readonly sights?: readonly (readonly number[])[]
  /** Where one video of the footage ends and the next one starts. */
  readonly joints?: readonly number[]
  readonly sceneCuts?: readonly number[]
  readonly draw?: () => number
  /** What earlier Posts played, the newest Post first. */
  readonly avoid?: readonly (readonly FrameRange[])[]
}

/** A stretch of the footage that a shot may play. */
type Stretch = {
  readonly from: number
  readonly to: number
  /** The frame in its middle, and what it shows. */
  readonly middle: number
  readonly shows: FootageMoment
  readonly video: number
}

type Footage = Pick<ShotStartsInput, 'fps' | 'footageFrames' | 'draw'> & {
  readonly step: number
  readonly joints: readonly number[]
  /** Joints and scene cuts. */
  readonly cuts: readonly number[]
  readonly avoid: readonly (readonly FrameRange[])[]
  readonly jumps: readonly boolean[]
  readonly momentAt: (frame: number) => FootageMoment
}

const LOOK_DARK = 30
const LOOK_DETAIL = 14
const SAME_SIGHT = 0.2
const JOINT_MARGIN = 3
const LOOK_RECENT = 4
const LOOK_FAR_SHARE = 1 / 8
const FAR_FROM_LAST = 3
const FAR_BONUS = 0.5
const REUSE_GAP_SECONDS = 4
const FRESH_GAP_SECONDS = 8
const SCORE_SPREAD_LOW = 0.8

/** Chooses where in the footage each shot starts: well lit, steady, and unlike the shots before it. */
export function startsByLook(input: ShotStartsInput): readonly number[] {
  const footage = seenFootage(input)
  const chosen: Stretch[] = []
  for (const length of input.played) {
    const best = mostUnlike(fittingStretches(length, footage, chosen), footage, chosen)
    if (best) chosen.push(best)
  }
  return chosen.map(({ from }) => from)
}

function seenFootage(input: ShotStartsInput): Footage {
  const { fps, footageFrames, looks, sights, joints = [], sceneCuts = [], avoid = [], draw } = input
  const step = Math.max(1, Math.round(LOOK_STEP_SECONDS * fps))
  const moments = looks.map((look, index) => footageMoment(look, sights?.[index]))
  const none = footageMoment([])
  return {
    fps,
    footageFrames,
    step,
    joints,
    cuts: [...joints, ...sceneCuts],
    avoid,
    jumps: footageJumps(moments, place => videoAt(place * step, joints)),
    momentAt: frame => moments[Math.min(Math.floor(frame / step), moments.length - 1)] ?? none,
    ...(draw && { draw }),
  }
}

/** The stretches left when each wish in turn is kept wherever it can be. */
function fittingStretches(length: number, footage: Footage, chosen: readonly Stretch[]): readonly Stretch[] {
  const { step, cuts, jumps, joints } = footage
  let left = allStretches(length, footage)
  left = narrowed(left, ({ shows }) => shows.brightness >= LOOK_DARK)
  left = narrowed(left, ({ from, to }) => !cuts.some(cut => cut > from - JOINT_MARGIN && cut < to))
  left = nearest(left, stretch => lightOf(stretch, footage), 1, 0.1)
  left = nearest(left, stretch => -unrestOf(stretch, footage), -SAME_SIGHT, 0.03)
  left = narrowed(
    left,
    ({ from, to }) => !jumps.slice(Math.floor(from / step), Math.floor((to - 1) / step)).includes(true),
  )
  left = withAnotherView(left, chosen)
  left = leastRecentlyPlayed(left, footage)
  if (joints.length > 0) {
    const timesShown = (video: number) => chosen.filter(shot => shot.video === video).length
    left = highest(left, ({ video }) => -timesShown(video))
  }
  left = narrowed(left, stretch => isUnplayed(stretch, chosen))
  return clearOfPlayed(left, footage, chosen)
}

function allStretches(length: number, footage: Footage): readonly Stretch[] {
  const { footageFrames, step, joints, momentAt } = footage
  const count = Math.floor(Math.max(0, footageFrames - length) / step) + 1
  return Array.from({ length: count }, (_, index) => {
    const from = index * step
    const middle = from + Math.floor(length / 2)
    return { from, to: from + length, middle, shows: momentAt(middle), video: videoAt(from, joints) }
  })
}

/** From 1 on, every moment of a stretch is light and has something in it. */
function lightOf(stretch: Stretch, footage: Footage): number {
  const lights = momentsOf(stretch, footage).map(({ brightness, spread }) =>
    Math.min(brightness / LOOK_DARK, spread / LOOK_DETAIL),
  )
  return Math.min(...lights)
}

/** How far the view moves away from the one in the middle. */
function unrestOf(stretch: Stretch, footage: Footage): number {
  const { sight } = stretch.shows
  return sight
    ? Math.max(...momentsOf(stretch, footage).map(moment => sightDistance(moment.sight, sight)))
    : 0
}

function momentsOf({ from, to }: Stretch, { step, momentAt }: Footage): readonly FootageMoment[] {
  const count = Math.max(1, Math.ceil((to - from) / step))
  return Array.from({ length: count }, (_, index) => momentAt(from + index * step))
}

function withAnotherView(stretches: readonly Stretch[], chosen: readonly Stretch[]): readonly Stretch[] {
  const [last, beforeLast] = [chosen.at(-1)?.shows.sight, chosen.at(-2)?.shows.sight]
  const isOther = ({ shows }: Stretch) => !last || sightDistance(shows.sight, last) >= SAME_SIGHT
  const wasSame = last && beforeLast && sightDistance(beforeLast, last) < SAME_SIGHT
  return wasSame || stretches.some(stretch => isOther(stretch) && isUnplayed(stretch, chosen))
    ? narrowed(stretches, isOther)
    : stretches
}

/** What no earlier Post played, else what was played the longest ago. */
function leastRecentlyPlayed(stretches: readonly Stretch[], { avoid }: Footage): readonly Stretch[] {
  if (avoid.length === 0) return stretches
  return highest(stretches, ({ from, to }) => {
    const newest = avoid.findIndex(ranges => ranges.some(([start, end]) => start < to && end > from))
    return newest < 0 ? avoid.length : newest
  })
}

function clearOfPlayed(
  stretches: readonly Stretch[],
  { fps, step }: Footage,
  chosen: readonly Stretch[],
): readonly Stretch[] {
  if (chosen.length === 0) return stretches
  const gap = (stretch: Stretch) => Math.min(...chosen.map(shot => gapBetween(stretch, shot)))
  return stretches.some(stretch => isUnplayed(stretch, chosen))
    ? narrowed(stretches, stretch => gap(stretch) >= FRESH_GAP_SECONDS * fps)
    : nearest(stretches, gap, REUSE_GAP_SECONDS * fps, step)
}

function mostUnlike(
  stretches: readonly Stretch[],
  { footageFrames, draw }: Footage,
  chosen: readonly Stretch[],
): Stretch | undefined {
  const last = chosen.at(-1)
  const recent = chosen.slice(-LOOK_RECENT)
  const farFrom = chosen.slice(-FAR_FROM_LAST)
  const scores = stretches.map(({ middle, shows }) => {
    if (!last) return draw?.() ?? 0
    const isFar = farFrom.every(shot => Math.abs(shot.middle - middle) >= footageFrames * LOOK_FAR_SHARE)
    const leastOf = (shots: readonly Stretch[]) =>
      Math.min(...shots.map(shot => momentDistance(shows, shot.shows)))
    const score =
      (isFar ? FAR_BONUS : 0) +
      2 * momentDistance(shows, last.shows) +
      leastOf(recent) +
      0.5 * leastOf(chosen)
    return draw ? score * (SCORE_SPREAD_LOW + (1 - SCORE_SPREAD_LOW) * draw()) : score
  })
  return stretches[scores.indexOf(Math.max(...scores))]
}

function videoAt(frame: number, joints: readonly number[]): number {
  return joints.filter(joint => joint <= frame).length
}

function isUnplayed(stretch: Stretch, chosen: readonly Stretch[]): boolean {
  return chosen.every(shot => gapBetween(stretch, shot) >= 0)
}

/** The frames between two stretches; where they overlap, less than 0. */
function gapBetween(one: Stretch, other: Stretch): number {
  return Math.max(one.from, other.from) - Math.min(one.to, other.to)
}

/** Those that pass a test, or all when none does. */
function narrowed(stretches: readonly Stretch[], test: (stretch: Stretch) => boolean): readonly Stretch[] {
  const passing = stretches.filter(test)
  return passing.length > 0 ? passing : stretches
}

/** Those that reach what is wanted; when none does, those near the best. */
function nearest(
  stretches: readonly Stretch[],
  measure: (stretch: Stretch) => number,
  wanted: number,
  slack: number,
): readonly Stretch[] {
  const measures = stretches.map(measure)
  const best = Math.max(...measures)
  const least = best >= wanted ? wanted : best - slack
  return stretches.filter((_, index) => (measures[index] ?? 0) >= least)
}

function highest(stretches: readonly Stretch[], measure: (stretch: Stretch) => number): readonly Stretch[] {
  return nearest(stretches, measure, Number.POSITIVE_INFINITY, 0)
}
