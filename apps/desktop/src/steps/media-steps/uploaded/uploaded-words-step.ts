import { dirname, join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { transcriptLines } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import { readTranscriber } from '@vellora/records/timings/transcriber.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import { hearVideo } from '../../checks/hear-video.ts'
import { probeVideo } from './chosen-video.ts'

/** Hears a video, and writes its word timings and a plain transcript. */
export function uploadedWordsStep(ffmpeg: FfmpegPrograms): StepExecutor {
  return async ({ id, settings }, { postFolder, inputs: [video], output, signal }) => {
    const problems: string[] = []
    const transcriber = readTranscriber(settings, 'settings', problems)
    if (!transcriber) throw new PermanentStepFailure([`Step "${id}"`, ...problems].join(' '))
    if (video === undefined)
      throw new PermanentStepFailure(sentence('Step "{id}" reads the video, and reads nothing.', { id }))

    const { audio } = await probeVideo(ffmpeg.ffprobe, video, signal)
    const work = join(postFolder, id, 'work')
    const words = audio ? await hearVideo({ video, ffmpeg, transcriber, work, signal }) : []
    await writeHeardWords(output, words)
  }
}

/** Writes the word timings, and the plain transcript beside them. */
export async function writeHeardWords(file: string, words: readonly HeardWord[]): Promise<void> {
  const lines = transcriptLines(words, true).map(line => `${line}\n`)
  await writeJson(file, words)
  // A file of no bytes can't be kept online, and whoever carries on would have to begin again.
  await writeWhole(join(dirname(file), 'transcript.txt'), lines.join('') || '\n')
}
