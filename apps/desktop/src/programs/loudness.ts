import { SILENCE_LUFS } from '@vellora/records/checks/video-facts.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { ProgramRunOptions } from './run-program.ts'
import { runToEnd } from './run-to-end.ts'

/** How loud a sound is as a whole, in LUFS, and at its highest, in dBFS; minus infinity is silence. */
export type LoudnessReading = { readonly lufs: number; readonly peak: number }

/**
 * For a sound that is held to a peak. By default FFmpeg leaves some noise to be made up by whoever plays the sound, and
 * it comes out with other peaks after every copy.
 */
export const STEADY_AAC = ['-c:a', 'aac', '-aac_pns', '0'] as const

export async function measureLoudness(
  ffmpeg: string,
  file: string,
  options: ProgramRunOptions,
): Promise<LoudnessReading> {
  const args = ['-nostats', ...mediaInput(file), '-vn', '-af', 'ebur128=peak=true', '-f', 'null', '-']
  const { stderr } = await runToEnd('Measuring the loudness', ffmpeg, args, options)
  return parseLoudness(stderr)
}

/**
 * FFmpeg's filters that bring a sound near a loudness, at 48 kHz. The first makes numbers that are none of a silence
 * under three seconds, and newer encoders refuse those. Since version 7 it also leaves a gap before its last three.
 */
export function loudnessFilters(lufs: number, truePeak: number, range: number): string {
  const normalised = `loudnorm=I=${lufs}:TP=${truePeak}:LRA=${range},aresample=48000`
  return `${normalised},asetpts=STARTPTS+N/SR/TB,aeval='if(isnan(val(ch)),0,val(ch))':c=same`
}

/** Reads the last summary in FFmpeg's output. */
export function parseLoudness(output: string): LoudnessReading {
  const start = output.lastIndexOf('Summary:')
  const summary = start < 0 ? '' : output.slice(start)
  const lufs = numberIn(summary, /I:\s+(-?[\d.]+) LUFS/)
  return {
    // For silence FFmpeg prints the floor of its scale.
    lufs: lufs > SILENCE_LUFS ? lufs : Number.NEGATIVE_INFINITY,
    peak: numberIn(summary, /Peak:\s+(-?[\d.]+) dBFS/),
  }
}

function numberIn(text: string, pattern: RegExp): number {
  return Number(pattern.exec(text)?.[1] ?? Number.NEGATIVE_INFINITY)
}
