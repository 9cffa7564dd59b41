import { clamp } from '@vellora/records/core/clamp.ts'

export const HOURS_IN_GRID = 24
export const HOUR_HEIGHT_PX = 40
export const BLOCK_TOP_PAD_PX = 2
export const BLOCK_GAP_PX = 4
export const BLOCK_MIN_HEIGHT_PX = 48

export type TimeGridBlock = { readonly minutes: number; readonly height: number }

export type TimeGridLayout = {
  /** The height of each hour. */
  readonly hours: readonly number[]
  readonly hourTops: readonly number[]
  /** By column, then in the order in which its blocks were given. */
  readonly tops: readonly (readonly number[])[]
  readonly hourPx: number
}

/** Stacks blocks that would overlap; an hour grows, in every column, to hold those pushed down inside it. */
export function timeGridLayout(
  columns: readonly (readonly TimeGridBlock[])[],
  hourPx: number,
): TimeGridLayout {
  const stacks = columns.map(blocks => ({
    blocks: blocks
      .map((block, place) => ({ ...block, place }))
      .sort((one, other) => one.minutes - other.minutes),
    tops: blocks.map(() => 0),
    bottom: Number.NEGATIVE_INFINITY,
  }))
  const hours: number[] = []
  const hourTops: number[] = []
  let hourTop = 0
  for (let hour = 0; hour < HOURS_IN_GRID; hour++) {
    let hourHeight = hourPx
    for (const stack of stacks) {
      for (const { minutes, height, place } of stack.blocks) {
        if (Math.floor(minutes / 60) !== hour) continue
        const natural = hourTop + ((minutes - hour * 60) / 60) * hourPx + BLOCK_TOP_PAD_PX
        const stacked = stack.bottom + BLOCK_GAP_PX
        const isPushed = stacked > natural + 0.01
        const top = isPushed ? stacked : natural
        stack.tops[place] = top
        stack.bottom = top + height
        if (isPushed) hourHeight = Math.max(hourHeight, stack.bottom + BLOCK_TOP_PAD_PX - hourTop)
      }
    }
    hourTops.push(hourTop)
    hours.push(hourHeight)
    hourTop += hourHeight
  }
  return { hours, hourTops, tops: stacks.map(stack => stack.tops), hourPx }
}

export function gridHeight({ hours }: TimeGridLayout): number {
  return hours.reduce((sum, hour) => sum + hour, 0)
}

export function hourAtHeight({ hourTops }: TimeGridLayout, y: number): number {
  return clamp(
    hourTops.findLastIndex(top => top <= y),
    0,
    HOURS_IN_GRID - 1,
  )
}

/** Where the line of a time runs: under the tops of what has begun by then, over all that is still to come. */
export function heightOfTime(
  { hourTops, hourPx }: TimeGridLayout,
  minutes: number,
  blocks: readonly { readonly minutes: number; readonly top: number }[] = [],
): number {
  const begun = blocks.filter(block => block.minutes <= minutes).map(({ top }) => top)
  const toCome = blocks.filter(block => block.minutes > minutes).map(({ top }) => top - BLOCK_GAP_PX)
  const unstacked = (hourTops[Math.floor(minutes / 60)] ?? 0) + ((minutes % 60) / 60) * hourPx
  return Math.min(Math.max(unstacked, ...begun), ...toCome)
}

export function clockText(minutes: number): string {
  return [Math.floor(minutes / 60), minutes % 60].map(part => String(part).padStart(2, '0')).join(':')
}
