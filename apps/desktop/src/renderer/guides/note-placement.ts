import {
  type Box,
  between,
  centreOf,
  clampBox,
  clampPoint,
  distance,
  distanceToBox,
  grown,
  overlap,
  type Point,
  type Size,
  sharedBox,
} from './boxes.ts'

const NOTE_GAP = 72
const HEAD_GAP = 36
const PART_GAP = 64
const LIT_MARGIN = 18
const SHORTEST_ARROW = 30
const COSTS = {
  onTarget: 5000,
  onAvoided: 2000,
  word: 3,
  mostWords: 45,
  shortArrow: 300,
  underLight: 2,
  crossing: 400,
}

/** Where a note stands from its target: right, left, below or on top. */
export type Side = 'r' | 'l' | 'b' | 't'
export type NoteSize = Size & { readonly wordsH: number }
export type PlacedNote = Point & { readonly side: Side; readonly from: Point }

/** Along the side: centred on the anchor, flush with its first or last edge, or under a centred note. */
type Spot = readonly [Side, 'centre' | 'first' | 'last' | 'under']
type Candidate = { readonly box: Box; readonly side: Side; readonly from: Point; readonly cost: number }
type PartCandidate = Candidate & { readonly thing: Box }
type Layout = 'one' | 'row' | 'column'

const NOTE_SPOTS: readonly Spot[] = [
  ['r', 'centre'],
  ['l', 'centre'],
  ['b', 'centre'],
  ['t', 'centre'],
  ['b', 'last'],
  ['t', 'first'],
  ['l', 'last'],
  ['r', 'first'],
]
const MIRRORED_SPOTS: readonly Spot[] = [
  ['l', 'centre'],
  ['r', 'centre'],
  ['b', 'centre'],
  ['t', 'centre'],
  ['b', 'first'],
  ['t', 'last'],
  ['r', 'last'],
  ['l', 'first'],
]
const GROUP_SPOTS: readonly Spot[] = [
  ['b', 'centre'],
  ['b', 'first'],
  ['b', 'last'],
  ['t', 'centre'],
  ['t', 'first'],
  ['t', 'last'],
  ['l', 'centre'],
  ['l', 'first'],
  ['r', 'centre'],
  ['r', 'first'],
  ['r', 'under'],
  ['l', 'under'],
]
const ALIGN_COSTS: Record<Spot[1], number> = { centre: 0, first: 3, last: 3, under: 60 }
const UNDER_GAP = 16

const HEAD_SIDE_COSTS: Record<Layout, Record<Side, number>> = {
  row: { l: 0, t: 2, r: 6, b: 10 },
  column: { t: 0, r: 4, b: 6, l: 40 },
  one: { t: 0, r: 4, b: 6, l: 8 },
}
const PART_SIDE_COSTS: Record<Layout, Record<Side, number>> = {
  row: { b: 0, t: 8, l: 40, r: 40 },
  column: { l: 0, r: 6, b: 40, t: 40 },
  one: { r: 0, l: 2, b: 4, t: 6 },
}
const SIDES_ROUND_ONE_THING: readonly Side[] = ['r', 'b', 'l', 't']

type Surroundings = {
  readonly avoid?: readonly Box[]
  /** What the loop covers. */
  readonly drawn?: Box
  /** The spotlight. */
  readonly lit?: Box
  readonly words?: readonly Box[]
  readonly rightToLeft?: boolean
}

/** The place beside the target where a note covers neither the target nor, if it can, the words around it. */
export function placeNote(
  target: Box,
  size: NoteSize,
  room: Box,
  surroundings: Surroundings = {},
): PlacedNote {
  const { avoid = [], drawn = target, lit, words = [], rightToLeft } = surroundings
  const avoided = (lit && sharedBox(target, grown(lit, -LIT_MARGIN / 3))) ?? target
  const candidates = (rightToLeft ? MIRRORED_SPOTS : NOTE_SPOTS).map((spot, rank): Candidate => {
    const { box, side, from, cost } = candidateAt(spot, grown(avoided, NOTE_GAP), target, size, room)
    const covers = [grown(target, 22), grown(drawn, 12), ...(lit ? [grown(lit, LIT_MARGIN)] : [])].some(
      near => overlap(box, near),
    )
    const costs = [
      2 * rank,
      covers ? COSTS.onTarget : 0,
      COSTS.onAvoided * countOverlaps(box, avoid, 10),
      Math.min(COSTS.mostWords, COSTS.word * countOverlaps(box, words, LIT_MARGIN / 3)),
      shortArrowCost(from, drawn),
      // An arrow that runs far under the light before it meets the loop is hard to see.
      lit ? COSTS.underLight * Math.max(0, distanceToBox(from, drawn) - distanceToBox(from, lit)) : 0,
    ]
    return { box, side, from, cost: costs.reduce((sum, one) => sum + one, cost) }
  })
  return placed(cheapest(candidates))
}

