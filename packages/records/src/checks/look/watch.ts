/** The Watch judges a finished video by its pixels alone, with no AI. */
import { roundTo2 } from '../../core/rounding.ts'
import { sumOf } from '../../core/sums.ts'
import type { FindingKind } from '../must-fix.ts'
import { WATCH_NUMBERS, type WatchFrame } from './watch-frame.ts'
import {
  type PictureBand,
  pictureBand,
  plainStretches,
  type ShownAgain,
  type Stretch,
  shownAgain,
} from './watch-measures.ts'

const STRETCHES_LISTED = 4

const BAND_WORDS: Readonly<Record<PictureBand['across'], { way: string; around: string }>> = {
  rows: { way: 'down', around: 'above and below' },
  columns: { way: 'across', around: 'at the sides' },
}

type Size = { readonly width: number; readonly height: number }

export type WatchedPicture = {
  /** The video's own size, not that of the watched frames. */
  readonly size: Size
  readonly seconds: number
  readonly band?: PictureBand
  readonly plain: readonly Stretch[]
  readonly again: ShownAgain
}

export type WatchFinding = {
  readonly from: 'watch'
  readonly rule: 'frame' | 'fill' | 'plain' | 'repeat'
  readonly kind: FindingKind
  readonly sentence: string
  /** Where the fault first shows. */
  readonly seconds?: number
}

export function watchPicture(
  frames: readonly WatchFrame[],
  { size, seconds }: Pick<WatchedPicture, 'size' | 'seconds'>,
): WatchedPicture {
  const band = pictureBand(frames)
  return { size, seconds, ...(band && { band }), plain: plainStretches(frames), again: shownAgain(frames) }
}

/** `standIns` says that the pictures are free Stand-ins, which may well be plain or come back. */
export function judgeWatchedPicture(
  { size, band, plain, again }: WatchedPicture,
  format: Size,
  standIns = false,
): readonly WatchFinding[] {
  return [
    frameFinding(size, format),
    band && fillFinding(band),
    plainFinding(plain, standIns),
    repeatFinding(again, standIns),
  ].filter(finding => finding !== undefined)
}

function frameFinding({ width, height }: Size, format: Size): WatchFinding | undefined {
  if (width === format.width && height === format.height) return undefined
  const sentence = `The reel is ${width} by ${height} pixels; the Format is ${format.width} by ${format.height}. Make it at the Format's size.`
  return { from: 'watch', rule: 'frame', kind: 'must-fix', sentence }
}

function fillFinding({ across, from, to }: PictureBand): WatchFinding {
  const { way, around } = BAND_WORDS[across]
  const where = `from ${percent(from)}% to ${percent(to)}% of the way ${way}`
  const sentence = `The picture does not fill the 9:16 frame: it fills only ${where}, with bars or a blurred copy of it ${around}. Scale the picture to fill the whole frame, keeping the subject in it.`
  return { from: 'watch', rule: 'fill', kind: 'must-fix', sentence }
}

function plainFinding(plain: readonly Stretch[], standIns: boolean): WatchFinding | undefined {
  const [first] = plain
  if (!first) return undefined
  const total = roundTo2(sumOf(plain.map(({ from, to }) => to - from)))
  const advice = standIns
    ? 'The pictures here are free Stand-ins; made in full, they are painted.'
    : 'Show the footage or pictures the words are about there.'
  return {
    from: 'watch',
    rule: 'plain',
    kind: standIns ? 'worth-knowing' : 'must-fix',
    sentence: `The picture is plain (one colour, white or black, with nothing to see) for ${total} s: ${listed(plain)}. ${advice}`,
    seconds: first.from,
  }
}

function repeatFinding({ again, share }: ShownAgain, standIns: boolean): WatchFinding | undefined {
  const [first] = again
  if (!first || share < WATCH_NUMBERS.repeatWorth) return undefined
  return {
    from: 'watch',
    rule: 'repeat',
    kind: share >= WATCH_NUMBERS.repeatMust && !standIns ? 'must-fix' : 'worth-knowing',
    sentence: `${percent(share)}% of the reel shows again shots it has already shown: ${listed(again)}. Use other moments of the footage, or fewer, longer shots, so that no shot is seen twice.`,
    seconds: first.from,
  }
}

function listed(stretches: readonly Stretch[]): string {
  const named = stretches.slice(0, STRETCHES_LISTED).map(({ from, to }) => `${from}–${to} s`)
  const more = stretches.length - named.length
  return named.join(', ') + (more > 0 ? ` and ${more} more` : '')
}

function percent(share: number): number {
  return Math.round(share * 100)
}
