/*
 * Makes the key tap sounds and lays them along the film. `keyTapSamples` lets FFmpeg synthesise
 * them as raw floats and brings each to a peak of 1; `layKeyTaps` then adds one copy per tap,
 * levels the whole layer and doubles it to stereo. A tap's `sample` is an index into the list from
 * `keyTapSamples`, so the order of `TAPS` matters.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { KeyTap } from '@vellora/records/launch-film/sound/key-taps.ts'
import { LAUNCH_FILM_SOUND } from '@vellora/records/launch-film/sound/sound-numbers.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { samplesOf } from '../../music/heard-samples.ts'
import { CHANNELS, SOUND_RATE } from './sound-filters.ts'
import { FFMPEG_TIMEOUT_MS } from './track-hearing.ts'

export const KEY_TAPS_LICENCE =
  "Made by Vellora with FFmpeg's own sound sources: no recording is used, so no licence applies."

const TAP_LENGTH_SECONDS = 0.09

/** How fast the hiss dies, and the tick's and the thud's pitch in Hz. */
const TAPS = [
  { hiss: 520, tick: 1650, thud: 240 },
  { hiss: 640, tick: 1420, thud: 205 },
]

type TapLayer = {
  readonly taps: readonly KeyTap[]
  readonly samples: readonly Float32Array[]
  readonly seconds: number
}

/** The two tap sounds, mono and at full level. */
export async function keyTapSamples(
  { ffmpeg }: FfmpegPrograms,
  folder: string,
  signal: AbortSignal,
): Promise<readonly Float32Array[]> {
  const samples: Float32Array[] = []
  for (const [place, { hiss, tick, thud }] of TAPS.entries()) {
    const file = join(folder, `tap-${place}.f32`)
    // The rise over the first millisecond keeps the start from clicking. It scales noise, tick and
    // thud, which die away at different speeds.
    const wave = `min(1,t/0.0010)*(0.5*(random(0)*2-1)*exp(-t*${hiss})+0.7*sin(2*PI*${tick}*t)*exp(-t*260)+0.5*sin(2*PI*${thud}*t)*exp(-t*95))`
    const source = `aevalsrc=exprs='${wave}':s=${SOUND_RATE}:d=${TAP_LENGTH_SECONDS},lowpass=f=6500`
    const args = argv`-y -v error -f lavfi -i ${source} -f f32le -ac 1 -ar ${SOUND_RATE} ${file}`
    await runToEnd('Making the key taps', ffmpeg, args, { signal, timeoutMs: FFMPEG_TIMEOUT_MS })
    const sample = samplesOf(await readFile(file))
    if (!(peakOf(sample) > 0)) throw new Error('Making the key taps failed: FFmpeg made a silent sound.')
    samples.push(withPeak(sample, 1))
  }
  return samples
}

/** All taps of a film as interleaved stereo samples. */
export function layKeyTaps({ taps, samples, seconds }: TapLayer): Float32Array {
  const mono = new Float32Array(Math.round(seconds * SOUND_RATE))
  for (const { time, sample, gain } of taps) {
    // An index without a sound adds nothing.
    const sound = samples[sample] ?? []
    const from = Math.round(time * SOUND_RATE)
    // `subarray` is a view, so writing to it changes `mono`. It stops at the end of the layer,
    // which cuts off a late tap, and adding to what is there lets overlapping taps both sound.
    const stretch = mono.subarray(from, from + sound.length)
    stretch.set(stretch.map((level, at) => level + gain * (sound[at] ?? 0)))
  }
  // Levelling comes after the sum, so the gains only set how loud the taps are against each other.
  const levelled = withPeak(mono, LAUNCH_FILM_SOUND.tap.layerPeak)
  // Samples 0 and 1 both take mono sample 0, samples 2 and 3 take mono sample 1.
  return new Float32Array(mono.length * CHANNELS).map((_, at) => levelled[Math.floor(at / CHANNELS)] ?? 0)
}

function withPeak(samples: Float32Array, peak: number): Float32Array {
  const loudest = peakOf(samples)
  // Silence is returned as it is, since scaling it would divide by zero.
  return loudest > 0 ? samples.map(level => (level * peak) / loudest) : samples
}

function peakOf(samples: Float32Array): number {
  return samples.reduce((peak, level) => Math.max(peak, Math.abs(level)), 0)
}
