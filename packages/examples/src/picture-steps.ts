import { PICTURE_CHECKS_ACTION } from '@vellora/records/compositions/pictures/made-pictures.ts'
import {
  PICTURE_REEL_ACTION,
  PICTURE_REEL_FOLDER,
} from '@vellora/records/compositions/pictures/picture-reel.ts'
import { PICTURE_MAX_BYTES, type PictureRatio } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { BYTES_IN_A_MEGABYTE } from '@vellora/records/core/file-size.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import {
  UPLOAD_PICTURES_ACTION,
  type UploadPicturesInputs,
  uploadPicturesReads,
} from '@vellora/records/steps/upload-pictures-step.ts'
import type { LookPointTables } from './picture-look-points.ts'

/** The list of a Post's pictures, and the file with its words. */
type MadeFiles = { readonly pictures: string; readonly words: string }

/** The least height of a line of words, in pixels. */
const MIN_TEXT = 36
/** How near the words may come to an edge, in pixels. */
const EDGE = 60

/** The Checks of a Post's pictures. `owners` are the steps that draw the pictures and that write the words. */
export function pictureChecksStep({
  id = 'checks',
  does,
  prompt,
  ratio,
  video = {},
  inputs: { pictures, words },
  owners,
  look,
}: {
  readonly id?: string
  readonly does: string
  readonly prompt: string
  readonly ratio: PictureRatio
  /** What a video Story is held to besides. */
  readonly video?: Readonly<Record<string, number>>
  readonly inputs: MadeFiles
  readonly owners: MadeFiles
  readonly look: LookPointTables
}): Step {
  const measured = { RATIO: ratio, MAX_MB: PICTURE_MAX_BYTES / BYTES_IN_A_MEGABYTE, MIN_TEXT, EDGE, ...video }
  return {
    id,
    name: 'Checks',
    kind: 'check',
    does,
    prompt,
    settings: { action: PICTURE_CHECKS_ACTION, measured, inputs: { pictures, words }, owners, look },
    reads: [pictures, words],
    writes: `${id}/report.json`,
  }
}

export function pictureReelStep(
  does: string,
  { pictures, words }: MadeFiles,
  id: string = PICTURE_REEL_FOLDER,
): Step {
  return {
    id,
    name: 'Reel',
    kind: 'built_in',
    does,
    settings: { action: PICTURE_REEL_ACTION, inputs: { pictures, words } },
    reads: [pictures, words],
    writes: id,
  }
}

export function pictureUploadStep(does: string, inputs: UploadPicturesInputs, id = 'upload'): Step {
  return {
    id,
    name: 'Upload',
    kind: 'built_in',
    does,
    settings: { action: UPLOAD_PICTURES_ACTION, inputs },
    reads: uploadPicturesReads(inputs),
    writes: `${id}/upload.json`,
  }
}
