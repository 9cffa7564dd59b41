/*
 * Turns the pictures of a Post into a Reel over a track from the Music Folder. Choosing the track
 * comes first and may end in a reason instead, which is noted and put into the manifest while the
 * step still succeeds. With a track, the pictures listed in the earlier step's manifest are handed
 * to the Reel maker, and the result is recorded together with the track. Later steps can therefore
 * read the manifest in both cases and learn from `made` whether there is a video.
 */
import { mkdir } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { Fix } from '@vellora/records/checks/fixes/check-fixes.ts'
import { parseMadePictures } from '@vellora/records/compositions/pictures/made-pictures.ts'
import {
  type MadeReel,
  PICTURE_REEL_FILES,
  parsePictureReelStep,
  reelMoodOf,
} from '@vellora/records/compositions/pictures/picture-reel.ts'
import { type ReadResult, unreadable, valueRead } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import {
  isMusicChangeNote,
  MUSIC_CHANGE_NOTE,
  trackTitle,
} from '@vellora/records/making/music-change-note.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../../files/file-size.ts'
import { remove } from '../../../files/move-and-remove.ts'
import type { MusicTrack } from '../../../library-cache/library-cache.ts'
import { type FfmpegPrograms, lazyFfmpeg } from '../../../programs/find-ffmpeg.ts'
import { isRefusal } from '../../../programs/program-failures.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readMade, settingsOf, writeJson } from '../../../runner/step-io.ts'
import { type MusicTracks, pickMusicTrack } from '../../music/pick-music-track.ts'
import { makePictureReel } from './picture-reel.ts'

const SWITCH_OFF = "The Pipeline's Add music switch is off, so the pictures were not made into a Reel."
const NO_FOLDER =
  'The Pipeline has no Music Folder with tracks linked, so there is no music to put under the pictures. Link a Library Folder named Music that holds a few tracks (mp3, wav or m4a files).'
const NO_AUDIO_FILE =
  "The Pipeline's Music Folder has no audio file to use (mp3, wav, m4a, aac, ogg, opus and flac files count)."

export type PictureReelDeps = {
  readonly ffmpeg?: FfmpegPrograms
  /** The Pipeline's Add music switch. */
  readonly addMusic?: boolean
  /**
   * Without this, or when it brings no tracks, the step acts as if no Music Folder were linked.
   */
  readonly musicTracks?: MusicTracks
}

/** Makes a picture Post's pictures into a Reel with music. Without music it says why, and the Post goes on. */
export function pictureReelStep(deps: PictureReelDeps = {}): StepExecutor {
  const { ffmpeg = lazyFfmpeg() } = deps
  return async (step, context) => {
    const { postFolder, output, signal, recordNote } = context
    const inputs = settingsOf(step, parsePictureReelStep)
    const made = await readMade(postFolder, inputs.pictures, "the pictures' manifest", parseMadePictures)
    const file = PICTURE_REEL_FILES.video
    // Both outcomes are written through here, so they share one file and one type.
    const writeManifest = (reel: MadeReel) => writeJson(join(output, PICTURE_REEL_FILES.manifest), reel)
    await mkdir(output, { recursive: true })
    // Takes away a Reel from an earlier run; otherwise it could lie beside a manifest that says
    // none was made.
    await remove(join(output, file))

    const chosen = await chooseTrack(deps, inputs.words, context)
    if (!chosen.ok) {
      // A missing track is not a failure: the reason goes into the note for people and into the
      // manifest for later steps.
      const reason = chosen.problems.join(' ')
      await recordNote(reason)
      return writeManifest({ made: false, reason })
    }
    const { id, name, file: track } = chosen.value
    // Recorded before the Reel is made, so the track is on record even if FFmpeg then refuses it.
    await context.recordAssets([{ id, name }])

    // The manifest names its pictures relative to its own folder, so paths are built from there
    // and not from the Post's folder.
    const folder = dirname(inPostFolder(postFolder, inputs.pictures))
    const pictures = made.pictures.map(picture => join(folder, picture.file))
    // A picture without words gives an empty string instead of being left out, which keeps `says`
    // in step with `pictures`.
    const job = {
      ffmpeg,
      pictures,
      says: made.pictures.map(({ says = '' }) => says),
      track,
      output: join(output, file),
      signal,
      report: context.reportProgress,
    }
    // Only a refusal by the program becomes a permanent failure with advice about the track. A
    // cancelled run or any other error is passed on as it came.
    const { seconds, bytes } = await makePictureReel(job).catch((cause: unknown) => {
      if (!isRefusal(cause, signal)) throw cause
      throw new PermanentStepFailure(
        sentence(
          `Step "{id}": FFmpeg could not make the Reel from {name} of the Pipeline's Music Folder and the Post's pictures. Replace the track or take it out of the folder. ({said})`,
          { id: step.id, name, said: asSentence(cause.wording) },
        ),
        { cause },
      )
    })
    const shown = { assetId: id, name: trackTitle(name) }
    await writeManifest({ made: true, file, seconds, bytes, pictures: pictures.length, track: shown })
    await recordNote(`The Reel's music is ${name} of the Pipeline's Music Folder.`)
  }
}

/** The track for the Reel, or why there is none. */
async function chooseTrack(
  { addMusic = false, musicTracks }: PictureReelDeps,
  wordsPath: string,
  { postFolder, fixes, signal }: StepContext,
): Promise<ReadResult<MusicTrack>> {
  const wanted = wantedTitle(fixes)
  // A Redo that names a track counts even with the switch off, since it asks for music outright.
  if (!addMusic && wanted === undefined) return unreadable(SWITCH_OFF)
  const tracks = await musicTracks?.(signal)
  if (!tracks) return unreadable(NO_FOLDER)

  const mood = reelMoodOf(await readJsonFile(inPostFolder(postFolder, wordsPath), "the Post's words"))
  // A named track wins, whatever its upper and lower case. If nothing was named, or no title
  // matches, a track is picked by the mood of the words, seeded by the name of the Post's folder.
  const track =
    tracks.find(({ name }) => trackTitle(name).toLowerCase() === wanted?.toLowerCase()) ??
    valueRead(pickMusicTrack(tracks, { mood, lane: '', seed: basename(postFolder) }))
  if (!track) return unreadable(NO_AUDIO_FILE)
  // A track can be listed without its file being on this computer, so the file is looked for
  // before FFmpeg is given its path.
  if ((await sizeIfThere(track.file)) !== undefined) return { ok: true, value: track }
  return unreadable(
    `${track.name} of the Pipeline's Music Folder is not on this computer: the Library cache does not hold it.`,
  )
}

/** The track that the latest Redo for other music named. */
function wantedTitle(fixes: readonly Fix[]): string | undefined {
  // Fixes without a redo add nothing to the list, and the last music note wins over earlier ones.
  const note = fixes.flatMap(({ redo }) => redo?.note ?? []).findLast(isMusicChangeNote)
  // What follows the fixed opening is the title: " Rainy Day." becomes "Rainy Day". An empty rest
  // turns into undefined and counts as no wish.
  return note?.slice(MUSIC_CHANGE_NOTE.length).replace(/\.$/, '').trim() || undefined
}
