import { upperMedian } from '../../core/median.ts'
import { postRandom } from '../../core/post-random.ts'
import { meanOf } from '../../core/sums.ts'
import { type FrameRange, startsByLook } from './shot-starts.ts'

/** The share of a picture's width that is kept clear at each side for the platforms' buttons. */
export const PLATFORM_SAFE_SHARE = 0.11
/** A slow shot plays at this rate. */
export const SLOW_RATE = 0.5
/** The shortest and the longest shot. */
export const SHOT_SECONDS = { min: 2, max: 8 } as const

/** A song's loudness is known this often. */
export const LOUDNESS_STEP_SECONDS = 0.5

/** What the shot cutter is told; times are seconds of the clip, and places in the footage its frames. */
export type ShotCutterInput = {
  readonly beats: readonly number[]
  readonly fps: number
  /** The clip's length. */
  readonly frames: number
  readonly footageFrames: number
  /** The song's loudness, every half second of the clip. */
  readonly loudness?: readonly number[]
  /** Small pictures of the footage, and how a picture model sees it, every half second. */
  readonly looks?: readonly (readonly number[])[]
  readonly sights?: readonly (readonly number[])[]
  readonly joints?: readonly number[]
  readonly sceneCuts?: readonly number[]
  /** The Post's id; the same Post gets the same shots. */
  readonly seed?: string
  /** What earlier Posts played, the newest Post first. */
  readonly avoid?: readonly (readonly FrameRange[])[]
  /** The share of the shots to slow. */
  readonly slowShare?: number
}

/** How a song's video shows its footage: as one take, or cut on the beat, with a share of the shots slowed. */
export type FootageCut = 'one_take' | Pick<ShotCutterInput, 'slowShare'>

/** How a shot is scaled, from its start to its end, and around which point, in percent of the picture. */
export type ShotFraming = {
  readonly zoom: readonly [start: number, end: number]
  readonly x: number
  readonly y: number
}

/** A shot runs until the next one starts. */
export type BeatShot = {
  readonly from: number
  readonly footageFrom: number
  /** Only on a slow shot. */
  readonly rate?: typeof SLOW_RATE
  readonly framing: ShotFraming
  /** Whether the cut into this shot gets a light burn. */
  readonly burn?: true
  /** A smooth copy of a slow shot, played from its start at full speed. */
  readonly file?: string
}

type Cut = { readonly from: number; readonly isSlow: boolean }

const BAR_BEATS = 4
const STILL_BARS = 4
const SLOW_BARS = 2
const FAST_BARS = [2, 1, 2, 2] as const
const SLOW_AFTER = 3
const CALM_SHARE = 0.85
const BURN_GAP = 3
const BURN_EVERY = 4
const GOLDEN_RATIO = 0.6180339887
/** Beats are measured, so that what should last 2 seconds may last a hair less. */
const HAIR = 1e-9

const FRAMINGS: readonly [ShotFraming, ...ShotFraming[]] = [
  { zoom: [1, 1.08], x: 50, y: 50 },
  { zoom: [1.38, 1.3], x: 50, y: 32 },
  { zoom: [1.12, 1], x: 50, y: 50 },
  { zoom: [1.32, 1.4], x: 32, y: 58 },
  { zoom: [1.04, 1.14], x: 50, y: 42 },
  { zoom: [1.3, 1.36], x: 68, y: 52 },
]

/** Cuts footage into shots on a song's beat; no shots when the beat or the footage does not allow them. */
export function lyricShots(input: ShotCutterInput): readonly BeatShot[] {
  const { frames, footageFrames, seed } = input
  const cuts = cutsOnBeat(input)
  const played = cuts.map(({ from, isSlow }, index) => {
    const length = (cuts[index + 1]?.from ?? frames) - from
    return isSlow ? Math.ceil(length * SLOW_RATE) : length
  })
  const room = footageFrames - Math.max(...played)
  if (cuts.length < 2 || room < 0) return []

  const phase = seed === undefined ? 0 : postRandom(`${seed}:spread`)()
  const starts = footageStarts(input, played, room, phase)
  const burns = burnsOf(cuts)
  const firstFraming = Math.floor(phase * FRAMINGS.length)
  return cuts.map(({ from, isSlow }, index) => ({
    from,
    footageFrom: starts[index] ?? 0,
    ...(isSlow && { rate: SLOW_RATE }),
    framing: FRAMINGS[(firstFraming + index) % FRAMINGS.length] ?? FRAMINGS[0],
    ...(burns.has(index) && { burn: true }),
  }))
}

