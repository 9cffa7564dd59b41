/*
 * Checks that an element handed from one layer to another does not jump. For each hand-off name,
 * `mismatches` walks the frames in order and compares copies that are on screen together, and
 * copies that replace one another across a short gap. `worstOfEachRun` then reduces neighbouring
 * mismatches to the largest, and `finding` puts that into words with its shot and time. The
 * reduction relies on the mismatches coming in frame order.
 */
import type { DrawingBox } from '../../drawing/drawing-marks.ts'
import { limitFindings } from '../../drawing/drawing-self-check.ts'
import type { FilmScene } from '../sound/sound-plan.ts'
import { type FilmMark, type FilmTrace, LAUNCH_FILM_SELF_CHECK, type SelfCheckFinding } from './self-check.ts'
import { clockText, findingAt, pixelsText, shotAt } from './self-check-text.ts'

const { handOffPixels, handOffGapFrames, crossfadeOpacity, shownOpacity } = LAUNCH_FILM_SELF_CHECK
/** Mismatches closer together than this are one finding. */
const SAME_FINDING_FRAMES = 12

/** `began` is the old copy's last frame, when the copies were swapped. */
type Mismatch = {
  readonly frame: number
  readonly distance: number
  readonly detail: string
  readonly began?: number
}

/** Where the copies of an element that is handed from one layer to another do not lie on each other. */
export function handOffFindings(
  trace: FilmTrace,
  shots: readonly FilmScene[],
  fps: number,
): readonly SelfCheckFinding[] {
  // Copies share a name, so the set makes sure that each name is checked once; elements without
  // one fall out.
  const names = new Set(trace.elements.flatMap(({ handOff }) => handOff ?? []))
  return limitFindings(
    [...names].flatMap(name =>
      worstOfEachRun(mismatches(trace, name)).map(worst => finding(name, worst, shots, fps)),
    ),
  )
}

/** The largest difference between two boxes' edges. */
export function edgeDistance(
  one: DrawingBox,
  other: DrawingBox,
): { readonly distance: number; readonly edge: string } {
  // Right and bottom follow from the left and top differences plus the difference in size. Boxes
  // [0, 0, 100, 20] and [2, 0, 103, 20] differ by 2 at the left and 5 at the right, so the right
  // edge is reported. On a tie the edge listed first wins.
  const [left, top] = [one[0] - other[0], one[1] - other[1]]
  const apart = { left, top, right: left + one[2] - other[2], bottom: top + one[3] - other[3] }
  return Object.entries(apart)
    .map(([edge, by]) => ({ edge, distance: Math.abs(by) }))
    .reduce((most, next) => (next.distance > most.distance ? next : most))
}

function mismatches({ elements, frames }: FilmTrace, name: string): readonly Mismatch[] {
  const compared = (one: FilmMark, other: FilmMark) => ({
    ...edgeDistance(one.box, other.box),
    one: elements[one.element]?.label,
    other: elements[other.element]?.label,
  })
  const found: Mismatch[] = []
  // The latest frame that had a shown copy. Empty frames are skipped without touching it, so it
  // still holds the old copy when the new one arrives.
  let before: { readonly frame: number; readonly copies: readonly FilmMark[] } | undefined
  for (const [frame, marks] of frames.entries()) {
    const copies = marks.filter(
      ({ element, opacity }) => elements[element]?.handOff === name && opacity >= shownOpacity,
    )
    if (copies.length === 0) continue
    // Copies below the crossfade opacity are left out here, so a copy that is still fading is not
    // held against the other.
    const solid = copies.filter(({ opacity }) => opacity >= crossfadeOpacity)
    for (const { one, other, edge, distance } of solid.flatMap((copy, place) =>
      solid.slice(place + 1).map(next => compared(copy, next)),
    )) {
      found.push({
        frame,
        distance,
        detail: `${one} and ${other} are on screen together, and their ${edge} edges are ${pixelsText(distance)} apart.`,
      })
    }
    // A swap needs a short enough gap and no element in common. From frame 29 to frame 32 the gap
    // is 32 − 29 − 1 = 2 frames. If one element stays on, nothing was replaced.
    const isSwap =
      before &&
      frame - before.frame - 1 <= handOffGapFrames &&
      !before.copies.some(old => copies.some(copy => copy.element === old.element))
    if (before && isSwap) {
      // With several copies on either side, the closest pair is taken as the hand-off, so an
      // unrelated pairing does not raise a finding.
      const { one, other, edge, distance } = before.copies
        .flatMap(old => copies.map(copy => compared(old, copy)))
        .reduce((least, next) => (next.distance < least.distance ? next : least))
      found.push({
        frame,
        distance,
        began: before.frame,
        detail: `${one} is swapped for ${other}, which lands with its ${edge} edge ${pixelsText(distance)} from where the first left.`,
      })
    }
    before = { frame, copies }
  }
  // The small allowance keeps a distance of exactly the limit from failing through rounding.
  return found.filter(({ distance }) => distance > handOffPixels + 1e-6)
}

function worstOfEachRun(found: readonly Mismatch[]): readonly Mismatch[] {
  const worst: Mismatch[] = []
  for (const [place, mismatch] of found.entries()) {
    // The distance in frames is measured from the previous mismatch, not from the start of the
    // run, so a long unbroken mismatch stays one finding. The first one has nothing before it and
    // opens a run.
    const isNewRun =
      mismatch.frame - (found[place - 1]?.frame ?? Number.NEGATIVE_INFINITY) > SAME_FINDING_FRAMES
    // The run's worst so far is taken off and the larger of the two put back; on a tie the earlier
    // one stays.
    const open = isNewRun ? undefined : worst.pop()
    worst.push(open && open.distance >= mismatch.distance ? open : mismatch)
  }
  return worst
}

function finding(
  name: string,
  { frame, distance, detail, began }: Mismatch,
  shots: readonly FilmScene[],
  fps: number,
): SelfCheckFinding {
  const at = findingAt(shots, frame / fps)
  // For a swap, the shot in which the old copy was last seen; the text says "between the shots"
  // only if it differs from the shot of the new copy.
  const left = began === undefined ? undefined : shotAt(shots, began / fps)
  const inShot =
    left !== undefined && left !== at.shot
      ? `between the shots "${left}" and "${at.shot}"`
      : `in the shot "${at.shot}"`
  const time = clockText(frame / fps)
  return {
    rule: 'hand-off',
    ...at,
    problem: `The hand-off of "${name}" ${at.shot === undefined ? 'in the film' : inShot} is ${pixelsText(distance)} off at ${time}: ${detail} A hand-off has to match to within 1 px.`,
    fix: `Make the two copies of "${name}" lie on each other to within 1 px at ${time}: measure the box of the one that stays through the real camera at the landing time (build.md, "The heading flying into the UI") and put the other on it.`,
  }
}
