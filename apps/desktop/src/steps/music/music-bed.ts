import { readFile, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { inScratchFolder } from '../../files/work-folders.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { ProgramEndedWithError } from '../../programs/program-failures.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { samplesOf } from './heard-samples.ts'

const SAMPLE_RATE = 44_100
const CHANNELS = 2
const CROSSFADE_SECONDS = 0.5
const CROSSFADE_AT_MOST_OF_TRACK = 1 / 4
const FADE_IN_SECONDS = 1.5
const FADE_OUT_SECONDS = 1.2
const PEAK_LIMIT = 0.9
const TIMEOUT_MS = 5 * 60_000
const MAKING = 'Making the music bed'

export type BedJob = {
  readonly ffmpeg: FfmpegPrograms
  readonly track: string
  readonly seconds: number
  readonly output: string
  readonly signal: AbortSignal
}

/** Makes music of exactly this length from a track: repeated if it is too short, faded in and out, and limited. */
export function makeBed({ ffmpeg: { ffmpeg }, track, seconds, output, signal }: BedJob): Promise<void> {
  const frames = Math.round(seconds * SAMPLE_RATE)
  const run = (args: readonly string[]) =>
    runToEnd(MAKING, ffmpeg, argv`-y -loglevel error ${args}`, { signal, timeoutMs: TIMEOUT_MS })
  const stereo = argv`-ac ${CHANNELS} -ar ${SAMPLE_RATE}`

  return inScratchFolder('vellora-bed-', async scratch => {
    const decoded = join(scratch, 'track.pcm')
    const needed = (frames / SAMPLE_RATE + 0.001).toFixed(3)
    await run(argv`${mediaInput(track)} -t ${needed} -vn ${stereo} -f f32le ${decoded}`)
    const samples = samplesOf(await readFile(decoded))
    if (samples.length < CHANNELS) {
      const message = sentence('Making the music failed: {file} has no sound.', { file: basename(track) })
      throw new ProgramEndedWithError(message, { code: 1, signal: null })
    }

    const bed = join(scratch, 'bed.pcm')
    await writeFile(bed, repeatWithCrossfades(samples, frames))
    await run(
      argv`-f f32le -ar ${SAMPLE_RATE} -ac ${CHANNELS} -i ${bed} ${stereo} -af ${bedFilter(seconds)} ${output}`,
    )
  })
}

/** Stretches interleaved stereo samples to so many frames; at each seam the track's end fades into its start. */
export function repeatWithCrossfades(track: Float32Array, frames: number): Float32Array {
  const have = Math.floor(track.length / CHANNELS)
  if (have >= frames) return track.slice(0, frames * CHANNELS)
  const fade = Math.min(CROSSFADE_SECONDS * SAMPLE_RATE, Math.floor(have * CROSSFADE_AT_MOST_OF_TRACK))
  const period = have - fade

  const repeat = track.slice(0, period * CHANNELS)
  for (let sample = 0; sample < fade * CHANNELS; sample++) {
    const angle = ((Math.PI / 2) * Math.floor(sample / CHANNELS)) / fade
    const [ending, starting] = [track[repeat.length + sample] ?? 0, track[sample] ?? 0]
    repeat[sample] = ending * Math.cos(angle) + starting * Math.sin(angle)
  }

  const bed = new Float32Array(frames * CHANNELS)
  bed.set(track.subarray(0, repeat.length))
  for (let at = repeat.length; at < bed.length; at += repeat.length) {
    bed.set(repeat.subarray(0, bed.length - at), at)
  }
  return bed
}

/** The level of a file's loudest sample in dB; minus infinity when it has no sound at all. */
export async function loudestDb(ffmpeg: FfmpegPrograms, file: string, signal: AbortSignal): Promise<number> {
  const args = argv`-nostats ${mediaInput(file)} -vn -af volumedetect -f null -`
  const options = { signal, timeoutMs: TIMEOUT_MS }
  const { stderr } = await runToEnd('Hearing how loud the music is', ffmpeg.ffmpeg, args, options)
  return Number(/max_volume:\s*(-?[\d.]+) dB/.exec(stderr)?.[1] ?? Number.NEGATIVE_INFINITY)
}

function bedFilter(seconds: number): string {
  const fadeOut = Math.max(seconds - FADE_OUT_SECONDS, 0).toFixed(2)
  return [
    `afade=t=in:d=${FADE_IN_SECONDS}`,
    `afade=t=out:st=${fadeOut}:d=${FADE_OUT_SECONDS}`,
    `alimiter=limit=${PEAK_LIMIT}:level=disabled:latency=true`,
  ].join(',')
}
