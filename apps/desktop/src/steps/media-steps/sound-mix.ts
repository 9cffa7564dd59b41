/*
 * Puts sound under a picture in one FFmpeg run, then hands the file to `hitLoudness` to bring it
 * to its final level. Each exported mix supplies a filter graph, and a shared runner adds the
 * inputs, the encoding and the progress. The picture is input 0 and the sounds follow in their
 * listed order, so the numbers in a graph depend on that order. A voice over music needs a step
 * before this: a bed file, levelled from the measured voice or silent if there is no music.
 */
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { toDecimals } from '@vellora/records/core/rounding.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { argv } from '../../programs/argv.ts'
import { ffmpegProgress } from '../../programs/ffmpeg-progress.ts'
import { type LoudnessReading, loudnessFilters, measureLoudness } from '../../programs/loudness.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { hitLoudness, type LoudnessJob, MIX_ENCODING, paddedTo } from './hit-loudness.ts'

/**
 * Distance below the measured voice: a voice at -18 LUFS gives a bed at -33, before any ducking.
 */
const MUSIC_UNDER_VOICE_LU = 15
/** For music that does not dip: as quiet as the other is while the voice speaks. */
const EVEN_MUSIC_UNDER_VOICE_LU = 20
/**
 * A floor for the bed. A voice at -40 LUFS would ask for -55, and the bed is set to -50 instead.
 */
const QUIETEST_BED_LUFS = -50
/**
 * Used when the voice gives no finite reading, as silence does. The bed then goes to -38, or to
 * -43 for even music.
 */
const UNMEASURED_VOICE_LUFS = -23
const FADE_OUT_SECONDS = 1.2
/**
 * The threshold is an amplitude, about -30 dB. Attack and release are in milliseconds, so the
 * music drops quickly when the voice starts and comes back over more than a second.
 */
const DUCK = 'threshold=0.03:ratio=3:attack=120:release=1200'
/**
 * The graphs use this peak, not the job's own `maxTruePeak`, which goes on to `hitLoudness` with
 * the rest of the job.
 */
const MIX_TRUE_PEAK = -1.5
const MIX_LOUDNESS_RANGE = 11
const BURNED_MOST_BITS_PER_SECOND = 10_000_000
/**
 * Given to each FFmpeg run anew, so a mix of several runs can take longer in all.
 */
const TIMEOUT_MS = 10 * 60_000
/**
 * Brings each sound to one layout and rate before sounds are combined.
 */
const MONO = 'aformat=channel_layouts=mono:sample_rates=48000'
const COPIED_PICTURE = argv`-map 0:v -map [a] -c:v copy`

type MixJob = LoudnessJob & {
  /** The drawn video. */
  readonly picture: string
  readonly progress?: ((progress: StepProgress) => void) | undefined
  readonly signal: AbortSignal
}

export type SoundMixJob = MixJob & {
  /** A sound, or a video whose sound is the voice. */
  readonly voice: string
  readonly music?: string | undefined
  /** Whether the music stays as quiet as it is from start to end. */
  readonly evenMusic?: boolean | undefined
  /**
   * The folder where the bed is written. It is not removed here.
   */
  readonly work: string
  /** A video filter that draws words into the picture in the same pass. */
  readonly burn?: { readonly filter: string; readonly maxBitsPerSecond?: number | undefined } | undefined
}

/**
 * A graph numbers its inputs by place: the picture is 0 and the first of `sounds` is 1.
 */
type Mix = {
  readonly label: string
  /** The inputs after the picture. */
  readonly sounds: readonly string[]
  /** Ends in the label "[a]". */
  readonly graph: string
  /**
   * Left out, the picture is copied. A graph that filters the picture has to pass its own, since a
   * filtered stream cannot be copied.
   */
  readonly pictureArgs?: readonly string[]
  readonly lastArgs?: readonly string[]
}

/** Puts a voice under a picture, over music that ducks while the voice speaks or is quiet all through. */
export async function mixSound(job: SoundMixJob): Promise<LoudnessReading> {
  const { voice, evenMusic, burn } = job
  // There is a bed even without music, a silent one, so the bed is input 1 and the voice input 2
  // in each case.
  const bed = await bedUnderVoice(job)
  // A filter's output can be used once, so the voice is split: one copy is heard and the other
  // steers the compressor. That key is padded with silence, since the compressor would otherwise
  // stop with the voice and cut off the music after it.
  const ducked = [
    `[2:a]${MONO},asplit[voice][k]`,
    '[k]apad[key]',
    `[1:a]${MONO},volume=1.0[bed]`,
    `[bed][key]sidechaincompress=${DUCK}:makeup=1[music]`,
  ]
  // `normalize=0` keeps amix from turning both sounds down, which would undo the level set for the
  // bed. `duration=longest` lets the bed play on after the voice. A burn ends in "[v]", the label
  // that `burnedPicture` maps.
  const graph = [
    ...(burn ? [`[0:v]${burn.filter}[v]`] : []),
    ...(evenMusic ? [`[2:a]${MONO}[voice]`, `[1:a]${MONO}[music]`] : ducked),
    `[voice][music]amix=inputs=2:duration=longest:normalize=0,${normalised(job)}`,
  ].join(';')
  return mix(job, {
    label: burn
      ? 'Mixing the voice and the music, and burning in the words'
      : 'Mixing the voice and the music',
    sounds: [bed, voice],
    graph,
    pictureArgs: burn ? burnedPicture(burn.maxBitsPerSecond) : COPIED_PICTURE,
  })
}

