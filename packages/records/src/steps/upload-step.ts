import {
  checkedValue,
  fieldsOf,
  isOneOf,
  isRecord,
  jsonText,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import type { Step } from '../recipes/recipe.ts'
import { inputPaths, readStepInputs, type StepInputs } from '../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../recipes/step-settings.ts'
import { UPLOAD_PICTURES_ACTION } from './upload-pictures-step.ts'

export const UPLOAD_ACTION = 'upload'
/** Who picks the cover: the agent from frames of the video, or the Recipe, which gives the file. */
export const UPLOAD_COVERS = ['agent', 'given'] as const

const NEEDED_INPUTS = ['report', 'video', 'cover', 'words'] as const
/** The folder of plates, the list of what is in a launch film, and what a Talking Post's cut kept. */
const OPTIONAL_INPUTS = ['plates', 'film', 'kept'] as const
const INPUTS = [...NEEDED_INPUTS, ...OPTIONAL_INPUTS] as const

/** The paths that an upload reads, by what each is. */
export type UploadInputs = StepInputs<(typeof NEEDED_INPUTS)[number], (typeof OPTIONAL_INPUTS)[number]>

export type UploadStep = { readonly inputs: UploadInputs; readonly cover: (typeof UPLOAD_COVERS)[number] }

/** What the upload steps of the Examples take that are made of drawn scenes or footage. */
export const EXAMPLE_UPLOAD_INPUTS = {
  storybook: {
    report: 'checks/report.json',
    video: 'render/final.mp4',
    cover: 'render/cover.jpg',
    words: 'script/script.json',
    plates: 'plates',
  },
  lyric_motion: {
    report: 'checks/report.json',
    video: 'render/final.mp4',
    cover: 'render/cover.jpg',
    words: 'plan/plan.json',
  },
  motion_promo: {
    report: 'checks/report.json',
    video: 'render/final.mp4',
    cover: 'render/cover.jpg',
    words: 'script/script.json',
  },
  story: {
    report: 'checks/report.json',
    video: 'video/story.mp4',
    cover: 'video/cover.jpg',
    words: 'story/story.json',
  },
} as const satisfies Readonly<Record<string, UploadInputs>>

export function parseUploadStep({ settings: written, reads = [] }: WrittenStep): ReadResult<UploadStep> {
  const settings = fieldsOf(written)
  const { action, cover } = settings
  const chosen = cover ?? 'agent'
  const isCover = isOneOf(UPLOAD_COVERS, chosen)
  const inputs = readInputs(settings.inputs, reads)
  return checkedValue(inputs.ok && isCover ? { inputs: inputs.value, cover: chosen } : undefined, [
    action !== UPLOAD_ACTION &&
      `needs settings.action "upload" to upload the Post (it has ${jsonText(action)}).`,
    ...otherSettings(settings, ['action', 'inputs', 'cover']).map(
      name => `has the setting "${name}", which the upload does not have (only inputs, cover).`,
    ),
    ...(inputs.ok ? [] : inputs.problems),
    !isCover && `has cover ${jsonText(cover)}, which must be one of "agent" and "given".`,
  ])
}

/** Whether a built-in step's action sends the made Post. */
export function isUploadAction(action: unknown): boolean {
  return action === UPLOAD_ACTION || action === UPLOAD_PICTURES_ACTION
}

/** What an upload step reads, in the order in which it is written. */
export function uploadReads(inputs: UploadInputs): readonly string[] {
  return inputPaths(inputs, INPUTS)
}

/** The video that a Recipe uploads. */
export function versionVideoPath(steps: readonly Step[]): string | undefined {
  for (const step of steps) {
    const upload = parseUploadStep(step)
    if (upload.ok) return upload.value.inputs.video
  }
  return undefined
}

function readInputs(value: unknown, reads: readonly string[]): ReadResult<UploadInputs> {
  if (!isRecord(value)) {
    return unreadable(
      'needs inputs in its settings: which of its reads is the report, video, cover, words (and the plates, when the Post has them).',
    )
  }
  const inputs = readStepInputs(value, reads, NEEDED_INPUTS, OPTIONAL_INPUTS)
  return checkedValue(inputs.ok ? inputs.value : undefined, [
    ...(inputs.ok ? [] : inputs.problems),
    ...otherSettings(value, INPUTS).map(
      name => `has the input "${name}", which the upload does not have (only ${INPUTS.join(', ')}).`,
    ),
  ])
}
