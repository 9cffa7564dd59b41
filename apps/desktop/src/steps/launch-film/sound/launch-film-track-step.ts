/*
 * Chooses the track that a launch film is cut to and writes what was heard in it as the step's
 * output. Tracks are tried in an order seeded by the name of the Post's folder, and the first that
 * `launchFilmTrackFor` accepts is taken. If none is accepted, the step fails and writes no output.
 */
import { basename } from 'node:path'
import { launchFilmTrackFor } from '@vellora/records/launch-film/sound/heard-track.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import type { MusicTracks } from '../../music/pick-music-track.ts'
import { firstFittingTrack, soundFailure, tracksToTry } from './track-hearing.ts'

type TrackStepDeps = { readonly ffmpeg: FfmpegPrograms; readonly musicTracks?: MusicTracks }

/** Writes the first track of the Music Folder that a launch film can be cut to, for the plan to be laid on. */
export function launchFilmTrackStep({ ffmpeg, musicTracks }: TrackStepDeps): StepExecutor {
  return async (_step, { postFolder, output, signal, recordNote }) => {
    const order = tracksToTry(await musicTracks?.(signal), basename(postFolder))
    // This asks only whether some launch film could be cut to the track; there is no film length
    // to fit here, unlike in `makeLaunchFilmSound`.
    const { chosen, passedOver } = await firstFittingTrack(order, { ffmpeg, signal }, (heard, name) =>
      launchFilmTrackFor(name, heard.grid, heard.seconds),
    )
    if (!chosen) {
      throw soundFailure(
        `No track of the Music Folder can be cut to a launch film. Put a track you may use in the Music Folder (a steady beat of about 108 to 124 BPM, as long as the film, which is 60 to 100 seconds) and make the Post again. ${passedOver.join(' ')}`,
      )
    }
    const { track, heardBpm, tempoFrom } = chosen.fit
    const how = tempoFrom === 'the file' ? 'as the file says, measured in the sound' : 'heard in the sound'
    // Tracks passed over are noted on success too, so it can be seen why an earlier one was not
    // used.
    const passed = passedOver.map(why => `Passed over: ${why}`)
    await recordNote([`The film is cut to ${track}, ${heardBpm} BPM (${how}).`, ...passed].join(' '))
    await writeJson(output, chosen.fit)
  }
}