/**
 * The fade-out is placed by the length of the picture, not of the music. Unlike the bed under a
 * voice, music that is too short is not repeated.
 */
export function mixMusicOnly(job: MixJob & { readonly music: string }): Promise<LoudnessReading> {
  const { music, seconds } = job
  return mix(job, {
    label: 'Putting the music under the picture',
    sounds: [music],
    graph: `[1:a]atrim=0:${seconds.toFixed(3)},${MONO},afade=t=in:d=0.02,${fadeOut(seconds)},${normalised(job)}`,
    lastArgs: ['-shortest'],
  })
}

/**
 * Without a bed the voice is input 1 here, not 2 as in `mixSound`.
 */
export function mixVoiceOnly(job: MixJob & { readonly voice: string }): Promise<LoudnessReading> {
  return mix(job, {
    label: "Setting the voice's loudness",
    sounds: [job.voice],
    graph: `[1:a]${MONO}[voice];[voice]amix=inputs=1:duration=first:normalize=0,${normalised(job)}`,
  })
}

async function mix(
  job: MixJob,
  { label, sounds, graph, pictureArgs = COPIED_PICTURE, lastArgs = [] }: Mix,
): Promise<LoudnessReading> {
  const { ffmpeg, picture, seconds, output, signal } = job
  const options = { signal, timeoutMs: TIMEOUT_MS }
  const inputs = [picture, ...sounds].flatMap(mediaInput)
  const args = argv`-y -loglevel error ${inputs} -filter_complex ${graph} ${pictureArgs} ${MIX_ENCODING} ${lastArgs}
    -movflags +faststart ${output}`
  await runToEnd(label, ffmpeg.ffmpeg, args, {
    ...options,
    progress: ffmpegProgress(job.progress, seconds, label),
  })
  // Awaited before the loudness passes, which go on with the same output file, so the callback
  // sees the mix as it first came out.
  await job.passed?.('the mix', output)
  return hitLoudness(job, options)
}

/** Writes the music at its level under the voice, or silence, as long as the picture. Resolves to the file. */
async function bedUnderVoice(job: SoundMixJob): Promise<string> {
  const { voice, music, evenMusic, seconds, work, signal } = job
  const { ffmpeg } = job.ffmpeg
  const options = { signal, timeoutMs: TIMEOUT_MS }
  const bed = join(work, 'bed.wav')
  const length = seconds.toFixed(2)
  if (music === undefined) {
    const args = argv`-y -loglevel error -f lavfi -i anullsrc=channel_layout=stereo:sample_rate=48000 -t ${length} ${bed}`
    await runToEnd('Laying a silent bed under the narration', ffmpeg, args, options)
  } else {
    const { lufs } = await measureLoudness(ffmpeg, voice, options)
    const voiceLufs = Number.isFinite(lufs) ? lufs : UNMEASURED_VOICE_LUFS
    const under = evenMusic ? EVEN_MUSIC_UNDER_VOICE_LU : MUSIC_UNDER_VOICE_LU
    // With a voice at -20 LUFS, ducked music is set to -35 and even music to -40.
    const level = Math.max(voiceLufs - under, QUIETEST_BED_LUFS)
    // The fades come after the levelling, which could otherwise raise the quiet ends again.
    const filter = [
      'aformat=channel_layouts=stereo:sample_rates=48000',
      loudnessFilters(toDecimals(level, 1), -9, 7),
      'afade=t=in:d=1.5',
      fadeOut(seconds),
    ].join(',')
    // The endless loop has to stand before the input it applies to. `-t` is what ends the file, so
    // short music fills the picture and long music is cut.
    const args = argv`-y -loglevel error -stream_loop -1 ${mediaInput(music)} -t ${length} -af ${filter} ${bed}`
    await runToEnd('Levelling the music under the narration', ffmpeg, args, options)
  }
  await job.passed?.('the music bed', bed)
  return bed
}

function fadeOut(seconds: number): string {
  // A 30 s video starts to fade at 28.80. One shorter than 1.2 s starts at 0.00 and ends before
  // the fade is complete.
  return `afade=t=out:st=${Math.max(seconds - FADE_OUT_SECONDS, 0).toFixed(2)}:d=${FADE_OUT_SECONDS}`
}

function normalised({ loudness, seconds }: MixJob): string {
  // Ends in "[a]", the label that the picture arguments map.
  return `${loudnessFilters(loudness, MIX_TRUE_PEAK, MIX_LOUDNESS_RANGE)},${paddedTo(seconds)}[a]`
}

function burnedPicture(ceiling = BURNED_MOST_BITS_PER_SECOND): readonly string[] {
  // A caller can lower the ceiling but not raise it: 4,567,890 becomes "4567k", and 12,000,000
  // becomes "10000k". The quality setting decides the size below that rate, and the buffer equals
  // one second at it.
  const rate = `${Math.floor(Math.min(ceiling, BURNED_MOST_BITS_PER_SECOND) / 1000)}k`
  return argv`-map [v] -map [a] -c:v libx264 -crf 20 -maxrate ${rate} -bufsize ${rate} -preset medium -pix_fmt yuv420p`
}
