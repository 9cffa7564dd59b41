/** The Watch judges a finished video by its pixels alone, with no AI. */
import { roundTo2 } from '../../core/rounding.ts'
import { sumOf } from '../../core/sums.ts'
import { t } from '../../core/words.ts'
import type { Finding } from '../checks.ts'
import type { FindingKind } from '../must-fix.ts'
import { worded } from '../words/worded.ts'
import { WATCH_NUMBERS, type WatchFrame } from './watch-frame.ts'
import {
  type PictureBand,
  pictureBand,
  plainStretches,
  type ShownAgain,
  type Stretch,
  shownAgain,
} from './watch-measures.ts'

/**
 * With six stretches the sentence names the first four and ends with "2 more". The total or share
 * told beside the list still counts the ones left unnamed.
 */
const STRETCHES_LISTED = 4

/**
 * Keyed by the direction in which the band lies, so a new value of `across` will not compile until
 * it has a sentence here. Both sentences take the same {from} and {to}, which fillFinding gives as
 * whole percents.
 */
const BAND_PROBLEMS: Readonly<Record<PictureBand['across'], string>> = {
  rows: 'The picture does not fill the 9:16 frame: it fills only from {from}% to {to}% of the way down, with bars or a blurred copy of it above and below.',
  columns:
    'The picture does not fill the 9:16 frame: it fills only from {from}% to {to}% of the way across, with bars or a blurred copy of it at the sides.',
}

type Size = { readonly width: number; readonly height: number }

export type WatchedPicture = {
  /** The video's own size, not that of the watched frames. */
  readonly size: Size
  readonly seconds: number
  /**
   * The key is left out altogether when the frames show no band, and judgeWatchedPicture then
   * makes no 'fill' finding.
   */
  readonly band?: PictureBand
  readonly plain: readonly Stretch[]
  readonly again: ShownAgain
}

export type WatchFinding = Pick<Finding, 'problem' | 'where' | 'he' | 'fix'> & {
  readonly rule: 'frame' | 'fill' | 'plain' | 'repeat'
  readonly kind: FindingKind
  /** When the fault first shows. */
  readonly seconds?: number
}

export function watchPicture(
  frames: readonly WatchFrame[],
  { size, seconds }: Pick<WatchedPicture, 'size' | 'seconds'>,
): WatchedPicture {
  const band = pictureBand(frames)
  // Spreading an undefined band adds no key, so the optional field stays absent instead of being
  // present as undefined.
  return { size, seconds, ...(band && { band }), plain: plainStretches(frames), again: shownAgain(frames) }
}

/** `standIns` says that the pictures are free Stand-ins, which may well be plain or come back. */
export function judgeWatchedPicture(
  { size, band, plain, again }: WatchedPicture,
  format: Size,
  standIns = false,
): readonly WatchFinding[] {
  // Each helper answers undefined when it has nothing to tell, and the filter drops those. What is
  // left keeps this order: size, fill, plain stretches, repeats.
  return [
    frameFinding(size, format),
    band && fillFinding(band),
    plainFinding(plain, standIns),
    repeatFinding(again, standIns),
  ].filter(finding => finding !== undefined)
}

function frameFinding({ width, height }: Size, format: Size): WatchFinding | undefined {
  // Both sides must match to the pixel. Against a Format of 1080 by 1920, a video of 1080 by 1918
  // already gets a must-fix finding.
  if (width === format.width && height === format.height) return undefined
  const sizes = { width, height, formatWidth: format.width, formatHeight: format.height }
  return {
    rule: 'frame',
    kind: 'must-fix',
    ...worded(() =>
      t('The reel is {width} by {height} pixels; the Format is {formatWidth} by {formatHeight}.', sizes),
    ),
    fix: "Make it at the Format's size.",
  }
}

function fillFinding({ across, from, to }: PictureBand): WatchFinding {
  const shares = { from: percent(from), to: percent(to) }
  return {
    rule: 'fill',
    kind: 'must-fix',
    ...worded(() => t(BAND_PROBLEMS[across], shares)),
    fix: 'Scale the picture to fill the whole frame, keeping the subject in it.',
  }
}

function plainFinding(plain: readonly Stretch[], standIns: boolean): WatchFinding | undefined {
  const [first] = plain
  if (!first) return undefined
  // Rounded after adding, so that the rounding of single stretches cannot pile up. Stretches from
  // 0 to 1.5 and from 4 to 4.25 give 1.75 s.
  const total = roundTo2(sumOf(plain.map(({ from, to }) => to - from)))
  return {
    rule: 'plain',
    kind: standIns ? 'worth-knowing' : 'must-fix',
    ...beginningAt(first, () =>
      t(
        'The picture is plain (one colour, white or black, with nothing to see) for {total} s: {stretches}.',
        { total, stretches: listed(plain) },
      ),
    ),
    fix: standIns
      ? 'The pictures here are free Stand-ins; made in full, they are painted.'
      : 'Show the footage or pictures the words are about there.',
  }
}

function repeatFinding({ again, share }: ShownAgain, standIns: boolean): WatchFinding | undefined {
  const [first] = again
  if (!first || share < WATCH_NUMBERS.repeatWorth) return undefined
  return {
    rule: 'repeat',
    kind: share >= WATCH_NUMBERS.repeatMust && !standIns ? 'must-fix' : 'worth-knowing',
    ...beginningAt(first, () =>
      t('{share}% of the reel shows again shots it has already shown: {stretches}.', {
        share: percent(share),
        stretches: listed(again),
      }),
    ),
    fix: 'Use other moments of the footage, or fewer, longer shots, so that no shot is seen twice.',
  }
}

/**
 * The start of the first stretch is given twice: as a number in `seconds`, and as the words for
 * where the fault is. The problem comes in as a function, not as ready text, because `worded` has
 * to fill it itself.
 */
function beginningAt({ from: seconds }: Stretch, problem: () => string) {
  return { seconds, ...worded(problem, () => t('{seconds} s', { seconds })) }
}

function listed(stretches: readonly Stretch[]): string {
  const named = stretches
    .slice(0, STRETCHES_LISTED)
    .map(({ from, to }) => t('{from}–{to} s', { from, to }))
    .join(', ')
  const more = stretches.length - STRETCHES_LISTED
  return more > 0 ? t('{names} and {more} more', { names: named, more }) : named
}

/**
 * Takes a share from 0 to 1 and gives a whole percent: 0.126 is shown as 13.
 */
function percent(share: number): number {
  return Math.round(share * 100)
}
