import { basename } from 'node:path'
import { parseLibraryMusicStep } from '@vellora/records/steps/library-steps.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { settingsOf } from '../../runner/step-io.ts'
import { bedSeconds, briefOf } from '../music/bed-inputs.ts'
import { bedSource } from '../music/made-sounds.ts'
import { type FolderMusic, tryMusicFromFolder } from '../music/music-from-folder.ts'
import { type MusicTracks, pickMusicTrack } from '../music/pick-music-track.ts'

const FADE_OUT_SECONDS = 2
const TIMEOUT_MS = 5 * 60_000

export type LibraryMusicDeps = { readonly ffmpeg: FfmpegPrograms; readonly musicTracks?: MusicTracks }

/** Makes the bed under a voice from a Music Folder track, or else Vellora's own. */
export function libraryMusicStep({ ffmpeg, musicTracks }: LibraryMusicDeps): StepExecutor {
  return async (step, context) => {
    const { output, signal } = context
    const { tailSeconds } = settingsOf(step, parseLibraryMusicStep)
    const brief = await briefOf(step.id, context)
    const seconds = await bedSeconds(step.id, context, ffmpeg, tailSeconds)
    const whyNot = await tryTrack({
      ...context,
      stepId: step.id,
      why: "this Recipe makes its music from the Page's Library",
      musicTracks: await musicTracks?.(signal),
      brief,
      ffmpeg,
      seconds,
    })
    if (whyNot === undefined) return

    await context.recordNote(`${whyNot} The Post has Vellora's own soft bed under the voice.`)
    const fades = `afade=t=in:d=1,afade=t=out:st=${Math.max(seconds - FADE_OUT_SECONDS, 0)}:d=${FADE_OUT_SECONDS}`
    const args = argv`-y -v error -f lavfi -i ${bedSource(seconds)} -af ${fades} -ac 2 ${output}`
    await runToEnd("Making Vellora's own bed", ffmpeg.ffmpeg, args, { signal, timeoutMs: TIMEOUT_MS })
  }
}

/** Makes the bed from a track. Resolves to why it couldn't, if it couldn't. */
async function tryTrack(music: FolderMusic): Promise<string | undefined> {
  const { musicTracks, brief, postFolder } = music
  if (!musicTracks) {
    return 'No Music Folder is linked to this Pipeline. Link a Music Folder with a few tracks (mp3 or wav files) to have one used.'
  }
  if (!pickMusicTrack(musicTracks, { ...brief, seed: basename(postFolder) }).ok) {
    return 'The Music Folder has no audio file to use. Put a few tracks (mp3 or wav files) in it to have one used.'
  }
  const problem = await tryMusicFromFolder(music)
  return problem && `The track picked from the Music Folder could not be used (${problem}).`
}
