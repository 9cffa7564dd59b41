/**
 * Judges a voice, track or video right after the step that made it. What a finished Post is held to is a Check
 * (`video-facts.ts`).
 */
import { toDecimals } from '../core/rounding.ts'
import { t } from '../core/words.ts'
import { stretchLength, type TimeStretch } from '../timings/time-stretches.ts'
import {
  CLIP_PEAK_DB,
  EPSILON,
  type PictureMeasure,
  SILENCE_SECONDS,
  SOUND_NAMES,
  type SoundKind,
  type SoundMeasure,
} from './code-measures.ts'
import type { FindingKind } from './must-fix.ts'
import { goesBlack, standsStill } from './video-facts.ts'
import { stretchPlaces } from './words/shown-values.ts'
import type { Worded } from './words/worded.ts'

/**
 * Held against all loud stretches together, so three of 0.04 s are enough.
 */
const CLIP_SECONDS = 0.1
/**
 * Held against each soft stretch by itself; shorter ones are not added up.
 */
const BLUR_SECONDS = 0.5

/** A cut this many frames from its mark is still on it. */
const CUT_TOLERANCE_FRAMES = 2
/**
 * Used only for a track whose downbeats are not given.
 */
const BEATS_IN_A_BAR = 4

const MARK_NAMES = { beat: 'beat', bar: 'bar' } as const

export type MeasureFinding = {
  readonly measure: 'silence' | 'clipping' | 'black' | 'frozen' | 'blur' | 'cut'
  readonly kind: FindingKind
  /** The sentence for the Member. */
  readonly problem: string
  /** What to make again, and how. */
  readonly fix: string
  /**
   * Absent when there is no sound or no picture at all, as there is no place to point to.
   */
  readonly where?: string
}

/** What a measures step writes. */
export type MeasuresReport = { readonly passed: boolean; readonly findings: readonly MeasureFinding[] }

/** The beats of a track, in seconds. */
export type CutGrid = { readonly beats: readonly number[]; readonly downbeats?: readonly number[] }

/** What the cuts of a video are held to, and where the video begins on the track. */
export type CutRules = { readonly on: keyof typeof MARK_NAMES; readonly start: number }

/**
 * Only must-fix findings fail the report. Blur and cuts off the beat are worth knowing, so they
 * are listed in a report that still passes, as does one without findings.
 */
export function measuresReport(findings: readonly MeasureFinding[]): MeasuresReport {
  return { passed: findings.every(({ kind }) => kind !== 'must-fix'), findings }
}

/**
 * Finds silence and clipping in a voice or a track, each told at most once however many stretches
 * there are. The kind decides how long a silence may last and whether one at the edge is forgiven.
 */
export function judgeSound(sound: SoundMeasure, kind: SoundKind): readonly MeasureFinding[] {
  const name = t(SOUND_NAMES[kind])
  if (sound === 'noSound') {
    return [
      {
        measure: 'silence',
        kind: 'must-fix',
        problem: t('The {name} has no sound.', { name }),
        fix: t('Make the {name} again.', { name }),
      },
    ]
  }
  const { seconds, loud } = sound
  const findings: MeasureFinding[] = []
  const silent = sound.silences.filter(
    silence =>
      stretchLength(silence) >= SILENCE_SECONDS[kind] - EPSILON && !isForgiven(silence, seconds, kind),
  )
  const [first] = silent
  if (first) {
    // Only a single silence from start to end is told as silent all through. Otherwise the
    // sentence names the longest silence, while where lists every one that counts.
    const isAll = silent.length === 1 && isWhole(first, seconds)
    findings.push({
      measure: 'silence',
      kind: 'must-fix',
      problem: isAll
        ? t('The {name} is silent all through.', { name })
        : t('The {name} goes silent for {seconds} s.', { name, seconds: shown(longest(silent)) }),
      fix:
        kind === 'voice'
          ? t('Make the voice again so that it reads every line, with no gap longer than {most} s.', {
              most: SILENCE_SECONDS.voice,
            })
          : t('Make the music again, or take another track, so that it plays all through.'),
      where: stretchPlaces(silent),
    })
  }
  if (total(loud) >= CLIP_SECONDS - EPSILON) {
    findings.push({
      measure: 'clipping',
      kind: 'must-fix',
      problem: t('The {name} is clipped: it hits full scale for {seconds} s.', {
        name,
        seconds: shown(total(loud)),
      }),
      fix: t(
        'Make the {name} again quieter, with its peaks under {peak} dB, so that nothing is cut off at the top.',
        { name, peak: CLIP_PEAK_DB },
      ),
      where: stretchPlaces(loud),
    })
  }
  return findings
}