/** A head note and a note for each of its things, so that no note covers another or lies on another's arrow. */
export function placeNotes(
  drawn: Box,
  things: readonly Box[],
  headSize: NoteSize,
  partSizes: readonly NoteSize[],
  room: Box,
  avoid: readonly Box[] = [],
): { readonly head: Point; readonly parts: readonly PlacedNote[] } {
  const layout = layoutOf(things)
  const candidatesFor = (anchor: Box, size: NoteSize, gap: number, sideCost: (side: Side) => number) =>
    GROUP_SPOTS.map(spot => {
      const { cost, ...at } = candidateAt(spot, grown(drawn, gap), anchor, size, room)
      const covered =
        COSTS.onTarget * countOverlaps(at.box, [drawn, ...things], 6) +
        COSTS.onAvoided * countOverlaps(at.box, avoid, 10)
      return { ...at, cost: cost + sideCost(at.side) + ALIGN_COSTS[spot[1]] + covered }
    })
  const heads = candidatesFor(drawn, headSize, HEAD_GAP, side => HEAD_SIDE_COSTS[layout][side])
  const parts = partSizes.map((size, place) => {
    const thing = things[place] ?? drawn
    const preferred = layout === 'one' ? SIDES_ROUND_ONE_THING[place] : undefined
    const others = things.filter(other => !overlap(other, thing))
    return candidatesFor(
      thing,
      size,
      PART_GAP,
      side => PART_SIDE_COSTS[layout][side] - (side === preferred ? 4 : 0),
    ).map(at => {
      const crossed = others.filter(other => lineCrosses({ ...at, thing }, other)).length
      return { ...at, thing, cost: at.cost + shortArrowCost(at.from, drawn) + COSTS.crossing * crossed }
    })
  })

  let best = { cost: Number.POSITIVE_INFINITY, head: cheapest(heads), parts: parts.map(cheapest) }
  function choose(chosen: PartCandidate[], cost: number) {
    if (cost >= best.cost) return
    const next = parts[chosen.length]
    if (next) {
      for (const part of next) choose([...chosen, part], cost + part.cost + clashCost(part, chosen))
      return
    }
    const head = cheapest(heads.map(at => ({ ...at, cost: cost + at.cost + clashCost(at, chosen) })))
    if (head.cost < best.cost) best = { cost: head.cost, head, parts: chosen }
  }
  choose([], 0)
  return { head: { x: best.head.box.x, y: best.head.box.y }, parts: best.parts.map(placed) }
}

/** Just outside `around`, lined up with `anchor` and clamped to the room. Its cost is how far clamping moved it. */
function candidateAt([side, align]: Spot, around: Box, anchor: Box, size: NoteSize, room: Box): Candidate {
  const { w, h } = size
  const share = { first: 0, centre: 0.5, last: 1, under: 0.5 }[align]
  const below = align === 'under' ? h + UNDER_GAP : 0
  const [x, y] = [anchor.x + (anchor.w - w) * share, anchor.y + (anchor.h - h) * share + below]
  const wanted = {
    r: { x: around.x + around.w, y },
    l: { x: around.x - w, y },
    b: { x, y: around.y + around.h },
    t: { x, y: around.y - h },
  }[side]
  const box = clampBox(room, { ...wanted, w, h })
  return { box, side, from: arrowStart(box, side, size.wordsH), cost: distance(wanted, box) }
}

function arrowStart({ x, y, w, h }: Box, side: Side, wordsH: number): Point {
  const middle = y + Math.min(wordsH, h) / 2
  return {
    r: { x: x - 6, y: middle },
    l: { x: x + w + 6, y: middle },
    b: { x: x + w / 2, y: y - 6 },
    t: { x: x + w / 2, y: y + wordsH + 6 },
  }[side]
}

function layoutOf(things: readonly Box[]): Layout {
  const spread = (axis: keyof Point) => {
    const places = things.map(thing => centreOf(thing)[axis])
    return Math.max(...places) - Math.min(...places)
  }
  if (spread('x') <= 8 && spread('y') <= 8) return 'one'
  return spread('x') > spread('y') ? 'row' : 'column'
}

function clashCost(note: Candidate | PartCandidate, chosen: readonly PartCandidate[]): number {
  return chosen.reduce((sum, other) => {
    const crossings = [lineCrosses(other, note.box), 'thing' in note && lineCrosses(note, other.box)].filter(
      Boolean,
    )
    return (
      sum + COSTS.onAvoided * countOverlaps(note.box, [other.box], 10) + COSTS.crossing * crossings.length
    )
  }, 0)
}

function lineCrosses({ from, thing }: PartCandidate, box: Box): boolean {
  const to = clampPoint(thing, from)
  const steps = Math.ceil(distance(from, to) / 8) || 1
  return Array.from({ length: steps + 1 }, (_, step) => between(from, to, step / steps)).some(
    point => distanceToBox(point, box) === 0,
  )
}

function shortArrowCost(from: Point, drawn: Box): number {
  return distanceToBox(from, drawn) < SHORTEST_ARROW ? COSTS.shortArrow : 0
}

function countOverlaps(box: Box, others: readonly Box[], margin: number): number {
  return others.filter(other => overlap(box, grown(other, margin))).length
}

/** The first of the cheapest. */
function cheapest<Choice extends Candidate>(choices: readonly Choice[]): Choice {
  return choices.reduce((best, choice) => (choice.cost < best.cost ? choice : best))
}

function placed({ box, side, from }: Candidate): PlacedNote {
  return { x: box.x, y: box.y, side, from }
}
