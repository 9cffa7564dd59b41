import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { findFfmpeg } from '../../../programs/find-ffmpeg.ts'
import { transcriberProgram } from '../../speech/transcriber.ts'
import { asNotTakenIn, chosenFile, pictureOf, probeVideo, refuseHalf } from './chosen-video.ts'

/** Why a video cannot be taken in. In doubt it is not refused: the step meets the file again. */
export async function refuseUploadedVideo(
  source: string,
  signal: AbortSignal,
  path = process.env.PATH,
): Promise<string | undefined> {
  try {
    const { name } = await chosenFile(source)
    const { ffprobe } = findFfmpeg(path)
    const facts = await asNotTakenIn(name, signal, probeVideo(ffprobe, source, signal))
    pictureOf(name, facts)
    await refuseHalf(ffprobe, { name, source }, signal)
    if (!facts.audio || hasTranscriber()) return undefined
    return `${name} has sound, and this computer can't hear it: Vellora's built-in transcriber is missing from it. Choose a video without sound, or install Vellora again to get the transcriber back.`
  } catch (error) {
    return error instanceof PermanentStepFailure ? error.message : undefined
  }
}

function hasTranscriber(): boolean {
  try {
    transcriberProgram()
    return true
  } catch {
    return false
  }
}
