/*
 * Times a song's lyrics with the Lyric timing Add-on. The song is turned into a WAV and the lines
 * into a text file, both in the work folder, and then the Add-on's script runs over the two and
 * writes the transcript beside them. While it runs, the stages it prints are shown as the step's
 * status. The run counts as done only if the script ends with code 0 and the transcript has
 * something in it.
 */
import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { LYRIC_TIMING_ADDON } from '@vellora/records/addons/addon-ids.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { AddonFolders } from '../../addons/run/addon-python.ts'
import type { AddonPlace } from '../../addons/run/chatterbox-check.ts'
import { sizeIfThere } from '../../files/file-size.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { ProgramEndedWithError, stoppedError } from '../../programs/program-failures.ts'
import { endedWith, lastWords, runProgram } from '../../programs/run-program.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { TRANSCRIPT_FILE } from '../speech/run-transcriber.ts'
import { logTranscriber } from '../speech/transcriber-log.ts'
import { lyricTimingCommand } from './addon-commands.ts'

export type LyricTimingJob = AddonPlace & {
  readonly ffmpeg: FfmpegPrograms
  readonly song: string
  readonly lines: readonly { readonly text: string }[]
  /** An empty folder. */
  readonly work: string
  readonly language?: string | undefined
  readonly signal: AbortSignal
}

/** What was heard of the voice alone, without the lyrics. It is missing when that hearing failed. */
export const LYRIC_TIMING_HEARD = 'heard.json'

const FFMPEG_TIMEOUT_MS = 5 * 60_000
const LYRIC_TIMING_TIMEOUT_MS = 30 * 60_000

/**
 * The keys are the stage names that the script prints. A stage that isn't listed leaves the status
 * as it was.
 */
const STAGES: ReadonlyMap<string, string> = new Map([
  ['separating', 'Lifting the voice out of the song'],
  ['aligning', 'Lining up the lyrics with the voice'],
  ['listening', "Listening for words the lyrics don't have"],
])

export function lyricTimingFolder(addons: AddonFolders | undefined): string | undefined {
  return addons?.folders[LYRIC_TIMING_ADDON]
}

/** Leaves the timed lyrics in the work folder, as the transcriber would. */
export async function timeLyricsWithAddon(job: LyricTimingJob): Promise<void> {
  const { ffmpeg, work, signal } = job
  const song = join(work, 'song.wav')
  const textFile = join(work, 'lyrics.txt')
  const out = join(work, TRANSCRIPT_FILE)
  // Whatever the song came as, the script gets stereo 16-bit samples at 44,100 a second. `-vn`
  // leaves out a picture, such as a cover. This must be finished before the script starts, since
  // the script reads the result.
  await runToEnd(
    'Getting the song ready for Lyric timing',
    ffmpeg.ffmpeg,
    argv`-y -v error ${mediaInput(job.song)} -vn -ac 2 -ar 44100 -c:a pcm_s16le ${song}`,
    { signal, timeoutMs: FFMPEG_TIMEOUT_MS },
  )
  // Every line ends with a line break, the last one too; no lines give an empty file.
  await writeFile(textFile, job.lines.map(({ text }) => `${text}\n`).join(''))
  // The job is spread first so that the converted `song` replaces the original path of the same
  // name.
  const { program, args, cwd, env } = await lyricTimingCommand({
    ...job,
    song,
    textFile,
    out,
    heard: join(work, LYRIC_TIMING_HEARD),
    ffmpegFolder: dirname(ffmpeg.ffmpeg),
  })
  const options = { cwd, env, signal, timeoutMs: LYRIC_TIMING_TIMEOUT_MS, onStdout: showStages }
  // The status is cleared however the run ends, also when it rejects; otherwise the last stage
  // would stay on show.
  const run = await runProgram(program, args, options).finally(() => showStepStatus(null))
  // A stop asked for by the caller is not a failure, so it leaves before anything is logged.
  if (run.stopped === 'abort') throw stoppedError()
  // A code of 0 with a missing or empty transcript goes on to the failure below.
  if (run.code === 0 && (await sizeIfThere(out))) return
  const how = run.stopped === 'timeout' ? 'its time running out' : endedWith(run.code, run.signal)
  // The program's own last words go to the log, while the error carries a general sentence.
  logTranscriber(`Lyric timing failed (it ended with ${how}): ${lastWords(run.stderr)}`)
  throw new ProgramEndedWithError(
    'Lyric timing stopped before it was done. Making this step again usually fixes it.',
    run,
  )
}

/**
 * One piece of output can hold several stages; they are shown in turn and the last one stays.
 * `"stage": "aligning"` shows 'Lining up the lyrics with the voice'.
 */
function showStages(output: Buffer): void {
  for (const [, stage = ''] of output.toString('utf8').matchAll(/"stage":\s*"(\w+)"/g)) {
    const line = STAGES.get(stage)
    if (line) showStepStatus(line)
  }
}
