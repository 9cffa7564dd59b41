import { join } from 'node:path'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { fieldsOf, isString, parsedJson, type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import {
  hearTrack,
  storedTempo,
  type TrackBeatGrid,
} from '@vellora/records/launch-film/sound/track-beat-grid.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { isFileOnDisk } from '../../../files/is-file.ts'
import { inScratchFolder } from '../../../files/work-folders.ts'
import type { MusicTrack } from '../../../library-cache/library-cache.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { orUnreadable } from '../../../programs/program-failures.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { HEARING_RATE, heardSamples } from '../../music/heard-samples.ts'
import { pickMusicTrack } from '../../music/pick-music-track.ts'

export const FFMPEG_TIMEOUT_MS = 10 * 60_000
/** More of them would fill what people read of a failure. */
const MOST_REASONS = 3

const NO_MUSIC_FOLDER =
  'A launch film has one licensed instrumental track under it, and no Music Folder is linked to this Pipeline. Link a Music Folder with a track you may use (an mp3 or wav file, about 108 to 124 BPM) and make the Post again.'
const NO_AUDIO_FILE =
  'A launch film has one licensed instrumental track under it, and the Music Folder has no audio file. Put a track you may use in it (an mp3 or wav file, about 108 to 124 BPM) and make the Post again.'

export type HeardTrack = { readonly grid: TrackBeatGrid; readonly seconds: number }

type Hearing = { readonly ffmpeg: FfmpegPrograms; readonly signal: AbortSignal }

type TrackSearch<Fit> = {
  readonly chosen?: HeardTrack & { readonly track: MusicTrack; readonly fit: Fit }
  /** Why the first few tracks before it were not taken. */
  readonly passedOver: readonly string[]
}

/** The Music Folder's audio files in the order in which a Post tries them. Without any, the step stops. */
export function tracksToTry(tracks: readonly MusicTrack[] | undefined, seed: string): readonly MusicTrack[] {
  if (!tracks) throw soundFailure(NO_MUSIC_FOLDER)
  const order = launchFilmTrackOrder(tracks, seed)
  if (order.length === 0) throw soundFailure(NO_AUDIO_FILE)
  return order
}

export function launchFilmTrackOrder(tracks: readonly MusicTrack[], seed: string): readonly MusicTrack[] {
  const order: MusicTrack[] = []
  for (;;) {
    const left = tracks.filter(track => !order.includes(track))
    const picked = pickMusicTrack(left, { mood: 'launch', lane: 'tech house', seed })
    if (!picked.ok) return order
    order.push(picked.value)
  }
}

/** Hears the tracks in turn until one fits. */
export async function firstFittingTrack<Fit>(
  order: readonly MusicTrack[],
  hearing: Hearing,
  fitOf: (heard: HeardTrack, name: string) => ReadResult<Fit>,
): Promise<TrackSearch<Fit>> {
  const passedOver: string[] = []
  const passOver = (why: string) => passedOver.length < MOST_REASONS && passedOver.push(why)
  for (const track of order) {
    const { name, file } = track
    if (!(await isFileOnDisk(file))) {
      passOver(`${name} is not on this computer: the Library cache does not hold it.`)
      continue
    }
    const heard = await orUnreadable(hearing.signal, () => hearLaunchFilmTrack({ ...hearing, file, name }))
    if (!heard?.ok) {
      passOver(heard ? `${name}: ${heard.problems.join(' ')}` : `FFmpeg could not read ${name}.`)
      continue
    }
    const fit = fitOf(heard.value, name)
    if (fit.ok) return { chosen: { ...heard.value, track, fit: fit.value }, passedOver }
    passOver(`${name}: ${fit.problems.join(' ')}`)
  }
  return { passedOver }
}

export async function hearLaunchFilmTrack({
  ffmpeg,
  file,
  name,
  signal,
}: Hearing & Pick<MusicTrack, 'file' | 'name'>): Promise<ReadResult<HeardTrack>> {
  const samples = await inScratchFolder('vellora-hear-', folder =>
    heardSamples({ ffmpeg: ffmpeg.ffmpeg, file, scratchFile: join(folder, 'hearing.f32'), signal }),
  )
  if (samples.length < HEARING_RATE) return unreadable('The track has no sound, or less than a second of it.')
  const grid = hearTrack(samples, HEARING_RATE, storedTempo(await tagsOf(ffmpeg, file, signal), name))
  return grid.ok ? { ok: true, value: { grid: grid.value, seconds: samples.length / HEARING_RATE } } : grid
}

export function soundFailure(sentence: string): PermanentStepFailure {
  return new PermanentStepFailure(capitalised(sentence))
}

async function tagsOf(
  { ffprobe }: FfmpegPrograms,
  file: string,
  signal: AbortSignal,
): Promise<Readonly<Record<string, string>>> {
  const args = argv`-v error -show_entries format_tags -of json ${mediaInput(file)}`
  const { stdout } = await runToEnd("Reading the track's tags", ffprobe, args, {
    signal,
    timeoutMs: FFMPEG_TIMEOUT_MS,
  })
  const { tags } = fieldsOf(fieldsOf(parsedJson(stdout.toString())).format)
  return Object.fromEntries(
    Object.entries(fieldsOf(tags)).flatMap(([name, value]) => (isString(value) ? [[name, value]] : [])),
  )
}
