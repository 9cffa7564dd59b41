import { roundTo2 } from '../../core/rounding.ts'
import { meanOf, sumOf } from '../../core/sums.ts'
import { WATCH_FPS, WATCH_FRAME, WATCH_NUMBERS, type WatchFrame } from './watch-frame.ts'

const { width: WIDTH, height: HEIGHT } = WATCH_FRAME
const BLOCKS_A_SIDE = 16
/** Lines this close to a seam belong to neither side of it. */
const SEAM_MARGIN = 2
const ROUNDING_SLACK = 1e-9

type Grey = WatchFrame['grey']
type Across = 'rows' | 'columns'

/** Seconds of a video. */
export type Stretch = { readonly from: number; readonly to: number }

/** The part of the frame that the picture fills; `from` and `to` are shares of its height or width. */
export type PictureBand = Stretch & { readonly across: Across; readonly outside: number }

export type ShownAgain = {
  readonly shots: readonly Stretch[]
  readonly again: readonly Stretch[]
  /** The share of all frames that lie in shots shown again. */
  readonly share: number
}

type Shot = { readonly first: WatchFrame; readonly blocks: (readonly number[])[] }

/** How to walk the lines of each direction through a frame's pixels. */
const LINES: Readonly<
  Record<Across, { count: number; length: number; lineStep: number; pixelStep: number }>
> = {
  rows: { count: HEIGHT, length: WIDTH, lineStep: WIDTH, pixelStep: 1 },
  columns: { count: WIDTH, length: HEIGHT, lineStep: 1, pixelStep: WIDTH },
}

/** The band between bars or blurred copies, when the picture fills no more than that. */
export function pictureBand(frames: readonly WatchFrame[]): PictureBand | undefined {
  const greys = frames.map(({ grey }) => grey)
  return bandAcross(greys, 'rows') ?? bandAcross(greys, 'columns')
}

/** The lines across which the picture changes sharply in nearly every frame. */
export function steadySeams(greys: readonly Grey[], across: Across): readonly number[] {
  const seams: number[] = []
  for (let line = 2; line < LINES[across].count - 2; line++) {
    const share = greys.filter(grey => isSeam(grey, line, across)).length / greys.length
    if (share >= WATCH_NUMBERS.seamSteady) seams.push(line)
  }
  return seams
}

export function plainStretches(frames: readonly WatchFrame[]): readonly Stretch[] {
  const stretches: Stretch[] = []
  let from: number | undefined
  for (const { second, grey } of frames) {
    if (isPlain(grey)) from ??= second
    else if (from !== undefined) {
      stretches.push({ from, to: second })
      from = undefined
    }
  }
  if (from !== undefined) stretches.push({ from, to: endOf(frames) })
  return stretches
    .filter(each => each.to - each.from >= WATCH_NUMBERS.plainSeconds - ROUNDING_SLACK)
    .map(rounded)
}

/** The share of a frame's inner pixels that lie on no edge. */
export function plainShare(grey: Grey): number {
  let plain = 0
  for (let y = 1; y < HEIGHT - 1; y++) {
    for (let x = 1; x < WIDTH - 1; x++) if (edgeAt(grey, y * WIDTH + x) < WATCH_NUMBERS.plainEdge) plain++
  }
  return plain / ((WIDTH - 2) * (HEIGHT - 2))
}

/** The mean levels of a frame's 16 by 16 blocks, row by row. */
export function blocksOf(grey: Grey): readonly number[] {
  return Array.from({ length: BLOCKS_A_SIDE ** 2 }, (_, block) => {
    const [top, bottom] = blockBounds(Math.floor(block / BLOCKS_A_SIDE), HEIGHT)
    const [left, right] = blockBounds(block % BLOCKS_A_SIDE, WIDTH)
    let sum = 0
    for (let y = top; y < bottom; y++) for (let x = left; x < right; x++) sum += grey[y * WIDTH + x] ?? 0
    return sum / ((bottom - top) * (right - left))
  })
}

export function blocksApart(one: readonly number[], other: readonly number[]): number {
  return meanOf(one.map((level, block) => Math.abs(level - (other[block] ?? 0))))
}