function cutsOnBeat({ beats, fps, frames, loudness, slowShare }: ShotCutterInput): readonly Cut[] {
  const beat = ((beats.at(-1) ?? 0) - (beats[0] ?? 0)) / (beats.length - 1)
  if (!(beat > 0)) return []
  const isCalm = calmParts(fps, frames, loudness)
  const fastMost = fastShotsInRow(slowShare)
  const cuts: Cut[] = []
  let from: number | undefined = 0
  let onBeat = 0
  let fastShots = 0
  for (let turn = 0; from !== undefined; turn += 1) {
    const isStill = isCalm(from, from + Math.round(2 * BAR_BEATS * beat * fps))
    const isSlow = isStill || fastShots >= fastMost
    cuts.push({ from, isSlow })
    fastShots = isSlow ? 0 : fastShots + 1
    const fastBars = FAST_BARS[turn % FAST_BARS.length] ?? 1
    const bars = isStill ? STILL_BARS : isSlow ? SLOW_BARS : fastBars
    onBeat = nextCutBeat(beats, onBeat, barsThatFit(bars, beat))
    from = cutFrame(beats[onBeat], fps, frames)
  }
  return cuts
}

/** Tells whether the song is quieter than usual from one frame of a clip to another. */
function calmParts(
  fps: number,
  frames: number,
  loudness: readonly number[] = [],
): (from: number, to: number) => boolean {
  const stepOf = (frame: number) => frame / fps / LOUDNESS_STEP_SECONDS
  const known = loudness.slice(0, Math.ceil(stepOf(frames)))
  const usual = upperMedian(known)
  return (from, to) => {
    const first = Math.floor(stepOf(from))
    const part = known.slice(first, Math.max(first + 1, Math.floor(stepOf(Math.min(to, frames)))))
    return usual > 0 && part.length > 0 && meanOf(part) < CALM_SHARE * usual
  }
}

/** How many fast shots come before a slow one. */
function fastShotsInRow(slowShare: number | undefined): number {
  if (slowShare === undefined) return SLOW_AFTER
  if (slowShare <= 0) return Number.POSITIVE_INFINITY
  if (slowShare >= 0.75) return 0
  if (slowShare >= 0.45) return 1
  if (slowShare >= 0.25) return 2
  return Math.max(SLOW_AFTER, Math.round(1 / slowShare) - 1)
}

function barsThatFit(bars: number, beat: number): number {
  const isTooLong = bars * BAR_BEATS * beat > SHOT_SECONDS.max + HAIR
  return bars > 1 && isTooLong ? barsThatFit(bars / 2, beat) : bars
}

/** The place of the beat that ends a shot; past the last one when the beats end before it may. */
function nextCutBeat(beats: readonly number[], from: number, bars: number): number {
  const start = beats[from] ?? 0
  let next = from + bars * BAR_BEATS
  while ((beats[next] ?? Number.POSITIVE_INFINITY) - start < SHOT_SECONDS.min - HAIR) next += BAR_BEATS
  return next
}

/** The frame of a cut that leaves the last shot its shortest time. */
function cutFrame(seconds: number | undefined, fps: number, frames: number): number | undefined {
  if (seconds === undefined) return undefined
  const frame = Math.round(seconds * fps)
  return frame < frames && frames - frame >= SHOT_SECONDS.min * fps ? frame : undefined
}

function footageStarts(
  input: ShotCutterInput,
  played: readonly number[],
  room: number,
  phase: number,
): readonly number[] {
  const { looks = [], seed } = input
  if (looks.length > 1) {
    return startsByLook({
      ...input,
      looks,
      played,
      ...(seed !== undefined && { draw: postRandom(`${seed}:shots`) }),
    })
  }
  return played.map((_, index) => Math.floor(((index * GOLDEN_RATIO + phase) % 1) * room))
}

/** The shots that get a light burn: where the pace changes, and else now and then. */
function burnsOf(cuts: readonly Cut[]): ReadonlySet<number> {
  const burns = new Set<number>()
  let last: number | undefined
  for (const [index, { isSlow }] of cuts.entries()) {
    const isFree = index > 0 && (last === undefined || index - last >= BURN_GAP)
    if (isFree && (isSlow !== cuts[index - 1]?.isSlow || index - (last ?? 0) >= BURN_EVERY)) {
      burns.add(index)
      last = index
    }
  }
  return burns
}
