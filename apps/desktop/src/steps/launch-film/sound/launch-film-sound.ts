/*
 * Gives a drawn launch film its sound and records what lies under it. The length is measured on
 * the picture, the first track that fits the plan at that length is taken, and `mixFilm` writes
 * the video. The licence record is written before the mix and the sound record after it, because
 * the latter holds the loudness of the finished film. A failure on the way therefore leaves no new
 * sound record, though a licence record may already be there.
 */
import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { basename, join, parse } from 'node:path'
import { textStart } from '@vellora/records/core/cut-text.ts'
import { isPositive, valueRead } from '@vellora/records/core/parsed.ts'
import { roundTo2, toDecimals } from '@vellora/records/core/rounding.ts'
import { LAUNCH_FILM_LOUDNESS } from '@vellora/records/launch-film/launch-film.ts'
import { keyTaps } from '@vellora/records/launch-film/sound/key-taps.ts'
import type { FilmClock } from '@vellora/records/launch-film/sound/sound-numbers.ts'
import type { LaunchFilmSoundPlan } from '@vellora/records/launch-film/sound/sound-plan.ts'
import { fitTrackToFilm, snapSceneStarts } from '@vellora/records/launch-film/sound/track-fit.ts'
import type { MusicTrack } from '../../../library-cache/library-cache.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import type { LoudnessTarget } from '../../music/loudness-pass.ts'
import { mixFilm } from './film-mix.ts'
import { KEY_TAPS_LICENCE } from './key-tap-layer.ts'
import { soundNote, trackNote } from './sound-notes.ts'
import { FFMPEG_TIMEOUT_MS, firstFittingTrack, soundFailure, tracksToTry } from './track-hearing.ts'
import { findLicence } from './track-licence.ts'

export const LAUNCH_FILM_SOUND_FILES = {
  video: 'final.mp4',
  sound: 'sound.json',
  licence: 'music-licence.json',
} as const

const LICENCE_LINE_CHARS = 160

/**
 * The loudness target may be left out, in whole or in part; each missing number falls back to the
 * launch film's own.
 */
export type SoundJob = Partial<LoudnessTarget> &
  Pick<StepContext, 'signal' | 'recordNote' | 'recordAssets'> & {
    readonly ffmpeg: FfmpegPrograms
    /** The drawn film. Any sound that it has is replaced. */
    readonly picture: string
    /** Where the film, its sound record and its licence record are written. */
    readonly folder: string
    readonly plan: LaunchFilmSoundPlan
    readonly musicTracks?: readonly MusicTrack[] | undefined
    /** Decides the order of the tracks and the loudness of each tap. */
    readonly seed: string
  }

