/*
 * Holds what the Checks of motion-drawn videos share: default limits, readers for a step's
 * settings, the video findings and the final report. A kind of video reads its settings with these
 * helpers, makes its video findings with its own advice, gathers its word findings, and hands both
 * over to be put together. Loudness is checked during that last step, so callers do not pass
 * findings for it.
 */
import { fieldsOf, isNumber, isText } from '../../core/parsed.ts'
import type { AddProblem } from '../../core/read-fields.ts'
import { needs, type Read, readerOf, resultReaderOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import { type CheckNotRun, type ChecksReport, checkOutcome, checksReport, type Finding } from '../checks.ts'
import {
  checkLoudness,
  checkVideoFacts,
  MOTION_MAX_STILL,
  RENDERED_VIDEO,
  type VideoFacts,
  type VideoKind,
  type VideoRules,
} from '../video-facts.ts'

/** What a video that is drawn from Vellora's own motions is held to. */
export type MotionRules = Read<typeof readMotionRules>

/**
 * Gives undefined unless both names are text, which the reader of owners below turns into a single
 * problem.
 */
const readOwners = readerOf({ words: isText, render: isText })
/** The steps that problems with the words and with the drawing go back to. */
export type MotionOwners = Read<typeof readOwners>

export const MOTION_RULES: MotionRules = {
  width: 1080,
  height: 1920,
  fps: 30,
  minSeconds: 8,
  maxSeconds: 60,
  maxMegabytes: 60,
  loudness: -14,
  loudnessTolerance: 1.5,
  maxTruePeak: -1,
}

/**
 * The advice for black is null, so a black stretch in such a video brings no problem.
 */
export const MOTION_VIDEO: VideoKind = {
  ...RENDERED_VIDEO,
  advice: { ...RENDERED_VIDEO.advice, black: null },
}

/** Whether a Check step without settings reads what the first Recipes of a kind had their Checks read. */
export function isUnsetStep({ settings, reads = [] }: WrittenStep, files: readonly string[]): boolean {
  // Both halves matter: one setting of any kind makes the answer false, and so does one missing
  // file. Extra reads do no harm.
  return Object.keys(fieldsOf(settings)).length === 0 && files.every(file => reads.includes(file))
}

/**
 * A path is accepted only if it is exactly one of the step's reads, so a Check cannot name a file
 * that the step does not declare.
 */
export function readMotionInput(
  path: unknown,
  name: string,
  reads: readonly string[],
  addProblem: AddProblem,
): string | undefined {
  return typeof path === 'string' && reads.includes(path)
    ? path
    : addProblem(t('needs inputs.{name}, one of the paths it reads.', { name }))
}

export function readMotionOwners(value: unknown, addProblem: AddProblem): MotionOwners | undefined {
  return (
    readOwners(value) ??
    addProblem(
      t(
        'needs owners.words and owners.render: the steps a problem with the words and with the drawing sends the Post back to.',
      ),
    )
  )
}

/**
 * The type of the rules is derived from this reader, so a key added here is required of the
 * defaults too. Each key is passed again as text so that its problem can name it, as in "needs
 * rules.fps, a number."
 */
export const readMotionRules = resultReaderOf({
  width: rule('width'),
  height: rule('height'),
  fps: rule('fps'),
  minSeconds: rule('minSeconds'),
  maxSeconds: rule('maxSeconds'),
  maxMegabytes: rule('maxMegabytes'),
  loudness: rule('loudness'),
  loudnessTolerance: rule('loudnessTolerance'),
  maxTruePeak: rule('maxTruePeak'),
})

/** The video's own findings. */
export function motionVideoFindings(
  facts: VideoFacts,
  rules: MotionRules & Pick<VideoRules, 'maxFrozenShare'>,
  kind: VideoKind = MOTION_VIDEO,
): readonly Finding[] {
  // The longest still is set last, so it wins over anything in the rules. A limit on the total
  // share of stillness applies only if the caller's rules carry one.
  return checkVideoFacts(facts, { ...rules, maxStill: MOTION_MAX_STILL }, kind)
}

/** The report of the Checks that such a video goes through. */
export function motionReport({
  facts,
  checks: { owners, rules },
  video,
  words,
  notRun,
}: {
  readonly facts: VideoFacts
  readonly checks: { readonly owners: MotionOwners; readonly rules: MotionRules }
  readonly video: readonly Finding[]
  readonly words: readonly Finding[]
  readonly notRun: readonly CheckNotRun[]
}): ChecksReport {
  // Findings name one of five owners, but a motion video has only two steps to go back to: the
  // writing of its words and its drawing.
  const fixIn = {
    narration: owners.words,
    script: owners.words,
    director: owners.render,
    layout: owners.render,
    plates: owners.render,
  }
  return checksReport(
    [
      checkOutcome(2, video, fixIn),
      checkOutcome(3, checkLoudness(facts, rules), fixIn),
      checkOutcome(4, words, fixIn),
    ],
    notRun,
  )
}

/**
 * Tests only that the value is a number, so numeric text such as '30' is refused, not converted.
 */
function rule(key: string) {
  return needs(isNumber, () => t('needs rules.{key}, a number.', { key }))
}
