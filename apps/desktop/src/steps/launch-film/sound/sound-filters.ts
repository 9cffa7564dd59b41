/*
 * Writes the FFmpeg filters for the two passes of the sound: the music bed, then the bed mixed
 * with the key taps. Filters work in the order written, so the fades after `adelay` count in film
 * time, not in track time.
 */
import type { TrackFit } from '@vellora/records/launch-film/sound/track-fit.ts'

export const SOUND_RATE = 48_000
export const CHANNELS = 2

const SAME_TEMPO = 1e-7

/** Cuts, stretches, shifts and fades a track to lie under the film. */
export function bedFilter({
  tempo,
  sourceStart,
  sourceSeconds,
  delay,
  fadeIn,
  fade,
  seconds,
}: TrackFit): string {
  return [
    `aformat=sample_fmts=fltp:sample_rates=${SOUND_RATE}:channel_layouts=stereo`,
    `atrim=start=${time(sourceStart)}:end=${time(sourceStart + sourceSeconds)}`,
    'asetpts=PTS-STARTPTS',
    ...(Math.abs(tempo - 1) >= SAME_TEMPO ? [`atempo=${tempo.toFixed(7)}`] : []),
    ...(delay > 0 ? [`adelay=${Math.round(delay * SOUND_RATE)}S:all=1`] : []),
    `afade=t=in:st=${time(delay)}:d=${time(fadeIn)}`,
    `afade=t=out:st=${time(fade.start)}:d=${time(fade.seconds)}:curve=qsin`,
    exactly(seconds),
  ].join(',')
}

/** Input 0 is the bed, whose level is set; input 1 the key taps, which keep theirs. */
export function mixFilter(mix: {
  readonly gainDb: number
  readonly limit: number
  readonly seconds: number
}): string {
  // `normalize=0` keeps `amix` from turning its inputs down, and `level=disabled` keeps the
  // limiter from raising the result again; either would upset the measured gain.
  const summed = [
    'amix=inputs=2:duration=longest:normalize=0',
    `alimiter=limit=${mix.limit.toFixed(4)}:level=disabled:latency=true:attack=2:release=60`,
    `aresample=${SOUND_RATE}`,
    exactly(mix.seconds),
  ]
  return `[0:a]volume=${mix.gainDb.toFixed(3)}dB[bed];[bed][1:a]${summed.join(',')}[a]`
}

/**
 * Padding lengthens a short sound and trimming shortens a long one, so both are needed.
 */
function exactly(seconds: number): string {
  return `apad=whole_dur=${time(seconds)},atrim=end=${time(seconds)}`
}

function time(seconds: number): string {
  return seconds.toFixed(6)
}
