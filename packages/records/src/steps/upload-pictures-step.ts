/*
 * Checks a step that uploads a Post's pictures and gives back its inputs, the paths named by what
 * each one is. Such a path must also be among the files that the step reads. The lists of input
 * names drive the types, the checks, the problems' wording and the order of the reads, so a new
 * input starts there. The examples and uploadPicturesReads go the other way: from inputs to the
 * list of files that a step has to read.
 */
import { PICTURE_REEL_MANIFEST } from '../compositions/pictures/picture-reel.ts'
import { checkedValue, fieldsOf, isRecord, jsonText, type ReadResult, unreadable } from '../core/parsed.ts'
import { inputPaths, readStepInputs, type StepInputs } from '../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../recipes/step-settings.ts'

export const UPLOAD_PICTURES_ACTION = 'upload_pictures'
/** Why no Check of a Post's pictures was run, when its Recipe has none. */
export const PICTURES_NOT_CHECKED = 'This Recipe has no Checks for pictures.'

const NEEDED_INPUTS = ['pictures', 'words'] as const
const OPTIONAL_INPUTS = ['report', 'reel'] as const
/**
 * The order matters: the paths of an upload's reads and the names in the problem about an unknown
 * input follow it.
 */
const INPUTS = [...NEEDED_INPUTS, ...OPTIONAL_INPUTS] as const

/** The paths of the pictures' manifest, the Post's words, the Checks' report and the Reel's manifest. */
export type UploadPicturesInputs = StepInputs<
  (typeof NEEDED_INPUTS)[number],
  (typeof OPTIONAL_INPUTS)[number]
>
export type UploadPicturesSettings = { readonly inputs: UploadPicturesInputs }

/** What the upload steps of the Examples take that make pictures. */
export const EXAMPLE_PICTURE_UPLOAD_INPUTS = {
  quote_picture: {
    pictures: 'picture/pictures.json',
    words: 'quote/quote.json',
    report: 'checks/report.json',
    reel: PICTURE_REEL_MANIFEST,
  },
  swipe_pictures: {
    pictures: 'pictures/pictures.json',
    words: 'carousel/carousel.json',
    report: 'checks/report.json',
    reel: PICTURE_REEL_MANIFEST,
  },
  story: { pictures: 'picture/pictures.json', words: 'story/story.json', report: 'checks/report.json' },
} as const satisfies Readonly<Record<string, UploadPicturesInputs>>

export function parseUploadPicturesStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<UploadPicturesSettings> {
  const settings = fieldsOf(written)
  const { action } = settings
  // The inputs are read first because the result serves twice: its value goes into the settings,
  // and its problems go to the end of the list.
  const inputs = readInputs(settings.inputs, reads)
  return checkedValue(inputs.ok ? { inputs: inputs.value } : undefined, [
    action !== UPLOAD_PICTURES_ACTION &&
      `needs settings.action "upload_pictures" to upload the Post's pictures (it has ${jsonText(action)}).`,
    ...otherSettings(settings, ['action', 'inputs']).map(
      name => `has the setting "${name}", which the pictures' upload does not have (only inputs).`,
    ),
    ...(inputs.ok ? [] : inputs.problems),
  ])
}

/** What an upload of pictures reads, in the order in which it is written. */
export function uploadPicturesReads(inputs: UploadPicturesInputs): readonly string[] {
  // An input that is left out gives no path: the story example has no reel and yields three paths.
  return inputPaths(inputs, INPUTS)
}

function readInputs(value: unknown, reads: readonly string[]): ReadResult<UploadPicturesInputs> {
  // Without an object there is nothing to look up, so one sentence answers for all the inputs
  // instead of one for each.
  if (!isRecord(value)) {
    return unreadable(
      "needs inputs in its settings: which of its reads is the pictures and the words (and the Checks' report, when the Post has one).",
    )
  }
  const inputs = readStepInputs(value, reads, NEEDED_INPUTS, OPTIONAL_INPUTS)
  // The shared reader's problems come first and the unknown names after them, so a misspelt name
  // can be reported both as a needed input that is absent and as an unknown one.
  return checkedValue(inputs.ok ? inputs.value : undefined, [
    ...(inputs.ok ? [] : inputs.problems),
    ...otherSettings(value, INPUTS).map(
      name =>
        `has the input "${name}", which the pictures' upload does not have (only ${INPUTS.join(', ')}).`,
    ),
  ])
}
