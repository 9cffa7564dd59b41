import { BYTES_IN_A_MEGABYTE } from '../core/file-size.ts'
import { isNumber } from '../core/parsed.ts'
import { toDecimals } from '../core/rounding.ts'
import { sumOf } from '../core/sums.ts'
import { fill, t } from '../core/words.ts'
import { isUpright } from '../footage/uploaded/uploaded-fit.ts'
import type { VideoSize } from '../text-style/safe-area.ts'
import { stretchLength, type TimeStretch } from '../timings/time-stretches.ts'
import type { Finding, FindingOwner } from './checks.ts'
import { EPSILON } from './code-measures.ts'
import { megabyteCount, seconds, stretchPlaces } from './words/shown-values.ts'
import { type Worded, worded, wordedApart } from './words/worded.ts'

/** A sound that is no louder counts as silent. */
export const SILENCE_LUFS = -70

/** How long, and for what share of the video, drawn motion may stand still. */
export const MOTION_MAX_STILL = 2
export const MOTION_MAX_FROZEN_SHARE = 0.5

/** What is measured about a finished video. */
export type VideoFacts =
  | { readonly readable: false; readonly reason: string }
  | {
      readonly readable: true
      readonly width: number
      readonly height: number
      readonly fps: number
      /** Not finite when it cannot be told. */
      readonly seconds: number
      readonly bytes: number
      /** In LUFS; absent, as the true peak, without a sound. */
      readonly loudness?: number
      /** In dB. */
      readonly truePeak?: number
      readonly black: readonly TimeStretch[]
      readonly frozen: readonly TimeStretch[]
    }

export type ReadableVideo = Extract<VideoFacts, { readonly readable: true }>

type VideoLimits = {
  readonly minSeconds: number
  readonly maxSeconds: number
  readonly maxMegabytes: number
  /** The longest that the picture may stand still. */
  readonly maxStill?: number
  /** The share of the video that may stand still. */
  readonly maxFrozenShare?: number
}

/** What the picture and the file of a finished video are held to. */
export type VideoRules = VideoLimits & VideoSize

/** The same for a video that somebody made elsewhere: it may be larger, and run faster or slower. */
export type BroughtVideoRules = VideoLimits & Readonly<Record<'minWidth' | 'minFps' | 'maxFps', number>>

type VideoFault =
  | 'unreadable'
  | 'size'
  | 'rate'
  | 'tooShort'
  | 'tooLong'
  | 'noSound'
  | 'silent'
  | 'black'
  | 'still'
  | 'mostlyStill'
  | 'tooLarge'

/** How the videos of a kind of Post are mended. */
export type VideoKind = {
  readonly name: keyof typeof LENGTH_PROBLEMS
  /** Who mends the length. */
  readonly lengthOwner: FindingOwner
  /** What to do about each fault, with the rules' names as places. Null: a video of this kind may be so. */
  readonly advice: Readonly<Record<VideoFault, string | null>>
}

const LENGTH_PROBLEMS = {
  post: 'The video is {seconds} long; a Post runs from {min} to {max} s.',
  story: 'The video is {seconds} long; a Story runs from {min} to {max} s.',
}

const NARRATION_LENGTH =
  'The narration plus the hold at the end must come to between {minSeconds} and {maxSeconds} s.'

/** A video that Vellora renders, with a narration. */
export const RENDERED_VIDEO: VideoKind = {
  name: 'post',
  lengthOwner: 'narration',
  advice: {
    unreadable: 'Render the video again.',
    size: 'Render it at {width}×{height}.',
    rate: 'Render it at {fps} frames a second.',
    tooShort: NARRATION_LENGTH,
    tooLong: NARRATION_LENGTH,
    noSound: 'Put the voice and the music under the picture.',
    silent: 'Put the voice and the music under the picture, so that they can be heard.',
    black: 'Cut straight from one shot to the next, with no black between them.',
    still:
      'Keep something moving in every shot: a slow camera move or a living detail, and cut sooner where nothing happens.',
    mostlyStill: 'Keep something moving through the video: animate the holds, or make them shorter.',
    tooLarge: 'Cap the bitrate so that the file stays under {maxMegabytes} MB.',
  },
}