export function judgePicture(
  picture: PictureMeasure,
  { maxStill }: { readonly maxStill: number },
): readonly MeasureFinding[] {
  // This has to come first, since the marker for a missing picture holds no stretches to judge.
  if (picture === 'noPicture') {
    return [
      {
        measure: 'black',
        kind: 'must-fix',
        problem: t('The video has no picture.'),
        fix: t('Make the video again.'),
      },
    ]
  }
  const black = goesBlack(picture)
  // The seconds are worded by the function passed in, so they are rounded as in the other findings
  // here.
  const still = standsStill(picture, { maxStill }, value => t('{seconds} s', { seconds: shown(value) }))
  const soft = picture.soft.filter(stretch => stretchLength(stretch) >= BLUR_SECONDS - EPSILON)
  const findings: MeasureFinding[] = []
  if (black) {
    findings.push({
      measure: 'black',
      kind: 'must-fix',
      ...withoutHebrew(black),
      fix: t(
        'Make the shot again where it is black, or cut straight from one shot to the next with no black between them.',
      ),
    })
  }
  if (still) {
    findings.push({
      measure: 'frozen',
      kind: 'must-fix',
      ...withoutHebrew(still),
      fix: t('Make the shot again with something moving in it, or cut sooner where nothing happens.'),
    })
  }
  // With soft stretches of 0.6, 0.6 and 0.4 s the last is already filtered out, and 1.2 s is told.
  if (soft.length > 0) {
    findings.push({
      measure: 'blur',
      kind: 'worth-knowing',
      problem: t('The picture is blurred for {seconds} s.', { seconds: shown(total(soft)) }),
      fix: t('Make the shot again in focus, or take sharper footage.'),
      where: stretchPlaces(soft),
    })
  }
  return findings
}

/** Tells the cuts that miss the track's beats or bars. All times told are on the video's clock. */
export function judgeCuts(
  cuts: readonly number[],
  grid: CutGrid,
  { on, start, fps }: CutRules & { readonly fps: number },
): readonly MeasureFinding[] {
  const marks = marksOf(grid, on)
  const mark = t(MARK_NAMES[on])
  // Each cut gives one finding or none, and cutsOnBeat relies on that when it takes the number of
  // findings as the number of cuts off the beat.
  return cuts.flatMap((cut): readonly MeasureFinding[] => {
    // Marks are on the track's clock, so the start is added to compare and taken off again to
    // tell. With a start of 10, a cut at 2.3 is compared as 12.3; if the nearest beat is 12, it is
    // 0.3 s late and the beat is told as 2 s.
    const nearest = nearestTo(cut + start, marks)
    // A grid without marks gives no findings, which a caller could mistake for every cut being on
    // its mark; cutsOnBeat handles an empty grid before calling.
    if (nearest === undefined) return []
    const offset = cut + start - nearest
    // With an unknown frame rate, which is NaN, this tells nothing.
    if (!(Math.abs(offset) > CUT_TOLERANCE_FRAMES / fps + EPSILON)) return []
    // The distance is told without its sign, which only picks between after and before.
    const values = { cut: shown(cut), off: shown(Math.abs(offset)), mark, beat: shown(nearest - start) }
    return [
      {
        measure: 'cut',
        kind: 'worth-knowing',
        problem:
          offset > 0
            ? t('The cut at {cut} s comes {off} s after its {mark} at {beat} s.', values)
            : t('The cut at {cut} s comes {off} s before its {mark} at {beat} s.', values),
        fix: t('Move the cut onto the {mark} at {beat} s.', values),
        where: t('{seconds} s', { seconds: shown(cut) }),
      },
    ]
  })
}

/** The next steps read these reports, and no person does. */
function withoutHebrew({ he: _, ...words }: Worded) {
  return words
}

/** Music may begin and end in silence; a voice may not. */
function isForgiven(silence: TimeStretch, seconds: number, kind: SoundKind): boolean {
  // In a track of 60 s a silence from 55 to 60 is forgiven. One from 0 to 60 is not, although it
  // touches both edges, or a silent track would pass.
  return (
    kind === 'music' && !isWhole(silence, seconds) && (touchesStart(silence) || touchesEnd(silence, seconds))
  )
}

function isWhole(silence: TimeStretch, seconds: number): boolean {
  return touchesStart(silence) && touchesEnd(silence, seconds)
}

function touchesStart({ start }: TimeStretch): boolean {
  return start <= EPSILON
}

/**
 * The slack lets a silence whose measured end falls a hair short of the length still count as
 * reaching it.
 */
function touchesEnd({ end }: TimeStretch, seconds: number): boolean {
  return end >= seconds - EPSILON
}

function marksOf({ beats, downbeats }: CutGrid, on: CutRules['on']): readonly number[] {
  if (on === 'beat') return beats
  // Without downbeats every fourth beat counts as one, starting with the first: beats each half
  // second from 0 give bars at 0, 2 and 4 s. This assumes that the first beat opens a bar.
  return downbeats ?? beats.filter((_, place) => place % BEATS_IN_A_BAR === 0)
}

function nearestTo(time: number, marks: readonly number[]): number | undefined {
  let nearest = marks[0]
  for (const mark of marks) {
    // Looks at every mark, so they need not be in order. Of two equally near, the one listed first
    // stays: 12.25 between 12 and 12.5 gives 12.
    if (nearest === undefined || Math.abs(mark - time) < Math.abs(nearest - time)) nearest = mark
  }
  return nearest
}

function longest(stretches: readonly TimeStretch[]): number {
  return stretches.reduce((most, stretch) => Math.max(most, stretchLength(stretch)), 0)
}

/**
 * Adds plain lengths, so stretches that overlap would count twice.
 */
function total(stretches: readonly TimeStretch[]): number {
  return stretches.reduce((sum, stretch) => sum + stretchLength(stretch), 0)
}

/**
 * Only for the sentences; the limits are compared with unrounded seconds.
 */
function shown(seconds: number): number {
  return toDecimals(seconds, 2)
}
