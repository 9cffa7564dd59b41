/*
 * Runs FFmpeg's `ebur128` filter over a song and boils its log down to one loudness for each
 * second.
 */
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { argv } from '../../../programs/argv.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'

const SILENT_LUFS = -70
const TIMEOUT_MS = 20 * 60_000
const SHORT_TERM = /\bt:\s*([\d.]+).*\bS:\s*(-?[\d.]+)?/g

/** A song's short-term loudness in LUFS, one number for each second. */
export async function loudnessEachSecond(
  ffmpeg: string,
  song: string,
  signal: AbortSignal,
): Promise<readonly number[]> {
  let log = ''
  await runToEnd(
    "Measuring the song's loudness",
    ffmpeg,
    argv`-nostats ${mediaInput(song)} -vn -af ebur128 -f null -`,
    {
      signal,
      timeoutMs: TIMEOUT_MS,
      onStderr: text => {
        log += text
      },
    },
  )
  return shortTermEachSecond(log)
}

export function shortTermEachSecond(ebur128Lines: string): readonly number[] {
  const each: number[] = []
  // The first reading within a second counts and later ones are ignored. Seconds without a reading
  // become -70: readings at 0.4, 0.5 and 2.1 give the first level, -70, then the third.
  for (const [, time, level] of ebur128Lines.matchAll(SHORT_TERM)) {
    const second = Math.floor(Number(time))
    while (each.length < second) each.push(SILENT_LUFS)
    if (each.length === second) each.push(Math.max(SILENT_LUFS, Number(level ?? SILENT_LUFS)))
  }
  return each
}
