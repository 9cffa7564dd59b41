import { clamp } from '../../core/clamp.ts'
import { isNumber } from '../../core/parsed.ts'
import { roundTo2 } from '../../core/rounding.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'
import type { LookSheets } from './look-settings.ts'

const PARTS = ['start', 'middle', 'end'] as const

/** A frame that the AI is shown: of which shot, from 1, and at which second of the video. */
export type LookTile = {
  readonly shot: number
  readonly part: (typeof PARTS)[number]
  readonly at: number
}

/** The frames that the AI is shown, by the pictures that they are put on. */
export type LookFrames = {
  readonly sheets: readonly (readonly LookTile[])[]
  /** A moment of every second. */
  readonly strip: readonly number[]
  readonly cuts?: readonly (readonly LookTile[])[]
  readonly closeUps?: readonly (readonly LookTile[])[]
}

const IN_FROM_THE_CUT = 0.15
const CLOSE_UPS_PER_SHEET = 2

/** How long before the end of the video the last shot is shown again. */
const BEFORE_THE_END = [1, 0.5]

/** Plans which frames of a video the AI is shown. The shots' lengths are in frames. */
export function lookFrames(
  shotFrames: readonly number[],
  fps: number,
  seconds: number,
  { shotsPerSheet, closeUp }: Pick<LookSheets, 'shotsPerSheet' | 'closeUp'>,
): LookFrames {
  const { shots, length, within } = timeline(shotFrames, fps, seconds)
  const tiles = shots.flatMap((shot, index) =>
    PARTS.map(part => ({ shot: index + 1, part, at: within(momentOf(shot, part)) })),
  )
  const cuts = shots.flatMap(({ start: cut }, index): readonly LookTile[] =>
    index === 0 || cut >= length
      ? []
      : [
          { shot: index, part: 'end', at: within(cut - 1.5 / fps) },
          { shot: index + 1, part: 'start', at: within(cut) },
          { shot: index + 1, part: 'start', at: within(cut + 0.5 / fps) },
        ],
  )
  const ending = [...BEFORE_THE_END.map(before => length - before), within(length) - 0.5 / fps].map(
    (at): LookTile => ({ shot: shots.length, part: 'end', at: within(at) }),
  )
  const perSheet = shotsPerSheet * PARTS.length
  return {
    sheets: grouped(tiles, perSheet),
    strip: Array.from({ length: Math.max(1, Math.floor(length)) }, (_, second) => within(second + 0.5)),
    ...(shots.length > 0 && { cuts: grouped([...cuts, ...ending], perSheet) }),
    ...(closeUp && {
      closeUps: grouped(
        tiles.filter(({ part }) => part === 'middle'),
        CLOSE_UPS_PER_SHEET,
      ),
    }),
  }
}

/** The middle of every shot, in seconds. */
export function shotMoments(shotFrames: readonly number[], fps: number, seconds: number): readonly number[] {
  const { shots, within } = timeline(shotFrames, fps, seconds)
  return shots.map(shot => roundTo2(within(momentOf(shot, 'middle'))))
}

/** The shots on the video's clock, and what keeps a moment inside the video. */
function timeline(shotFrames: readonly number[], fps: number, seconds: number) {
  const ends: number[] = []
  for (const frames of shotFrames) ends.push((ends.at(-1) ?? 0) + frames)
  // A video whose length cannot be told is taken to be as long as its shots.
  const length = isNumber(seconds) ? seconds : (ends.at(-1) ?? 0) / fps
  const last = Math.max(0, length - 1 / fps)
  const shots = ends.map(
    (end, index): TimeStretch => ({ start: (ends[index - 1] ?? 0) / fps, end: Math.min(end / fps, length) }),
  )
  return { shots, length, within: (moment: number) => clamp(moment, 0, last) }
}

function momentOf({ start, end }: TimeStretch, part: LookTile['part']): number {
  if (part === 'middle') return (start + end) / 2
  return part === 'start' ? start + IN_FROM_THE_CUT : end - IN_FROM_THE_CUT
}

function grouped<Item>(items: readonly Item[], size: number): readonly (readonly Item[])[] {
  return Array.from({ length: Math.ceil(items.length / size) }, (_, group) =>
    items.slice(group * size, (group + 1) * size),
  )
}