/** A video's shots, and those of them that come back after another one. */
export function shownAgain(frames: readonly WatchFrame[]): ShownAgain {
  if (frames.length === 0) return { shots: [], again: [], share: 0 }
  const shots = shotsOf(frames)
  const groups = groupsOf(shots)
  const timed = shots.map(({ first, blocks }, index) => ({
    stretch: rounded({ from: first.second, to: shots[index + 1]?.first.second ?? endOf(frames) }),
    frames: blocks.length,
    isRepeat:
      groups.indexOf(groups[index] ?? index) < index &&
      groups[index - 1] !== groups[index] &&
      !isPlain(first.grey),
  }))
  const repeats = timed.filter(({ isRepeat }) => isRepeat)
  return {
    shots: timed.map(({ stretch }) => stretch),
    again: repeats.map(({ stretch }) => stretch),
    share: roundTo2(sumOf(repeats.map(shot => shot.frames)) / frames.length),
  }
}

function bandAcross(greys: readonly Grey[], across: Across): PictureBand | undefined {
  const { count } = LINES[across]
  const seams = steadySeams(greys, across)
  const from = seams.find(line => line > 0.08 * count && line < 0.45 * count)
  const to = seams.findLast(line => line > 0.55 * count && line < 0.92 * count)
  if (from === undefined || to === undefined) return undefined
  const inside = meanEdge(greys, across, line => line > from + SEAM_MARGIN && line < to - SEAM_MARGIN)
  const around = meanEdge(greys, across, line => line < from - SEAM_MARGIN || line > to + SEAM_MARGIN)
  const outside = inside > 0 ? around / inside : 1
  if (outside >= WATCH_NUMBERS.fillOutside) return undefined
  return { across, ...rounded({ from: from / count, to: to / count }), outside: roundTo2(outside) }
}

function isSeam(grey: Grey, line: number, across: Across): boolean {
  const { length, lineStep, pixelStep } = LINES[across]
  let changed = 0
  for (let along = 0; along < length; along++) {
    if (changeAcross(grey, line * lineStep + along * pixelStep, lineStep) > WATCH_NUMBERS.seamChange)
      changed++
  }
  return changed > length * WATCH_NUMBERS.seam
}

/** The mean edge value of the inner pixels on some of the lines. */
function meanEdge(greys: readonly Grey[], across: Across, counts: (line: number) => boolean): number {
  const { count, length, lineStep, pixelStep } = LINES[across]
  let sum = 0
  let pixels = 0
  for (let line = 1; line < count - 1; line++) {
    if (!counts(line)) continue
    for (const grey of greys) {
      for (let along = 1; along < length - 1; along++)
        sum += edgeAt(grey, line * lineStep + along * pixelStep)
      pixels += length - 2
    }
  }
  return pixels === 0 ? 0 : sum / pixels
}

function edgeAt(grey: Grey, pixel: number): number {
  return changeAcross(grey, pixel, 1) + changeAcross(grey, pixel, WIDTH)
}

function changeAcross(grey: Grey, pixel: number, step: number): number {
  return Math.abs((grey[pixel + step] ?? 0) - (grey[pixel - step] ?? 0))
}

function isPlain(grey: Grey): boolean {
  return plainShare(grey) >= WATCH_NUMBERS.plainShare
}

function blockBounds(block: number, size: number): readonly [start: number, end: number] {
  return [Math.floor((block * size) / BLOCKS_A_SIDE), Math.floor(((block + 1) * size) / BLOCKS_A_SIDE)]
}

function shotsOf(frames: readonly WatchFrame[]): readonly Shot[] {
  const shots: Shot[] = []
  for (const frame of frames) {
    const blocks = blocksOf(frame.grey)
    const shot = shots.at(-1)
    const before = shot?.blocks.at(-1)
    if (shot && before && blocksApart(before, blocks) <= WATCH_NUMBERS.cut) shot.blocks.push(blocks)
    else shots.push({ first: frame, blocks: [blocks] })
  }
  return shots
}

/** A group number for each shot. Shots that are alike, directly or through others, share one. */
function groupsOf(shots: readonly Shot[]): readonly number[] {
  let groups = shots.map((_, index) => index)
  for (const [index, shot] of shots.entries()) {
    for (const [earlier, other] of shots.slice(0, index).entries()) {
      const [kept = earlier, merged] = [groups[earlier], groups[index]]
      if (kept !== merged && areAlike(shot, other))
        groups = groups.map(each => (each === merged ? kept : each))
    }
  }
  return groups
}

function areAlike(one: Shot, other: Shot): boolean {
  return one.blocks.some(frame => other.blocks.some(each => blocksApart(frame, each) < WATCH_NUMBERS.same))
}

function endOf(frames: readonly WatchFrame[]): number {
  return (frames.at(-1)?.second ?? 0) + 1 / WATCH_FPS
}

function rounded({ from, to }: Stretch): Stretch {
  return { from: roundTo2(from), to: roundTo2(to) }
}