export type LoudnessRules = {
  readonly loudness: number
  readonly loudnessTolerance: number
  readonly maxTruePeak: number
}

/** All that a finished video is looked at for, apart from its loudness. */
export function checkVideoFacts(
  facts: VideoFacts,
  rules: VideoRules | BroughtVideoRules,
  { name, lengthOwner, advice }: VideoKind = RENDERED_VIDEO,
): readonly Finding[] {
  const found: readonly (readonly [VideoFault, Worded | false])[] = facts.readable
    ? [
        ['size', wrongSize(facts, rules)],
        ['rate', wrongRate(facts, rules)],
        ['unreadable', !isNumber(facts.seconds) && worded(() => t("The video's length cannot be told."))],
        ['tooShort', facts.seconds < rules.minSeconds && wrongLength(facts, rules, name)],
        ['tooLong', facts.seconds > rules.maxSeconds && wrongLength(facts, rules, name)],
        ['noSound', facts.loudness === undefined && worded(() => t('The video has no sound.'))],
        ['silent', isSilent(facts.loudness) && worded(() => t("The video's sound is silent."))],
        ['black', goesBlack(facts)],
        ['still', standsStill(facts, rules)],
        ['mostlyStill', mostlyStill(facts, rules)],
        ['tooLarge', tooLarge(facts, rules)],
      ]
    : [['unreadable', cannotBeRead(facts.reason)]]
  return found.flatMap(([fault, words]) => {
    const fix = advice[fault]
    if (!words || fix === null) return []
    const owner = fault === 'tooShort' || fault === 'tooLong' ? lengthOwner : 'director'
    return [{ owner, ...words, fix: fill(fix, rules) }]
  })
}

/** Holds a finished video to its loudness and its peak. */
export function checkLoudness(facts: VideoFacts, rules: LoudnessRules): readonly Finding[] {
  const { loudness, loudnessTolerance: tolerance, maxTruePeak: most } = rules
  const target = { loudness, tolerance }
  const fix = `Mix the sound to ${loudness} LUFS, with its true peak under ${most} dB.`
  const found = (problem: () => string, mend = fix): Finding => ({
    owner: 'director',
    ...worded(problem),
    fix: mend,
  })
  if (!facts.readable) {
    return [
      found(() => t('The loudness cannot be measured: the video cannot be read.'), 'Render the video again.'),
    ]
  }
  const { loudness: measured, truePeak: peak } = facts
  if (measured === undefined) {
    const problem =
      'The video has no sound, so it has no loudness; it should be {loudness} LUFS, {tolerance} either way.'
    return [found(() => t(problem, target))]
  }
  if (isSilent(measured)) {
    const problem = 'The sound is silent; it should be {loudness} LUFS, {tolerance} either way.'
    return [found(() => t(problem, target))]
  }
  const findings: Finding[] = []
  if (Math.abs(measured - loudness) > tolerance + EPSILON) {
    const problem = 'The sound is {measured} LUFS; it should be {loudness} LUFS, {tolerance} either way.'
    findings.push(found(() => t(problem, { measured: toDecimals(measured, 1), ...target })))
  }
  if (peak !== undefined && peak > most + EPSILON) {
    const values = { peak: toDecimals(peak, 1), most }
    findings.push(found(() => t('The sound peaks at {peak} dB; it must stay under {most} dB.', values)))
  }
  return findings
}

export function goesBlack({ black }: Pick<ReadableVideo, 'black'>): Worded | false {
  return (
    black.length > 0 &&
    worded(
      () => t('The picture goes black.'),
      () => stretchPlaces(black),
    )
  )
}

