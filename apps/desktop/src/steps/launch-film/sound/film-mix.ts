/*
 * Fits a track to the film, mixes the key taps over it and puts the result under the picture,
 * whose video stream is copied as it is. The data moves through files: the fitted bed, the raw tap
 * layer, the mix, then an encoded film beside the output. An inner loop corrects the gain towards
 * the wanted loudness, and an outer loop repeats it under a lower limit while the encoded peak is
 * too high. The output path is touched only when the new film is complete.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { KeyTap } from '@vellora/records/launch-film/sound/key-taps.ts'
import type { TrackFit } from '@vellora/records/launch-film/sound/track-fit.ts'
import { moveOver } from '../../../files/move-and-remove.ts'
import { inScratchFolder } from '../../../files/work-folders.ts'
import type { MusicTrack } from '../../../library-cache/library-cache.ts'
import { argv } from '../../../programs/argv.ts'
import { leaveOutEditList } from '../../../programs/edit-list.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { type LoudnessReading, measureLoudness, STEADY_AAC } from '../../../programs/loudness.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import type { LoudnessTarget } from '../../music/loudness-pass.ts'
import { keyTapSamples, layKeyTaps } from './key-tap-layer.ts'
import { bedFilter, CHANNELS, mixFilter, SOUND_RATE } from './sound-filters.ts'
import { FFMPEG_TIMEOUT_MS, soundFailure } from './track-hearing.ts'

const LOUDNESS_WITHIN = 0.3
const LOUDNESS_ROUNDS = 3
/** Encoding lifts peaks, by how much depends on the sound: one that is lifted too high is mixed again, lower. */
const LIMITER_HEADROOM_DB = 1
const PEAK_MARGIN_DB = 0.1
const PEAK_TRIES = 3
const AAC_BITRATE = '192k'

type FilmMix = LoudnessTarget & {
  readonly ffmpeg: FfmpegPrograms
  readonly picture: string
  readonly output: string
  readonly track: MusicTrack
  readonly fit: TrackFit
  readonly taps: readonly KeyTap[]
  readonly signal: AbortSignal
}

/** Puts the track and the key taps under the picture, and resolves to how loud the film is. */
export function mixFilm(film: FilmMix): Promise<LoudnessReading> {
  const { ffmpeg, picture, output, track, fit, taps, loudness, maxTruePeak, signal } = film
  const { seconds } = fit
  const options = { signal, timeoutMs: FFMPEG_TIMEOUT_MS }
  const run = (what: string, args: readonly string[]) =>
    runToEnd(what, ffmpeg.ffmpeg, argv`-y -loglevel error ${args}`, options)
  const measure = (file: string) => measureLoudness(ffmpeg.ffmpeg, file, options)

  return inScratchFolder('vellora-launch-sound-', async work => {
    const bed = join(work, 'bed.wav')
    await run(
      'Fitting the music to the film',
      argv`${mediaInput(track.file)} -vn -af ${bedFilter(fit)} -c:a pcm_f32le ${bed}`,
    )
    // The first gain looks at the bed alone: at -20 LUFS with a target of -14 it is +6 dB. A gain
    // that is not finite is taken as silence, which no gain could lift.
    let gainDb = loudness - (await measure(bed)).lufs
    if (!Number.isFinite(gainDb)) {
      throw soundFailure(`The part of ${track.name} that plays under the film is silent.`)
    }

    const layer = join(work, 'taps.f32')
    // The layer has no header, so the mix command below must state its format, rate and channels.
    await writeFile(layer, layKeyTaps({ taps, samples: await keyTapSamples(ffmpeg, work, signal), seconds }))

    const mix = join(work, 'mix.wav')
    /** Mixes until the whole is as loud as it should be. A later mix begins with the gain that this one ended with. */
    const mixUnderPeak = async (maxPeak: number) => {
      // The limiter takes a linear level, not decibels: -2 dB becomes 10 ** (-2 / 20), about
      // 0.794.
      const limit = 10 ** (maxPeak / 20)
      for (let round = 0; round < LOUDNESS_ROUNDS; round++) {
        await run(
          'Mixing the music and the key taps',
          argv`${mediaInput(bed)} -f f32le -ar ${SOUND_RATE} -ac ${CHANNELS} -i ${layer}
            -filter_complex ${mixFilter({ gainDb, limit, seconds })} -map [a] -c:a pcm_f32le ${mix}`,
        )
        // Taps and limiter change the loudness, so the gain found for the bed can miss. What is
        // missing in dB is added for the next round.
        const missing = loudness - (await measure(mix)).lufs
        if (!Number.isFinite(missing) || Math.abs(missing) <= LOUDNESS_WITHIN) return
        gainDb += missing
      }
    }

    const partial = `${output}.part.mp4`
    for (let tries = 1, headroom = LIMITER_HEADROOM_DB; ; tries++) {
      await mixUnderPeak(maxTruePeak - headroom)
      await run(
        'Putting the sound under the film',
        argv`${mediaInput(picture)} ${mediaInput(mix)} -map 0:v:0 -map 1:a:0 -c:v copy ${STEADY_AAC} -ac ${CHANNELS} -b:a ${AAC_BITRATE}
          -movflags +faststart ${partial}`,
      )
      const over = (await measure(partial)).peak - maxTruePeak
      // The negated test also ends the loop when the peak is not a number. The third try is kept
      // whatever its peak.
      if (!(over > -PEAK_MARGIN_DB) || tries === PEAK_TRIES) break
      // Aims 0.2 dB below the allowed peak. With -1 allowed and -0.6 measured, `over` is 0.4 and
      // the headroom grows from 1 to 1.6, so the limit falls from -2 to -2.6 dB.
      headroom += over + 2 * PEAK_MARGIN_DB
    }
    await leaveOutEditList(ffmpeg.ffmpeg, partial, options)
    await moveOver(partial, output)
    return measure(output)
  })
}
