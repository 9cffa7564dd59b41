/*
 * Reads a written Higgsfield step into a single plate or a batch of plates, or says what is wrong
 * with it. The action picks the parser; both get the model and its options from lookOf and their
 * shared complaints from settingsProblems. Each gives checkedValue a value and a list of problems,
 * and one problem refuses the step.
 */
import {
  checkedValue,
  fieldsOf,
  isNotBlank,
  isRecord,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'

type Settings = Readonly<Record<string, unknown>>

/** How plates are painted, passed on to Higgsfield as written. */
type PlateLook = {
  readonly model: string
  readonly variant?: string
  readonly resolution?: string
  readonly aspectRatio?: string
}

export type HiggsfieldPlate = PlateLook & {
  readonly tool: 'higgsfield'
  readonly action: 'plate'
  readonly prompt: string
}

/** Plates painted from the list in the one file that the step reads. */
export type HiggsfieldPlates = PlateLook & {
  readonly tool: 'higgsfield'
  readonly action: 'plates'
  /** The file name of the hero's picture in the Pipeline's Library. */
  readonly reference?: string
  /** Words at the end of every plate's prompt. */
  readonly promptEnd?: string
}

/**
 * Shared by both lists below, so a look setting added here is allowed for plates and batches
 * alike; lookOf must read it too, or it is accepted and dropped.
 */
const LOOK_SETTINGS = ['model', 'variant', 'resolution', 'aspect_ratio']
const PLATE_SETTINGS = ['action', 'prompt', ...LOOK_SETTINGS]
const BATCH_SETTINGS = ['action', 'reference', 'prompt_end', ...LOOK_SETTINGS]
const OPTIONAL_TEXTS = ['variant', 'resolution', 'aspect_ratio', 'reference', 'prompt_end']

export function parseHiggsfieldStep(step: WrittenStep): ReadResult<HiggsfieldPlate | HiggsfieldPlates> {
  // Anything but "plates", a missing action included, goes to the plate parser, whose sentence
  // names both actions.
  return fieldsOf(step.settings).action === 'plates' ? parsePlatesStep(step) : parsePlateStep(step)
}

export function parsePlateStep({ settings }: WrittenStep): ReadResult<HiggsfieldPlate> {
  // Stops here for settings that are not a record, so the reader gets one sentence and not one for
  // each missing setting.
  if (!isRecord(settings)) return unreadable('needs settings: a prompt and a model.')
  const { action, prompt } = settings
  const look = lookOf(settings)
  const plate =
    look && isNotBlank(prompt)
      ? ({ tool: 'higgsfield', action: 'plate', prompt, ...look } as const)
      : undefined
  return checkedValue(plate, [
    action !== 'plate' &&
      `has action ${jsonText(action)}, and a Higgsfield step can only paint a "plate" or a batch of "plates".`,
    ...settingsProblems(settings, PLATE_SETTINGS, ['prompt', 'model']),
  ])
}

/**
 * Can also be called directly, so it checks the action again although parseHiggsfieldStep has
 * already looked at it.
 */
export function parsePlatesStep({ settings, reads = [] }: WrittenStep): ReadResult<HiggsfieldPlates> {
  if (!isRecord(settings)) return unreadable('needs settings: a model.')
  const { action, reference, prompt_end: promptEnd } = settings
  const look = lookOf(settings)
  // Without a model there is no look and so no batch; the required check on model below says why.
  const plates = look && {
    tool: 'higgsfield' as const,
    action: 'plates' as const,
    ...look,
    ...(isNotBlank(reference) && { reference: reference.trim() }),
    ...(isNotBlank(promptEnd) && { promptEnd: promptEnd.trim() }),
  }
  return checkedValue(plates, [
    action !== 'plates' && `has action ${jsonText(action)}, and a batch of plates has action "plates".`,
    ...settingsProblems(settings, BATCH_SETTINGS, ['model']),
    reads.length !== 1 &&
      `reads exactly one file, the list of plates to paint, and it reads ${reads.length}.`,
  ])
}

/**
 * The order is fixed: unknown settings, then missing ones, then optional ones that are not text.
 * An optional setting may be absent, but null or blank text is a problem.
 */
function settingsProblems(
  settings: Settings,
  allowed: readonly string[],
  required: readonly string[],
): readonly string[] {
  // The optional texts are checked whatever the action allows, so one setting can be both unknown
  // and not text.
  return [
    ...otherSettings(settings, allowed).map(
      name => `has a setting "${name}" that a plate does not have (it has ${allowed.join(', ')}).`,
    ),
    ...required
      .filter(name => !isNotBlank(settings[name]))
      .map(name => `needs ${name} in its settings, as text.`),
    ...OPTIONAL_TEXTS.filter(name => settings[name] !== undefined && !isNotBlank(settings[name])).map(
      name => `has ${name} that is not text.`,
    ),
  ]
}

/**
 * Gives undefined without a model, and leaves out options that are blank or not text. The texts
 * are tested for blankness but not trimmed.
 */
function lookOf({ model, variant, resolution, aspect_ratio: aspectRatio }: Settings): PlateLook | undefined {
  if (!isNotBlank(model)) return undefined
  return {
    model,
    ...(isNotBlank(variant) && { variant }),
    ...(isNotBlank(resolution) && { resolution }),
    ...(isNotBlank(aspectRatio) && { aspectRatio }),
  }
}
