import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { TranscriberSettings } from '@vellora/records/timings/transcriber.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { discard } from '../../files/move-and-remove.ts'
import { emptyFolder } from '../../files/work-folders.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { SOUND_TO_HEAR } from '../speech/sound-to-hear.ts'
import { transcribeWords } from '../speech/transcribe-words.ts'
import { transcriberProgram } from '../speech/transcriber.ts'

type Hearing = {
  readonly video: string
  readonly ffmpeg: FfmpegPrograms
  readonly transcriber: TranscriberSettings
  /** Made anew, and removed afterwards. */
  readonly work: string
  readonly signal: AbortSignal
}

const TIMEOUT_MS = 5 * 60_000

/** The words that are said in a video; none for silence. */
export async function hearVideo({
  video,
  ffmpeg,
  transcriber,
  work,
  signal,
}: Hearing): Promise<readonly HeardWord[]> {
  const program = transcriberProgram()
  const file = join(work, 'sound.wav')
  try {
    await emptyFolder(work)
    const args = argv`-y -v error ${mediaInput(video)} ${SOUND_TO_HEAR} -c:a pcm_s16le ${file}`
    await runToEnd('Taking the sound out of the video', ffmpeg.ffmpeg, args, {
      signal,
      timeoutMs: TIMEOUT_MS,
    })
    return await transcribeWords({ program, file, transcriber, work, signal, forChecks: true })
  } finally {
    await discard(work)
  }
}
