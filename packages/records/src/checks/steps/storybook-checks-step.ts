/*
 * Turns the loosely typed settings of a Check step into typed rules, inputs and owners, or into a
 * list of problems. The readers share one addProblem callback and give undefined for what they
 * cannot read, so reading goes on after a fault and one pass covers all the settings. Only a
 * complete read goes on to work out which step each kind of fault goes back to. checksStepProblems
 * first decides whether the step belongs here, and then runs the same parse with the ids of the
 * earlier steps.
 */
import {
  fieldsOf,
  isNegative,
  isNotNegative,
  isNumber,
  isPositive,
  isPositiveShare,
  isRecord,
  isWholePositive,
  type ReadResult,
} from '../../core/parsed.ts'
import { type AddProblem, isComplete, readFields, unwrap } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import type { StepFields } from '../../recipes/step-fields.ts'
import { readStepInputs, type StepInputs } from '../../recipes/step-inputs.ts'
import { readStepOwners } from '../../recipes/step-owners.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import { readSafeArea, type SafeArea } from '../../text-style/safe-area.ts'
import { readTranscriber, type TranscriberSettings } from '../../timings/transcriber.ts'
import { type CaptionTolerance, readCaptionTolerance } from '../captions/caption-tolerance.ts'
import type { FixIn } from '../checks.ts'
import { folderOf } from '../fixes/check-fixes.ts'
import { type FrameLook, readLookStep } from '../look/look-settings.ts'
import { measuredNumbers } from '../measured-numbers.ts'
import type { PlanRules } from '../plan-check.ts'
import type { LoudnessRules, VideoRules } from '../video-facts.ts'

/** The action of a step of these Checks; the first Recipes' steps name none. */
export const STORYBOOK_CHECKS_ACTION = 'storybook_checks'

/**
 * These names are the keys looked for in the settings and also the keys of the typed result, so a
 * name added here changes both.
 */
const INPUTS = ['video', 'layout', 'timings', 'plates', 'captions', 'script', 'visual'] as const
/**
 * Plates and timings have no owner to fill in: parseChecksStep works out their steps from the
 * input paths.
 */
const OWNERS = ['narration', 'script', 'director', 'layout'] as const

/** The settings that show that a Check step is one of these. */
const CHECKS_SETTINGS = [
  'measured',
  'inputs',
  'owners',
  'transcribe',
  'picture_checks',
  'script_checks',
  'narration_checks',
  'contact_sheets',
]

/**
 * These phrases end a sentence such as "has W "1080" in measured, which must be …", so they have
 * no capital and no full stop.
 */
const PIXELS = 'a whole number of pixels above 0'
const SECONDS = 'a number of seconds above 0'

/** What a Raradevir video is held to. */
export type MeasuredRules = VideoRules & LoudnessRules & PlanRules & { readonly safe: SafeArea }

/**
 * What the settings become once they could all be read. The owners do not appear under that name:
 * they are part of fixIn, together with the steps of the plates and the timings.
 */
export type ChecksStepSettings = {
  readonly rules: MeasuredRules
  readonly inputs: StepInputs<(typeof INPUTS)[number]>
  readonly fixIn: FixIn
  /** How the finished video is heard again. */
  readonly transcriber: TranscriberSettings
  readonly tolerance: CaptionTolerance
  readonly look: FrameLook
}

/** Reads the settings of the Raradevir Checks. Without the ids of the earlier steps, owners are not held to them. */
export function parseChecksStep(
  step: WrittenStep & { readonly prompt?: unknown },
  earlierIds?: readonly string[],
): ReadResult<ChecksStepSettings> {
  // A step without reads counts as reading nothing, so no input path can match.
  const { prompt, reads = [] } = step
  const settings = fieldsOf(step.settings)
  // The order of these properties is the order of the problems, which the tests rely on: those of
  // inputs come before those of owners, and transcribe before caption_tolerance.
  const read = readFields(addProblem => ({
    rules: readRules(settings.measured, addProblem),
    inputs: isRecord(settings.inputs)
      ? unwrap(readStepInputs(settings.inputs, reads, INPUTS), addProblem)
      : addProblem(
          t('needs inputs in its settings: which of its reads is the {inputs}.', {
            inputs: INPUTS.join(', '),
          }),
        ),
    owners: isRecord(settings.owners)
      ? unwrap(readStepOwners(settings.owners, OWNERS, earlierIds), addProblem)
      : addProblem(
          t(
            'needs owners in its settings: the step to run again for the narration, the script, the director and the layout.',
          ),
        ),
    transcriber: readHearing(settings.transcribe, addProblem),
    tolerance: listed(addProblem, problems => readCaptionTolerance(settings.caption_tolerance, problems)),
    look: listed(addProblem, problems => readLookStep({ prompt, settings }, problems)),
  }))
  if (!read.ok) return read
  const { owners, ...value } = read.value
  // A fault in the plates or the timings goes back to the folder its input lies in:
  // "plates/plates" gives "plates" and "timings/words.json" gives "timings".
  const { plates, timings } = value.inputs
  return {
    ok: true,
    value: { ...value, fixIn: { ...owners, plates: folderOf(plates), timings: folderOf(timings) } },
  }
}

