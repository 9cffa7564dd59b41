import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { pulseSource } from './made-sounds.ts'

const TIMEOUT_MS = 5 * 60_000

/** Writes Vellora's own beat, for a Post that gets no track. */
export async function makeOwnBeat(
  { ffmpeg }: FfmpegPrograms,
  { bpm, seconds, output }: { readonly bpm: number; readonly seconds: number; readonly output: string },
  signal: AbortSignal,
): Promise<void> {
  const args = argv`-y -v error -f lavfi -i ${pulseSource(bpm, seconds)} -af afade=t=in:d=0.02 -ac 2 ${output}`
  await runToEnd("Making Vellora's own beat", ffmpeg, args, { signal, timeoutMs: TIMEOUT_MS })
}
