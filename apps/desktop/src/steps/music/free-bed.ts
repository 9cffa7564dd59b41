import { basename } from 'node:path'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { bedSource } from './made-sounds.ts'
import { type FolderMusic, tryMusicFromFolder } from './music-from-folder.ts'
import { pickMusicTrack } from './pick-music-track.ts'

const FADE_OUT_SECONDS = 2
const TIMEOUT_MS = 5 * 60_000

/** Makes the bed under a voice from a Music Folder track, or else Vellora's own. `lead` begins the note on the latter. */
export async function makeFreeBed(music: FolderMusic, lead = ''): Promise<void> {
  const { ffmpeg, seconds, output, signal } = music
  const whyNot = await tryTrack(music)
  if (whyNot === undefined) return

  await music.recordNote(`${lead}${whyNot} The Post has Vellora's own soft bed under the voice.`)
  await makeOwnBed(ffmpeg, { seconds, output }, signal)
}

/** Writes Vellora's own soft bed, which has no beat. */
export async function makeOwnBed(
  { ffmpeg }: FfmpegPrograms,
  { seconds, output }: { readonly seconds: number; readonly output: string },
  signal: AbortSignal,
): Promise<void> {
  const fades = `afade=t=in:d=1,afade=t=out:st=${Math.max(seconds - FADE_OUT_SECONDS, 0)}:d=${FADE_OUT_SECONDS}`
  const args = argv`-y -v error -f lavfi -i ${bedSource(seconds)} -af ${fades} -ac 2 ${output}`
  await runToEnd("Making Vellora's own bed", ffmpeg, args, { signal, timeoutMs: TIMEOUT_MS })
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
