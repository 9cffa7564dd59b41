import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { runTranscriber, type Transcription } from './run-transcriber.ts'
import { hearSong, songHearerIn, songHearerModels } from './song-hearer.ts'

/** Writes a song's transcript: with the song hearer where the transcriber is Vellora's own, else with the transcriber. */
export async function hearSinging(job: Transcription, ffmpeg: FfmpegPrograms): Promise<void> {
  const { program, file: song, transcriber, folder: work, signal } = job
  const hearer = program.own ? songHearerIn(program.folder) : undefined
  if (hearer === undefined) return runTranscriber(job)
  const { language } = transcriber
  try {
    await hearSong({ hearer, ffmpeg, song, work, models: songHearerModels(), language, signal })
  } finally {
    showStepStatus(null)
  }
}