/** Lays a launch film's sound under its picture, and resolves to the record of what is under it. */
export async function makeLaunchFilmSound(job: SoundJob) {
  const { ffmpeg, picture, folder, plan, seed, signal } = job
  const { loudness = LAUNCH_FILM_LOUDNESS.loudness, maxTruePeak = LAUNCH_FILM_LOUDNESS.maxTruePeak } = job
  // The measured length is spread in last, so it wins over a `seconds` in the plan.
  const film = { ...plan, seconds: await lengthOf(job) }
  const { track, grid, fit } = await fittingTrack(job, film)

  // The licence is looked for in the same list as the track, since the Music Folder holds text
  // files beside the audio.
  const licence = await findLicence(job.musicTracks ?? [], track)
  await job.recordNote(trackNote(track.name, grid, plan.bpm, licence))
  // Everything taken from the Music Folder is recorded by id and name, without its path.
  await job.recordAssets([track, ...(licence ? [licence.asset] : [])].map(({ id, name }) => ({ id, name })))
  const asset = { assetId: track.id, name: track.name }
  const tempo = { bpm: grid.bpm, tempoFrom: grid.source === 'stored' ? 'the file' : 'the sound' }
  // The hash ties the record to the exact bytes of the track, which its name alone would not. A
  // track without a licence gets `null`, so the gap can be seen in the record.
  await writeJson(join(folder, LAUNCH_FILM_SOUND_FILES.licence), {
    track: { ...asset, sha256: await sha256Of(track.file), ...tempo },
    licence: licence ? { assetId: licence.asset.id, name: licence.asset.name, text: licence.text } : null,
    keyTaps: KEY_TAPS_LICENCE,
  })

  const taps = keyTaps(plan.typed, plan.fps, seed)
  const output = join(folder, LAUNCH_FILM_SOUND_FILES.video)
  const mixed = await mixFilm({
    ffmpeg,
    picture,
    output,
    track,
    fit,
    taps,
    loudness,
    maxTruePeak,
    signal,
  })

  const title = parse(track.name).name
  // This is a read result, which may hold problems instead of scenes. The note gets it whole and
  // can tell the problems, while the record below falls back to an empty list.
  const scenes = snapSceneStarts(plan.scenes, film)
  // A tempo of 120 / 118, about 1.0169, becomes 1.69. A slowed track gives a negative number, from
  // which `soundNote` chooses its wording.
  const shiftPercent = roundTo2((fit.tempo - 1) * 100)
  // Only the first line of the licence is shown here, cut to 160 characters, or an empty text
  // without a licence; the full text is in the licence record.
  const sound = {
    music: { title, licence: textStart(licence?.text.split('\n')[0]?.trim() ?? '', LICENCE_LINE_CHARS) },
    keyTaps: taps.length > 0,
    note: soundNote({
      title,
      trackBpm: grid.bpm,
      filmBpm: plan.bpm,
      shiftPercent,
      fadeSeconds: fit.fade.seconds,
      tapCount: taps.length,
      scenes,
      fps: plan.fps,
      hasLicence: licence !== undefined,
    }),
    track: { ...asset, ...tempo, bars: grid.bars },
    tempoShiftPercent: shiftPercent,
    fade: fit.fade,
    scenes: valueRead(scenes) ?? [],
    tapCount: taps.length,
    loudness: { lufs: toDecimals(mixed.lufs, 1), peak: toDecimals(mixed.peak, 1) },
  }
  await writeJson(join(folder, LAUNCH_FILM_SOUND_FILES.sound), sound)
  return sound
}

/** The sound is as long as the drawn picture, whatever the plan says. */
async function lengthOf({ ffmpeg, picture, signal }: SoundJob): Promise<number> {
  const { video } = await probeMedia(ffmpeg.ffprobe, picture, { signal, timeoutMs: FFMPEG_TIMEOUT_MS })
  // A file without a picture has no `video`, so its missing length fails this test just as a
  // length of zero does.
  if (isPositive(video?.seconds)) return video.seconds
  throw soundFailure(
    `${basename(picture)} has no picture with a length, so the sound cannot be made as long as the film.`,
  )
}

async function fittingTrack(job: SoundJob, film: FilmClock) {
  const order = tracksToTry(job.musicTracks, job.seed)
  // The callback decides by beat grid and length whether a heard track suits this film. The
  // reasons for those turned down come back in `passedOver` and end the error message, so the
  // reader learns what was wrong with each.
  const { chosen, passedOver } = await firstFittingTrack(order, job, ({ grid, seconds }) =>
    fitTrackToFilm(grid, seconds, film),
  )
  if (chosen) return chosen
  // The length is rounded up, because a track of 59 seconds would be too short for a film of 59.2:
  // the message asks for 60.
  throw soundFailure(
    `No track in the Music Folder fits this film. Add a track you may use that is about ${film.bpm} BPM, steady, and at least ${Math.ceil(film.seconds)} seconds long, and make the Post again. ${passedOver.join(' ')}`,
  )
}

/**
 * Reads the whole file into memory before hashing it.
 */
async function sha256Of(file: string): Promise<string> {
  return createHash('sha256')
    .update(await readFile(file))
    .digest('hex')
}
