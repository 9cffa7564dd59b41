import { readFile } from 'node:fs/promises'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { discard } from '../../files/move-and-remove.ts'
import { argv } from '../../programs/argv.ts'
import { FROM_THE_START } from '../../programs/edit-list.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { AT_MOST_LONGEST } from '../speech/sound-to-hear.ts'

/** Samples a second at which music is heard for its beat. */
export const HEARING_RATE = 22_050

const TIMEOUT_MS = 5 * 60_000

export type Hearing = {
  readonly ffmpeg: string
  readonly file: string
  /** Holds the decoded sound for a moment. */
  readonly scratchFile: string
  /** Only this stretch of it, in seconds. */
  readonly part?: { readonly start: number; readonly seconds: number }
  readonly signal: AbortSignal
  /** What a failure calls the work. */
  readonly what?: string
}

/** A file's sound as mono samples at `HEARING_RATE`. */
export async function heardSamples(hearing: Hearing): Promise<Float32Array> {
  const { ffmpeg, file, scratchFile, part, signal, what = "Hearing the music's beat" } = hearing
  const stretch = part ? argv`-ss ${part.start} -t ${part.seconds}` : []
  const args = argv`-y -v error ${stretch} ${mediaInput(file)} ${AT_MOST_LONGEST} -af ${`aresample=${FROM_THE_START}`} -ac 1
    -ar ${HEARING_RATE} -f f32le ${scratchFile}`
  try {
    await runToEnd(what, ffmpeg, args, { signal, timeoutMs: TIMEOUT_MS })
    return samplesOf(await readFile(scratchFile))
  } finally {
    await discard(scratchFile)
  }
}

/** Raw 32-bit floats as samples, without a trailing part of one. Copied, since the bytes may not be aligned. */
export function samplesOf(bytes: Uint8Array): Float32Array {
  const samples = new Float32Array(Math.floor(bytes.length / Float32Array.BYTES_PER_ELEMENT))
  new Uint8Array(samples.buffer).set(bytes.subarray(0, samples.byteLength))
  return samples
}
