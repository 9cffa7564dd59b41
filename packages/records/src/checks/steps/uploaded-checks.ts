import { BYTES_IN_A_MEGABYTE } from '../../core/file-size.ts'
import {
  fieldsOf,
  isNegative,
  isNumber,
  isPositive,
  isRecord,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { readFields } from '../../core/read-fields.ts'
import { toDecimals } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import { FITTED_SIZE, isUpright, UPLOADED_FORMAT } from '../../footage/uploaded/uploaded-fit.ts'
import { UPLOADED_STEPS } from '../../footage/uploaded/uploaded-video.ts'
import type { Recipe, Step } from '../../recipes/recipe.ts'
import { type CheckNotRun, type ChecksReport, checkOutcome, checksReport, type Finding } from '../checks.ts'
import { measuredNumbers } from '../measured-numbers.ts'
import { checkLoudness, type ReadableVideo, SILENCE_LUFS, type VideoFacts } from '../video-facts.ts'
import { megabytes, seconds, stretchPlaces } from '../words/shown-values.ts'

/** The numbers that a finished video is held to. */
export type UploadedRules = {
  readonly minSeconds: number
  readonly maxSeconds: number
  readonly maxMegabytes: number
  /** In LUFS, and how far from it the sound may be. */
  readonly loudness: number
  readonly loudnessTolerance: number
  /** In dB. */
  readonly maxTruePeak: number
}

const FINISHED_VIDEO_CHECK = 2

const NOT_RUN: readonly CheckNotRun[] = [
  { check: 1, why: 'A finished video has no plan or sources for Vellora to check.' },
  {
    check: 3,
    why: 'The captions in a finished video are yours: Vellora does not hold them to the words. Its loudness is checked with the video.',
  },
  {
    check: 4,
    why: "The Pipeline's rules are held to the words the agent writes, as it writes them. Words you change yourself are yours.",
  },
  { check: 5, why: 'A finished video has no brief for the agent to review its frames against.' },
]

/** The problems follow the step's name in a sentence. */
export function readUploadedRules(value: unknown): ReadResult<UploadedRules> {
  if (!isRecord(value)) return unreadable(t('The measured numbers are not an object.'))
  const read = readFields(addProblem => {
    const number = measuredNumbers(value, addProblem)
    return {
      minSeconds: number('MIN_SECONDS', isPositive, t('a number of seconds above 0')),
      maxSeconds: number('MAX_SECONDS', isPositive, t('a number of seconds above 0')),
      maxMegabytes: number('MAX_MB', isPositive, t('a number of megabytes above 0')),
      loudness: number('LOUDNESS', isNegative, t('a loudness in LUFS below 0')),
      loudnessTolerance: number('LOUDNESS_TOLERANCE', isPositive, t('a number of LU above 0')),
      maxTruePeak: number('MAX_TRUE_PEAK', isNumber, t('a true peak in dB')),
    }
  })
  if (!read.ok || read.value.minSeconds <= read.value.maxSeconds) return read
  const { minSeconds, maxSeconds } = read.value
  return unreadable(
    t('has MIN_SECONDS {minSeconds} above MAX_SECONDS {maxSeconds} in measured.', { minSeconds, maxSeconds }),
  )
}

/** Puts the numbers of a Pipeline's own Checks into the steps for an uploaded video. */
export function withPipelineNumbers(steps: readonly Step[], own: Pick<Recipe, 'steps'>): readonly Step[] {
  const numbers = own.steps
    .filter(({ kind }) => kind === 'check')
    .map(({ settings }) => fieldsOf(settings).measured)
    .find(measured => readUploadedRules(measured).ok)
  if (numbers === undefined) return steps
  return steps.map(step =>
    step.id === UPLOADED_STEPS.checks ? { ...step, settings: { ...step.settings, numbers } } : step,
  )
}

/** Everything that keeps a finished video from being a Post's. */
export function checkUploadedVideo(facts: VideoFacts, rules: UploadedRules): readonly Finding[] {
  if (!facts.readable) {
    return [
      finding(
        t('The video cannot be read: {reason}', { reason: facts.reason }),
        'Export the video again and upload it again.',
      ),
    ]
  }
  return [
    shapeFinding(facts),
    frameRateFinding(facts),
    lengthFinding(facts, rules),
    soundFinding(facts),
    blackFinding(facts),
    sizeFinding(facts, rules),
    ...loudnessFindings(facts, rules),
  ].filter(found => found !== undefined)
}

export function uploadedChecksReport(findings: readonly Finding[]): ChecksReport {
  const outcome = checkOutcome(FINISHED_VIDEO_CHECK, findings, { layout: UPLOADED_STEPS.video })
  return checksReport([outcome], NOT_RUN)
}

function finding(problem: string, fix: string, where?: string): Finding {
  return { owner: 'director', problem, fix, ...(where !== undefined && { where }) }
}

function shapeFinding({ width, height }: ReadableVideo): Finding | undefined {
  const { minWidth } = UPLOADED_FORMAT
  const fix = t('Export it upright (9:16) and at least {minWidth} pixels wide, such as {width}×{height}.', {
    minWidth,
    ...FITTED_SIZE,
  })
  if (!isUpright(width, height)) {
    return finding(t('The video is {width}×{height}, which is not upright 9:16.', { width, height }), fix)
  }
  if (width >= minWidth) return undefined
  const sizes = { width, height, minWidth }
  return finding(
    t('The video is {width}×{height}, narrower than the {minWidth} pixels a Post needs.', sizes),
    fix,
  )
}

function frameRateFinding({ fps }: ReadableVideo): Finding | undefined {
  const { minFps, maxFps } = UPLOADED_FORMAT
  const whole = Math.round(fps)
  if (whole >= minFps && whole <= maxFps) return undefined
  return finding(
    `The video runs at ${toDecimals(fps, 2)} frames a second; a Post runs at ${minFps} to ${maxFps}.`,
    t('Export it at {minFps} to {maxFps} frames a second (30 is usual).', { minFps, maxFps }),
  )
}

function lengthFinding(facts: ReadableVideo, { minSeconds, maxSeconds }: UploadedRules): Finding | undefined {
  if (!isNumber(facts.seconds)) {
    return finding(t("The video's length cannot be told."), t('Export the video again and upload it again.'))
  }
  if (facts.seconds >= minSeconds && facts.seconds <= maxSeconds) return undefined
  const length = seconds(facts.seconds, minSeconds, maxSeconds)
  return finding(
    `The video is ${length} long; a Post runs from ${minSeconds} to ${maxSeconds} s.`,
    t('Cut or lengthen it to between {minSeconds} and {maxSeconds} s.', { minSeconds, maxSeconds }),
  )
}

function soundFinding({ loudness }: ReadableVideo): Finding | undefined {
  if (loudness === undefined) {
    return finding(t('The video has no sound.'), t('Put the voice or the music under the picture.'))
  }
  return loudness > SILENCE_LUFS
    ? undefined
    : finding(
        t("The video's sound is silent."),
        t('Put the voice or the music under the picture, so that it can be heard.'),
      )
}

function blackFinding({ black }: ReadableVideo): Finding | undefined {
  if (black.length === 0) return undefined
  return finding(
    t('The picture goes black.'),
    t('Cut straight from one shot to the next, with no black between them.'),
    stretchPlaces(black),
  )
}

function sizeFinding({ bytes }: ReadableVideo, { maxMegabytes }: UploadedRules): Finding | undefined {
  if (bytes <= maxMegabytes * BYTES_IN_A_MEGABYTE) return undefined
  return finding(
    `The file is ${megabytes(bytes, maxMegabytes)}; the most is ${maxMegabytes} MB.`,
    t('Export it smaller, so that the file stays under {maxMegabytes} MB.', { maxMegabytes }),
  )
}

function loudnessFindings(facts: ReadableVideo, rules: UploadedRules): readonly Finding[] {
  if (facts.loudness === undefined || facts.loudness <= SILENCE_LUFS) return []
  const fix = 'Mix the sound to the loudness the platforms want.'
  return checkLoudness(facts, rules).map(found => ({ ...found, fix }))
}
