/*
 * Reads the style of a video in two halves: FFmpeg measurements first, then a look by the AI at
 * JPEG stills. The measured length and cuts decide the moments of the stills; these, the sound and
 * the beat, if one was found, shape the prompt. An answer that parses is joined with the
 * measurements into one reading. A refusal while measuring ends the work before a still is taken
 * or the AI is asked. The measuring scratch and the stills lie in separate subfolders of one
 * scratch folder.
 */
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import {
  parseReadingLook,
  READING_LOOK_MODEL,
  type ReadingShown,
  readingLookAgainPrompt,
  readingLookPrompt,
  readingLookSchema,
} from '@vellora/records/checks/reference/reading-look.ts'
import { readingStillSeconds } from '@vellora/records/checks/reference/reading-measures.ts'
import type { ReferenceReading } from '@vellora/records/checks/reference/reference-reading.ts'
import { referenceReading } from '@vellora/records/checks/reference/reference-reading.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { remove } from '../../files/move-and-remove.ts'
import { inScratchFolder } from '../../files/work-folders.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { TO_JPEG_COLOURS } from '../../programs/video-colours.ts'
import { quietContext } from '../../runner/quiet-context.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { takeJpeg } from '../pictures/cover-frames.ts'
import { measureReferenceVideo, type ReadingRefusal } from './reference-measures.ts'

/**
 * An upper bound: a video 1080 pixels wide is scaled down to 640, while one of 480 keeps its
 * width.
 */
const STILL_WIDTH = 640

/** `aiSteps` is how often the AI was asked. */
export type ReadingResult =
  | { readonly ok: true; readonly reading: ReferenceReading; readonly aiSteps: number }
  | { readonly ok: false; readonly why: ReadingRefusal['refusal'] | 'look_failed'; readonly sentence: string }

type ReadingJob = {
  readonly file: string
  readonly ffmpeg: FfmpegPrograms
  readonly ai: StepExecutor
  readonly signal: AbortSignal
}

/** A video's style: FFmpeg measures all that has to do with time, and the AI looks at a few stills. Leaves nothing behind. */
export function readReferenceVideo(job: ReadingJob): Promise<ReadingResult> {
  return inScratchFolder('vellora-video-reading-', async folder => {
    const video = await measureReferenceVideo({ ...job, scratch: join(folder, 'measures') })
    if ('refusal' in video) return { ok: false, why: video.refusal, sentence: video.sentence }
    const { measured, cuts, sound } = video
    // The stills wait for the measuring, since their moments come from its length and cuts. The
    // folder name 'shown' must match the one `lookAt` builds, or the AI would be pointed at
    // pictures that are not there.
    const stills = await takeStills(job, join(folder, 'shown'), readingStillSeconds(measured.seconds, cuts))
    // Without a beat the `bpm` key is left out altogether.
    const { look, aiSteps } = await lookAt(job, folder, {
      seconds: measured.seconds,
      stills,
      sound,
      ...(measured.beat.found && { bpm: measured.beat.bpm }),
    })
    if (look.ok) return { ok: true, reading: referenceReading(measured, look.value), aiSteps }
    return {
      ok: false,
      why: 'look_failed',
      sentence: `The look at the video gave no answer Vellora could use: ${look.problems.join(' ')}`,
    }
  })
}

async function takeStills(
  { file, ffmpeg, signal }: ReadingJob,
  folder: string,
  seconds: readonly number[],
): Promise<ReadingShown['stills']> {
  // Names count from 1 in the order of the moments, and the moment stays beside its name, so that
  // the prompt can tell when a picture was taken.
  const stills = seconds.map((second, place) => ({ file: `frame-${place + 1}.jpg`, second }))
  // The quotes keep the comma of min() from ending the filter. A height of -2 follows the shape of
  // the video and comes out even: 1080x1920 becomes 640x1138.
  const filter = `scale=w='min(${STILL_WIDTH},iw)':h=-2,${TO_JPEG_COLOURS}`
  const look = { what: 'Taking a picture of the video', filter, quality: 4 }
  // Made before the first still, as FFmpeg does not create the folder of its output.
  await mkdir(folder)
  for (const still of stills) {
    const moment = { video: file, seconds: still.second, output: join(folder, still.file) }
    await takeJpeg(ffmpeg.ffmpeg, moment, look, signal)
  }
  return stills
}

/** An answer that can't be used is asked for once more. The AI works in the folder of the stills, and sees nothing else. */
async function lookAt({ ai, signal }: ReadingJob, folder: string, shown: ReadingShown) {
  const postFolder = join(folder, 'shown')
  const context = {
    ...quietContext(folder, signal),
    postFolder,
    inputs: shown.stills.map(({ file }) => join(postFolder, file)),
  }
  async function ask(prompt: string) {
    const step: Step = {
      id: 'reference-look',
      name: 'Looking at a video you like',
      kind: 'ai',
      prompt,
      model: READING_LOOK_MODEL,
      settings: { schema: readingLookSchema(shown) },
      reads: [],
      writes: 'reference-look/answer.json',
    }
    // Both questions share one output path. If the second run wrote nothing, the first answer
    // would otherwise be read again as the second.
    await remove(context.output)
    await ai(step, context)
    // Nothing here catches a failure of the AI run or of this read, so only an answer that was
    // read and then found unusable leads to the second question.
    const answer = await readJsonFile(context.output, 'the look at the video')
    return { answer, look: parseReadingLook(answer, shown) }
  }

  const prompt = readingLookPrompt(shown, { folder: postFolder })
  const { answer, look } = await ask(prompt)
  if (look.ok) return { look, aiSteps: 1 }
  // The second prompt is built from the first, the rejected answer and its problems. Its look is
  // returned whether it is usable or not, which ends the asking at two.
  return {
    look: (await ask(readingLookAgainPrompt(prompt, { answer, problems: look.problems }))).look,
    aiSteps: 2,
  }
}