/** What is wrong with a step of these Checks. One without any of these settings is another kind's. */
export function checksStepProblems(step: StepFields, earlierIds: readonly string[]): readonly string[] {
  const { kind, settings } = step
  const { action } = settings
  // An action that is text must be exactly this one. Without such an action the step is known by
  // its settings alone, as the first Recipes' steps are.
  const isChecks = kind === 'check' && (typeof action !== 'string' || action === STORYBOOK_CHECKS_ACTION)
  // One listed setting is enough, whatever its value, because hasOwn looks only for the key: {
  // inputs: 1 } is held to all the rules. A step with none of them gives no problems, even if it
  // names this action.
  if (!isChecks || !CHECKS_SETTINGS.some(name => Object.hasOwn(settings, name))) return []
  const read = parseChecksStep(step, earlierIds)
  return read.ok ? [] : read.problems
}

/**
 * Goes on after a bad number, so that the faults of measured are added together. It gives
 * undefined when a required number or the safe area could not be read.
 */
function readRules(measured: unknown, addProblem: AddProblem): MeasuredRules | undefined {
  if (!isRecord(measured)) {
    return addProblem(t("needs measured in its settings: the Example's publisher/measured-checks.json."))
  }
  // The function made here looks up one key, tests it and, if the test fails, adds a problem that
  // ends in the given phrase.
  const number = measuredNumbers(measured, addProblem)
  const rules = {
    width: number('W', isWholePositive, PIXELS),
    height: number('H', isWholePositive, PIXELS),
    fps: number('FPS', isWholePositive, 'a whole number of frames a second above 0'),
    minSeconds: number('MIN_SECONDS', isPositive, SECONDS),
    maxSeconds: number('MAX_SECONDS', isPositive, SECONDS),
    maxMegabytes: number('MAX_MB', isPositive, 'a number of megabytes above 0'),
    holdMin: number('HOLD_MIN', isNotNegative, 'a number of seconds, 0 or more'),
    holdMax: number('HOLD_MAX', isPositive, SECONDS),
    minShot: number('MIN_SHOT', isPositive, SECONDS),
    minAverageShot: number('MIN_AVERAGE_SHOT', isPositive, SECONDS),
    loudness: number('LOUDNESS', isNegative, 'a loudness in LUFS below 0'),
    loudnessTolerance: number('LOUDNESS_TOLERANCE', isPositive, 'a number of LU above 0'),
    maxTruePeak: number('MAX_TRUE_PEAK', isNumber, 'a true peak in dB'),
  }
  // A pair is compared only when both numbers were read, so a bad one is not reported a second
  // time. Equal limits are allowed: 61 above 60 is a problem, 60 and 60 is not.
  const { minSeconds, maxSeconds, holdMin, holdMax } = rules
  if (minSeconds !== undefined && maxSeconds !== undefined && minSeconds > maxSeconds) {
    addProblem(
      t('has MIN_SECONDS {minSeconds} above MAX_SECONDS {maxSeconds} in measured.', {
        minSeconds,
        maxSeconds,
      }),
    )
  }
  if (holdMin !== undefined && holdMax !== undefined && holdMin > holdMax) {
    addProblem(t('has HOLD_MIN {holdMin} above HOLD_MAX {holdMax} in measured.', { holdMin, holdMax }))
  }
  const safe = listed(addProblem, problems => readSafeArea(measured.SAFE, 'measured', problems))
  // The two limits on a picture that stands still may be left out. Only undefined counts as left
  // out; null, for instance, is tested like a number and reported.
  const maxStill =
    measured.MAX_FREEZE === undefined ? undefined : number('MAX_FREEZE', isPositive, t(SECONDS))
  const maxFrozenShare =
    measured.MAX_FROZEN_SHARE === undefined
      ? undefined
      : number('MAX_FROZEN_SHARE', isPositiveShare, t('a share above 0 and at most 1'))
  // Only the required numbers and the safe area decide this. A crossed pair or a bad optional
  // limit has added its problem above, and the rules are still given.
  if (!safe || !isComplete(rules)) return undefined
  // An optional limit without a value leaves its key out altogether, since spreading false adds
  // nothing.
  return {
    ...rules,
    safe,
    ...(maxStill !== undefined && { maxStill }),
    ...(maxFrozenShare !== undefined && { maxFrozenShare }),
  }
}

/**
 * The transcriber's own reader is called only with an object. Otherwise one problem with an
 * example stands in for its detailed ones.
 */
function readHearing(transcribe: unknown, addProblem: AddProblem): TranscriberSettings | undefined {
  return isRecord(transcribe)
    ? listed(addProblem, problems => readTranscriber(transcribe, 'transcribe', problems))
    : addProblem(
        t(
          'needs transcribe in its settings: how the transcriber hears the finished video again, such as { "model": "small.en" }.',
        ),
      )
}

/** What a reader gives that lists its problems. */
function listed<Value>(addProblem: AddProblem, read: (problems: string[]) => Value): Value {
  // Joins two ways of reporting: the reader fills a fresh array, and its entries are then passed
  // on to addProblem in the same order. The value is given back even if there were problems, so a
  // caller has to look at it as well.
  const problems: string[] = []
  const value = read(problems)
  for (const problem of problems) addProblem(problem)
  return value
}
