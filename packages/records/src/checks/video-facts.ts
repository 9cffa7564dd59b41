import { BYTES_IN_A_MEGABYTE } from '../core/file-size.ts'
import { isNumber } from '../core/parsed.ts'
import { toDecimals } from '../core/rounding.ts'
import { t } from '../core/words.ts'
import { stretchLength, type TimeStretch } from '../timings/time-stretches.ts'
import type { Finding } from './checks.ts'
import { EPSILON } from './code-measures.ts'
import { megabytes, seconds, stretchPlaces } from './words/shown-values.ts'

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

/** What the picture and the file of a finished video are held to. */
export type VideoRules = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly minSeconds: number
  readonly maxSeconds: number
  readonly maxMegabytes: number
  /** The longest that the picture may stand still. */
  readonly maxStill?: number
  /** The share of the video that may stand still. */
  readonly maxFrozenShare?: number
}

export type LoudnessRules = {
  readonly loudness: number
  readonly loudnessTolerance: number
  readonly maxTruePeak: number
}

/** Holds a finished video to its size, frame rate and length, and to having sound and a moving picture. */
export function checkVideoFacts(facts: VideoFacts, rules: VideoRules): readonly Finding[] {
  if (!facts.readable) {
    return [
      {
        owner: 'director',
        problem: t('The video cannot be read: {reason}', { reason: facts.reason }),
        fix: 'Render the video again.',
      },
    ]
  }
  return [
    wrongSize(facts, rules),
    wrongRate(facts, rules),
    wrongLength(facts, rules),
    noSound(facts),
    goesBlack(facts),
    standsStill(facts, rules),
    mostlyStill(facts, rules),
    tooLarge(facts, rules),
  ].flatMap(found => (found ? [{ owner: 'director', ...found }] : []))
}

/** Holds a finished video to its loudness and its peak. */
export function checkLoudness(facts: VideoFacts, rules: LoudnessRules): readonly Finding[] {
  const { loudness, loudnessTolerance: tolerance, maxTruePeak: most } = rules
  const target = { loudness, tolerance }
  const fix = `Mix the sound to ${loudness} LUFS, with its true peak under ${most} dB.`
  const found = (problem: string, mend = fix): Finding => ({ owner: 'director', problem, fix: mend })
  if (!facts.readable) {
    return [found(t('The loudness cannot be measured: the video cannot be read.'), 'Render the video again.')]
  }
  const { loudness: measured, truePeak: peak } = facts
  if (measured === undefined) {
    const problem =
      'The video has no sound, so it has no loudness; it should be {loudness} LUFS, {tolerance} either way.'
    return [found(t(problem, target))]
  }
  if (isSilent(measured)) {
    return [found(t('The sound is silent; it should be {loudness} LUFS, {tolerance} either way.', target))]
  }
  const findings: Finding[] = []
  if (Math.abs(measured - loudness) > tolerance + EPSILON) {
    const problem = 'The sound is {measured} LUFS; it should be {loudness} LUFS, {tolerance} either way.'
    findings.push(found(t(problem, { measured: toDecimals(measured, 1), ...target })))
  }
  if (peak !== undefined && peak > most + EPSILON) {
    const values = { peak: toDecimals(peak, 1), most }
    findings.push(found(t('The sound peaks at {peak} dB; it must stay under {most} dB.', values)))
  }
  return findings
}

type Found = Omit<Finding, 'owner'> & Partial<Pick<Finding, 'owner'>>

function wrongSize(facts: ReadableVideo, { width, height }: VideoRules): Found | undefined {
  if (facts.width === width && facts.height === height) return undefined
  const sizes = { width: facts.width, height: facts.height, width2: width, height2: height }
  return {
    problem: t('The video is {width}×{height}, not {width2}×{height2}.', sizes),
    fix: `Render it at ${width}×${height}.`,
  }
}

function wrongRate(facts: ReadableVideo, { fps }: VideoRules): Found | undefined {
  if (Math.round(facts.fps) === fps) return undefined
  const rates = { Number: toDecimals(facts.fps, 2), fps }
  return {
    problem: t('The video runs at {Number} frames a second, not {fps}.', rates),
    fix: `Render it at ${fps} frames a second.`,
  }
}

function wrongLength(facts: ReadableVideo, { minSeconds: min, maxSeconds: max }: VideoRules) {
  if (!isNumber(facts.seconds)) {
    return { problem: t("The video's length cannot be told."), fix: 'Render the video again.' }
  }
  if (facts.seconds >= min && facts.seconds <= max) return undefined
  const length = seconds(facts.seconds, min, max)
  return {
    owner: 'narration',
    problem: t('The video is {seconds} long; a Post runs from {min} to {max} s.', {
      seconds: length,
      min,
      max,
    }),
    fix: `The narration plus the hold at the end must come to between ${min} and ${max} s.`,
  } as const
}

function noSound({ loudness }: ReadableVideo): Found | undefined {
  if (loudness === undefined) {
    return { problem: t('The video has no sound.'), fix: 'Put the voice and the music under the picture.' }
  }
  if (!isSilent(loudness)) return undefined
  return {
    problem: t("The video's sound is silent."),
    fix: 'Put the voice and the music under the picture, so that they can be heard.',
  }
}

function goesBlack({ black }: ReadableVideo): Found | undefined {
  if (black.length === 0) return undefined
  return {
    problem: t('The picture goes black.'),
    fix: 'Cut straight from one shot to the next, with no black between them.',
    where: stretchPlaces(black),
  }
}

function standsStill({ frozen }: ReadableVideo, { maxStill }: VideoRules): Found | undefined {
  if (maxStill === undefined) return undefined
  const still = frozen.filter(stretch => stretchLength(stretch) > maxStill + EPSILON)
  if (still.length === 0) return undefined
  const longest = still.reduce((most, stretch) => Math.max(most, stretchLength(stretch)), 0)
  return {
    problem: t('The picture stands still for {seconds}; the most is {most}.', {
      seconds: seconds(longest, maxStill),
      most: seconds(maxStill),
    }),
    fix: 'Keep something moving in every shot: a slow camera move or a living detail, and cut sooner where nothing happens.',
    where: stretchPlaces(still),
  }
}

function mostlyStill(facts: ReadableVideo, { maxFrozenShare }: VideoRules): Found | undefined {
  if (maxFrozenShare === undefined || !isNumber(facts.seconds) || facts.seconds <= 0) return undefined
  const share = facts.frozen.reduce((sum, stretch) => sum + stretchLength(stretch), 0) / facts.seconds
  if (share <= maxFrozenShare + EPSILON) return undefined
  const shares = { share: Math.round(share * 100), most: Math.round(maxFrozenShare * 100) }
  return {
    problem: t('{share}% of the video stands still; the most is {most}%.', shares),
    fix: 'Keep something moving through the video: animate the holds, or make them shorter.',
  }
}

function tooLarge({ bytes }: ReadableVideo, { maxMegabytes }: VideoRules): Found | undefined {
  if (bytes <= maxMegabytes * BYTES_IN_A_MEGABYTE) return undefined
  return {
    problem: `The file is ${megabytes(bytes, maxMegabytes)}; the most is ${maxMegabytes} MB.`,
    fix: `Cap the bitrate so that the file stays under ${maxMegabytes} MB.`,
  }
}

function isSilent(loudness: number): boolean {
  return !(loudness > SILENCE_LUFS)
}
