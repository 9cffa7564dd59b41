/*
 * Turns a song, or speech, into a transcript with two programs. FFmpeg writes the sound as raw
 * samples into the work folder, then the hearer's script reads them and puts the transcript beside
 * them. The script may have to download its model first, so its error output is read for progress
 * while it runs, and for the reason of a failed download once it has ended.
 */
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { SONG_HEARER_KIT } from '../../first-use/script-kits.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { ProgramEndedWithError } from '../../programs/program-failures.ts'
import { endedWith, lastWords } from '../../programs/run-program.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { ownScriptIn, scriptDownloadFailure, scriptProgress } from './own-scripts.ts'
import { TRANSCRIBE_TIMEOUT_MS, TRANSCRIPT_FILE } from './run-transcriber.ts'
import { SOUND_TO_HEAR } from './sound-to-hear.ts'
import { transcriberHome } from './transcriber.ts'
import { startOwn, transcriberEnvironment } from './transcriber-environment.ts'
import { logTranscriber } from './transcriber-log.ts'

export type SongToHear = {
  /** The song hearer's script. */
  readonly hearer: string
  readonly ffmpeg: FfmpegPrograms
  /** Any sound or video file. */
  readonly song: string
  /**
   * Gets both the samples and the transcript.
   */
  readonly work: string
  readonly models: string
  readonly language?: string | undefined
  /** Speech in place of singing. The hearer is told so only together with a language. */
  readonly speech?: boolean
  readonly signal: AbortSignal
}

/**
 * For FFmpeg alone. The hearing after it has its own, longer limit.
 */
const FFMPEG_TIMEOUT_MS = 5 * 60_000

/**
 * Gives `undefined` when the script is not there or its model's kit has problems, so callers can
 * go without it.
 */
export function songHearerIn(transcriberFolder: string): string | undefined {
  return ownScriptIn(transcriberFolder, 'hear-song', SONG_HEARER_KIT)
}

export function songHearerModels(): string {
  return join(transcriberHome(), 'song-hearer')
}

/** Leaves a transcript in the work folder. The caller clears the status line. */
export async function hearSong(job: SongToHear): Promise<void> {
  const { hearer, ffmpeg, song, work, models, language, speech = false, signal } = job
  // Raw samples have no header, so the hearer has to expect mono at 16 000 samples of 4 bytes a
  // second. The longest sound, 4 hours, takes about 922 MB.
  const samples = join(work, 'song.f32')
  await runToEnd(
    'Getting the song ready to hear',
    ffmpeg.ffmpeg,
    argv`-y -v error ${mediaInput(song)} ${SOUND_TO_HEAR} -f f32le ${samples}`,
    { signal, timeoutMs: FFMPEG_TIMEOUT_MS },
  )
  // The script takes these by position: 'en' with speech gives ['en', 'speech'], and no language
  // gives nothing, even for speech.
  const how = language === undefined ? [] : [language, ...(speech ? ['speech'] : [])]
  const run = await startOwn(
    'The song hearer',
    [hearer, samples, join(work, TRANSCRIPT_FILE), models, ...how],
    {
      env: transcriberEnvironment(),
      signal,
      timeoutMs: TRANSCRIBE_TIMEOUT_MS,
      // A piece that does not end with a progress line leaves the status as it is.
      onStderr(piece) {
        const percent = scriptProgress(piece)?.percent
        if (percent === undefined) return
        showStepStatus(
          speech
            ? `Getting Vellora's speech hearer ready (${percent}%)`
            : `Getting Vellora's song hearer ready (${percent}%)`,
        )
      },
    },
  )
  if (run.code === 0) return
  logTranscriber(
    `The song hearer failed (it ended with ${endedWith(run.code, run.signal)}): ${lastWords(run.stderr)}`,
  )
  // A failed download comes first, as its message says more and it knows whether trying again can
  // help.
  throw (
    scriptDownloadFailure(run.stderr) ??
    new ProgramEndedWithError(
      speech
        ? 'Vellora stopped hearing the speech before it was done. Making this step again usually fixes it.'
        : 'Vellora stopped hearing the song before it was done. Making this step again usually fixes it.',
      run,
    )
  )
}