export function standsStill(
  { frozen }: Pick<ReadableVideo, 'frozen'>,
  { maxStill }: Pick<VideoLimits, 'maxStill'>,
  shown = seconds,
): Worded | false {
  if (maxStill === undefined) return false
  const still = frozen.filter(stretch => stretchLength(stretch) > maxStill + EPSILON)
  const longest = Math.max(...still.map(stretchLength))
  return (
    still.length > 0 &&
    worded(
      () =>
        t('The picture stands still for {seconds}; the most is {most}.', {
          seconds: shown(longest, maxStill),
          most: shown(maxStill),
        }),
      () => stretchPlaces(still),
    )
  )
}

/** Why a video cannot be read is only known in English. */
function cannotBeRead(reason: string): Worded {
  return wordedApart(
    () => t('The video cannot be read: {reason}', { reason }),
    () => t('The video cannot be read.'),
  )
}

function wrongSize({ width, height }: ReadableVideo, rules: VideoRules | BroughtVideoRules): Worded | false {
  if ('minWidth' in rules) {
    const { minWidth } = rules
    if (!isUpright(width, height)) {
      return worded(() => t('The video is {width}×{height}, which is not upright 9:16.', { width, height }))
    }
    const sizes = { width, height, minWidth }
    return (
      !(width >= minWidth) &&
      worded(() =>
        t('The video is {width}×{height}, narrower than the {minWidth} pixels a Post needs.', sizes),
      )
    )
  }
  const sizes = { width, height, rightWidth: rules.width, rightHeight: rules.height }
  return (
    (width !== rules.width || height !== rules.height) &&
    worded(() => t('The video is {width}×{height}, not {rightWidth}×{rightHeight}.', sizes))
  )
}

function wrongRate({ fps }: ReadableVideo, rules: VideoRules | BroughtVideoRules): Worded | false {
  const [measured, whole] = [toDecimals(fps, 2), Math.round(fps)]
  if ('fps' in rules) {
    const rates = { measured, fps: rules.fps }
    return (
      whole !== rules.fps &&
      worded(() => t('The video runs at {measured} frames a second, not {fps}.', rates))
    )
  }
  const { minFps, maxFps } = rules
  const rates = { fps: measured, minFps, maxFps }
  return (
    !(whole >= minFps && whole <= maxFps) &&
    worded(() => t('The video runs at {fps} frames a second; a Post runs at {minFps} to {maxFps}.', rates))
  )
}

function wrongLength(
  { seconds: length }: ReadableVideo,
  { minSeconds: min, maxSeconds: max }: VideoLimits,
  kind: VideoKind['name'],
): Worded {
  return worded(() => t(LENGTH_PROBLEMS[kind], { seconds: seconds(length, min, max), min, max }))
}

function mostlyStill(facts: ReadableVideo, { maxFrozenShare }: VideoLimits): Worded | false {
  if (maxFrozenShare === undefined || !isNumber(facts.seconds) || facts.seconds <= 0) return false
  const share = sumOf(facts.frozen.map(stretchLength)) / facts.seconds
  const shares = { share: Math.round(share * 100), most: Math.round(maxFrozenShare * 100) }
  return (
    share > maxFrozenShare + EPSILON &&
    worded(() => t('{share}% of the video stands still; the most is {most}%.', shares))
  )
}

function tooLarge({ bytes }: ReadableVideo, { maxMegabytes: most }: VideoLimits): Worded | false {
  const sizes = { size: megabyteCount(bytes, most), most }
  return (
    bytes > most * BYTES_IN_A_MEGABYTE &&
    worded(() => t('The file is {size} MB; the most is {most} MB.', sizes))
  )
}

/** Whether there is a sound that nobody can hear. */
function isSilent(loudness: number | undefined): boolean {
  return loudness !== undefined && !(loudness > SILENCE_LUFS)
}
