/*
 * Measures a sound or a picture with one FFmpeg run each. Both functions probe the file first and
 * return a plain string when the stream they need is missing. Otherwise they hand FFmpeg's printed
 * output and the probed length to a reader. Errors are not caught here but left to the calling
 * step.
 */
import {
  type PictureMeasure,
  pictureMeasureArguments,
  readPictureMeasure,
  readSoundMeasure,
  type SoundKind,
  type SoundMeasure,
  soundMeasureArguments,
} from '@vellora/records/checks/code-measures.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

const MEASURE_TIMEOUT_MS = 5 * 60_000

/**
 * The string is taken out before `fps` is joined on, so callers must rule out `noPicture` before
 * they read the cuts or the rate.
 */
export type MeasuredPicture = 'noPicture' | (Exclude<PictureMeasure, 'noPicture'> & { readonly fps: number })

/** Finds a sound's silences and clipped stretches in one pass. */
export async function measureSound(
  { ffmpeg, ffprobe }: FfmpegPrograms,
  file: string,
  kind: SoundKind,
  signal: AbortSignal,
): Promise<SoundMeasure> {
  const { audio } = await probeMedia(ffprobe, file, { signal })
  if (!audio) return 'noSound'
  // The five minutes limit the FFmpeg run alone; the probe above is given only the signal.
  const options = { signal, timeoutMs: MEASURE_TIMEOUT_MS }
  const { stdout } = await runToEnd('Measuring the sound', ffmpeg, soundMeasureArguments(file, kind), options)
  return readSoundMeasure(stdout.toString('utf8'), audio.seconds)
}

/** Finds a video's black, frozen and blurred stretches and its cuts in one pass. */
export async function measurePicture(
  { ffmpeg, ffprobe }: FfmpegPrograms,
  file: string,
  signal: AbortSignal,
): Promise<MeasuredPicture> {
  const { video } = await probeMedia(ffprobe, file, { signal })
  if (!video) return 'noPicture'
  const options = { signal, timeoutMs: MEASURE_TIMEOUT_MS }
  const { stdout } = await runToEnd('Measuring the picture', ffmpeg, pictureMeasureArguments(file), options)
  // The rate comes from the probe and travels with the cuts, because `judgeCuts` needs both.
  return { ...readPictureMeasure(stdout.toString('utf8'), video.seconds), fps: video.fps }
}
