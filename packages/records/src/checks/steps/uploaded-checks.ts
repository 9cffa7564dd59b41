/*
 * Holds a finished video, uploaded or made here, to measured numbers and reports the result as one
 * Check, with reasons why the other four did not run. Numbers count only if readUploadedRules
 * accepts them, and withPipelineNumbers uses that same reader to choose which of a Pipeline's
 * numbers to copy into the steps. checkUploadedVideo takes the rules and the facts and gives the
 * findings that uploadedChecksReport wraps. Whether the rules carry a film decides the size, the
 * rate and the advice.
 */
import {
  type Fields,
  fieldsOf,
  isNegative,
  isNumber,
  isPositive,
  isRecord,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { readFields } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { FITTED_SIZE, UPLOADED_FORMAT } from '../../footage/uploaded/uploaded-fit.ts'
import { UPLOADED_STEPS } from '../../footage/uploaded/uploaded-video.ts'
import type { Recipe, Step } from '../../recipes/recipe.ts'
import type { VideoSize } from '../../text-style/safe-area.ts'
import { type CheckNotRun, type ChecksReport, checkOutcome, checksReport, type Finding } from '../checks.ts'
import { measuredNumbers } from '../measured-numbers.ts'
import {
  checkLoudness,
  checkVideoFacts,
  RENDERED_VIDEO,
  SILENCE_LUFS,
  type VideoFacts,
  type VideoKind,
} from '../video-facts.ts'

/** The numbers that a finished video is held to. */
export type UploadedRules = {
  /**
   * Not above maxSeconds in rules that come from readUploadedRules, which turns a crossed pair
   * down.
   */
  readonly minSeconds: number
  readonly maxSeconds: number
  readonly maxMegabytes: number
  /** In LUFS, and how far from it the sound may be. */
  readonly loudness: number
  readonly loudnessTolerance: number
  /** In dB. */
  readonly maxTruePeak: number
  /** Only of a Film, which is not upright. */
  readonly film?: VideoSize
  /** Whether nothing is meant to be heard. */
  readonly isSilent?: boolean
}

/**
 * The one Check that runs here. The lists below explain 1, 3, 4 and 5, so this number must stay
 * out of both.
 */
const FINISHED_VIDEO_CHECK = 2

const RULES_NOT_RUN: CheckNotRun = {
  check: 4,
  why: "The Pipeline's rules are held to the words the agent writes, as it writes them. Words you change yourself are yours.",
}

const UPLOADED_NOT_RUN: readonly CheckNotRun[] = [
  { check: 1, why: 'A finished video has no plan or sources for Vellora to check.' },
  {
    check: 3,
    why: 'The captions in a finished video are yours: Vellora does not hold them to the words. Its loudness is checked with the video.',
  },
  RULES_NOT_RUN,
  { check: 5, why: 'A finished video has no brief for the agent to review its frames against.' },
]

/** Of a video that Vellora made itself. */
const MADE_NOT_RUN: readonly CheckNotRun[] = [
  { check: 1, why: 'A plan that does not work stops the making before this, so nothing is left to check.' },
  {
    check: 3,
    why: 'The words on the screen come from the plan itself, so Vellora does not compare them again. The loudness is checked with the video.',
  },
  RULES_NOT_RUN,
  { check: 5, why: "The agent does not look at this video's frames." },
]

/**
 * The places in braces are filled from the rules in force, and the wording suits a video that is
 * too short as well as one that is too long.
 */
const UPLOADED_LENGTH = 'Cut or lengthen it to between {minSeconds} and {maxSeconds} s.'

/**
 * Size and rate are advised as a least width and a range, because an uploaded video may have more
 * than one size and rate. UploadedRules has no limit on a picture that stands still, and the
 * advice for that is null.
 */
const UPLOADED_VIDEO: VideoKind = {
  name: 'post',
  lengthOwner: 'director',
  advice: {
    unreadable: 'Export the video again and upload it again.',
    size: `Export it upright (9:16) and at least {minWidth} pixels wide, such as ${FITTED_SIZE.width}×${FITTED_SIZE.height}.`,
    rate: 'Export it at {minFps} to {maxFps} frames a second (30 is usual).',
    tooShort: UPLOADED_LENGTH,
    tooLong: UPLOADED_LENGTH,
    noSound: 'Put the voice or the music under the picture.',
    silent: 'Put the voice or the music under the picture, so that it can be heard.',
    black: 'Cut straight from one shot to the next, with no black between them.',
    still: null,
    mostlyStill: null,
    tooLarge: 'Export it smaller, so that the file stays under {maxMegabytes} MB.',
  },
}

/** A Film that Vellora drew. */
const DRAWN_FILM: VideoKind = {
  ...UPLOADED_VIDEO,
  advice: {
    ...UPLOADED_VIDEO.advice,
    size: RENDERED_VIDEO.advice.size,
    rate: RENDERED_VIDEO.advice.rate,
  },
}

/** The problems follow the step's name in a sentence. */
export function readUploadedRules(value: unknown): ReadResult<UploadedRules> {
  if (!isRecord(value)) return unreadable(t('The measured numbers are not an object.'))
  // All numbers are read before the result is judged, so several bad ones are reported at once.
  const read = readFields(addProblem => {
    const number = measuredNumbers(value, addProblem)
    return {
      minSeconds: number('MIN_SECONDS', isPositive, t('a number of seconds above 0')),
      maxSeconds: number('MAX_SECONDS', isPositive, t('a number of seconds above 0')),
      maxMegabytes: number('MAX_MB', isPositive, t('a number of megabytes above 0')),
      loudness: number('LOUDNESS', isNegative, t('a loudness in LUFS below 0')),
      loudnessTolerance: number('LOUDNESS_TOLERANCE', isPositive, t('a number of LU above 0')),
      maxTruePeak: number('MAX_TRUE_PEAK', isNumber, t('a true peak in dB')),
      ...filmSize(value),
    }
  })
  // The two lengths can be compared only after both were read. Equal lengths pass, and 61 with 60
  // does not.
  if (!read.ok || read.value.minSeconds <= read.value.maxSeconds) return read
  const { minSeconds, maxSeconds } = read.value
  return unreadable(
    t('has MIN_SECONDS {minSeconds} above MAX_SECONDS {maxSeconds} in measured.', { minSeconds, maxSeconds }),
  )
}

/** Puts the numbers of a Pipeline's own Checks into the steps for an uploaded video. */
export function withPipelineNumbers(steps: readonly Step[], own: Pick<Recipe, 'steps'>): readonly Step[] {
  // The first measured that passes the full reader is taken whole; one with a MAX_MB of 0 is
  // skipped, and so is a step without measured. The object is kept as it was written, with a W, H
  // and FPS if it has them, not as the rules read from it.
  const numbers = own.steps
    .filter(({ kind }) => kind === 'check')
    .map(({ settings }) => fieldsOf(settings).measured)
    .find(measured => readUploadedRules(measured).ok)
  // Giving back the same array lets a caller see that nothing was changed.
  if (numbers === undefined) return steps
  // The given steps are left as they are: the step for the checks is copied, its other settings
  // stay, and numbers it had before are replaced.
  return steps.map(step =>
    step.id === UPLOADED_STEPS.checks ? { ...step, settings: { ...step.settings, numbers } } : step,
  )
}

/** Everything that keeps a finished video from being a Post's. */
export function checkUploadedVideo(facts: VideoFacts, rules: UploadedRules): readonly Finding[] {
  const kind = rules.film ? DRAWN_FILM : UPLOADED_VIDEO
  // The format is spread last: a Film brings its exact size and rate, other videos the upright
  // format with room in both. For a video that is meant to be silent only the advice for silence
  // is cleared, so a missing sound track is still a finding.
  const findings = checkVideoFacts(
    facts,
    { ...rules, ...(rules.film ?? UPLOADED_FORMAT) },
    rules.isSilent ? { ...kind, advice: { ...kind.advice, silent: null } } : kind,
  )
  // Loudness is judged only if something can be heard. Otherwise a second finding would join "no
  // sound" or "silent", and a video that is meant to be silent would fail. Readable is tested
  // first because unreadable facts have no loudness.
  const isHeard = facts.readable && facts.loudness !== undefined && facts.loudness > SILENCE_LUFS
  if (!isHeard) return findings
  // One advice for a sound that is too quiet, too loud or peaks too high; it replaces the fix that
  // checkLoudness gives.
  const fix = 'Mix the sound to the loudness the platforms want.'
  return [...findings, ...checkLoudness(facts, rules).map(found => ({ ...found, fix }))]
}

/** `stepId` is the Check step's: Recipes that make their video themselves check it the same way. */
export function uploadedChecksReport(
  findings: readonly Finding[],
  stepId: string = UPLOADED_STEPS.checks,
): ChecksReport {
  const outcome = checkOutcome(FINISHED_VIDEO_CHECK, findings, { layout: UPLOADED_STEPS.video })
  // Only the step's id tells the two kinds apart. A Recipe that makes its own video has to pass
  // its id, as the default gives the reasons for an uploaded one.
  return checksReport([outcome], stepId === UPLOADED_STEPS.checks ? UPLOADED_NOT_RUN : MADE_NOT_RUN)
}

/**
 * A Film has a width, height and rate above 0 and is wider than it is tall: 1920×1080 at 30 is
 * one, while 1080×1920 or a square is not and falls back to the upright format. Numbers that do
 * not fit add no problem.
 */
function filmSize({ W: width, H: height, FPS: fps }: Fields): Pick<UploadedRules, 'film'> {
  const isFilm = isPositive(width) && isPositive(height) && isPositive(fps) && width > height
  return isFilm ? { film: { width, height, fps } } : {}
}
