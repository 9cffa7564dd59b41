import { basename } from 'node:path'
import {
  asSentence,
  type Sentence,
  sentence,
  sentences,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import type { MusicBrief } from '@vellora/records/steps/tools/elevenlabs-music.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../files/file-size.ts'
import type { MusicTrack } from '../../library-cache/library-cache.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { isRefusal } from '../../programs/program-failures.ts'
import type { StepContext } from '../../runner/run-types.ts'
import { atStep } from '../../runner/step-io.ts'
import { loudestDb, makeBed } from './music-bed.ts'
import { pickMusicTrack } from './pick-music-track.ts'

const NO_MUSIC_FOLDER =
  "There's no music to put under this Post: this Pipeline has no Music folder. Link your Library's Music folder to it, with a few songs (mp3 or wav files) in it."
const SILENT_DB = -50

export type FolderMusic = Pick<
  StepContext,
  'postFolder' | 'output' | 'signal' | 'recordNote' | 'recordAssets'
> & {
  readonly stepId: string
  /** Why the Music Folder is used. */
  readonly why: string
  /** `undefined` when the Pipeline links no Music Folder. */
  readonly musicTracks: readonly MusicTrack[] | undefined
  readonly brief: MusicBrief
  readonly ffmpeg: FfmpegPrograms
  readonly seconds: number
}

/** Makes a music bed from a track of the Pipeline's Music Folder, or fails for good with the reason. */
async function musicFromFolder(music: FolderMusic): Promise<void> {
  const { stepId, musicTracks, brief, postFolder, ffmpeg, seconds, output, signal } = music
  const why = music.why.replace(/\.$/, '')
  const failure = (wording: Wording, options?: ErrorOptions) =>
    new PermanentStepFailure(sentences(atStep(stepId), wording), options)
  const noTrack = (reason: Sentence) =>
    failure(
      sentence("{why}. Vellora would take a track from the Pipeline's Music Folder instead, but {reason}", {
        why: asSentence(why),
        reason,
      }),
    )

  if (!musicTracks) throw failure(NO_MUSIC_FOLDER)
  const picked = pickMusicTrack(musicTracks, { ...brief, seed: basename(postFolder) })
  if (!picked.ok) throw noTrack(sentences(...picked.problems))
  const { id, name, file } = picked.value
  if ((await sizeIfThere(file)) === undefined) {
    throw noTrack(sentence('{name} is not on this computer: the Library cache does not hold it.', { name }))
  }

  await music.recordNote(
    `The music is the track ${name} of the Pipeline's Music Folder, not a bed composed by ElevenLabs: ${music.why}`,
  )
  await music.recordAssets([{ id, name }])
  await makeBed({ ffmpeg, track: file, seconds, output, signal }).catch((cause: unknown) => {
    if (!isRefusal(cause, signal)) throw cause
    throw failure(
      sentence(
        "FFmpeg could not make the music from {name} in the Pipeline's Music Folder, which Vellora took because {why}. Replace that file, or take it out of the folder. ({said})",
        { name, why: asSentence(why), said: asSentence(cause.wording) },
      ),
      { cause },
    )
  })
  if ((await loudestDb(ffmpeg, output, signal)) < SILENT_DB)
    throw noTrack(sentence('{name} is silent all through.', { name }))
}

/** `musicFromFolder` for a step that has music of its own to fall back on: resolves to why no track could be used. */
export async function tryMusicFromFolder(music: FolderMusic): Promise<string | undefined> {
  try {
    await musicFromFolder(music)
    return undefined
  } catch (error) {
    if (!(error instanceof PermanentStepFailure) || music.signal.aborted) throw error
    // The track was recorded as used before it turned out unusable.
    await music.recordAssets([])
    return error.message
  }
}
