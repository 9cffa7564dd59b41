import { join } from 'node:path'
import type { PictureSize } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { SCREENS_NOTE, type ScreenPicture } from '@vellora/records/launch-film/screens.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { remove } from '../../../files/move-and-remove.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import { orUnreadable } from '../../../programs/program-failures.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import type { LibraryPicturesDeps } from '../../media-steps/library-pictures-step.ts'
import { buildScreens, type PicturesFolder } from './screens-output.ts'

const MOST_SCREENS = 24
const CONVERT_TIMEOUT_MS = 2 * 60_000
const READ_TIMEOUT_MS = 60_000

const NO_SCREENS =
  "The film has no screens of the product to show. Type the product's web address on the Screens step, or add screenshots of the product to the Pipeline's Library, and make the Post again."
const NONE_READABLE =
  "None of the pictures in the Pipeline's Library could be read as a screenshot. Add screenshots of the product (PNG or JPEG) and make the Post again."

const BY_NAME = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

export type UploadedScreensDeps = Pick<LibraryPicturesDeps, 'ffmpeg' | 'pictures'>

/** Takes the pictures of the Pipeline's Library as the screens, in the order of their names. */
export async function uploadedScreens(
  { output, signal, recordNote }: StepContext,
  place: PicturesFolder,
  { ffmpeg, pictures: library }: UploadedScreensDeps,
): Promise<void> {
  const given = ((await library?.(signal)) ?? []).toSorted((one, other) =>
    BY_NAME.compare(one.name, other.name),
  )
  if (given.length === 0) throw new PermanentStepFailure(NO_SCREENS)

  await buildScreens(output, place, async folder => {
    const pictures: ScreenPicture[] = []
    const leftOut: string[] = []
    for (const picture of given) {
      if (pictures.length === MOST_SCREENS) break
      const name = `${String(pictures.length + 1).padStart(2, '0')}.png`
      const size = await copyAsPng(ffmpeg, picture.file, join(folder, name), signal)
      if (size) pictures.push({ file: `${place.listed}/${name}`, ...size })
      else leftOut.push(picture.name)
    }
    if (pictures.length === 0) throw new PermanentStepFailure(NONE_READABLE)
    if (leftOut.length > 0) await recordNote(leftOutNote(leftOut))
    const untried = given.length > pictures.length + leftOut.length
    const first = untried ? ` The first ${MOST_SCREENS} of the ${given.length} pictures are used.` : ''
    return { source: 'uploaded', pictures, note: SCREENS_NOTE.uploaded + first }
  })
}

/** Resolves to `undefined`, and leaves no file, for what is no picture. */
async function copyAsPng(
  { ffmpeg, ffprobe }: FfmpegPrograms,
  file: string,
  png: string,
  signal: AbortSignal,
): Promise<PictureSize | undefined> {
  const video = await orUnreadable(signal, async () => {
    const args = argv`-y -v error -err_detect explode ${mediaInput(file)} -frames:v 1 -update 1 ${png}`
    await runToEnd('Reading a screenshot', ffmpeg, args, { signal, timeoutMs: CONVERT_TIMEOUT_MS })
    return (await probeMedia(ffprobe, png, { signal, timeoutMs: READ_TIMEOUT_MS })).video
  })
  if (video && video.width >= 1 && video.height >= 1) return { width: video.width, height: video.height }
  await remove(png)
  return undefined
}

function leftOutNote(names: readonly string[]): string {
  return names.length === 1
    ? `A picture of the Library could not be read and is left out of the film: ${names[0]}.`
    : `${names.length} pictures of the Library could not be read and are left out of the film: ${names.join(', ')}.`
}
