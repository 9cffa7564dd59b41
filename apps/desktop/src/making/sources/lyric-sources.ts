import { sentences } from '@vellora/records/core/sentence.ts'
import { pickFootageClip } from '@vellora/records/footage/lyric/lyric-sources.ts'
import type { LibraryAsset } from '@vellora/records/library/library.ts'
import { lyricSongsOf, ownLineSongsOf, type SongChoice } from '@vellora/records/library/pipeline-songs.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import {
  copyOf,
  fetchAssets,
  forStep,
  type MaterialDeps,
  type MaterialFile,
  readMaterial,
} from './library-material.ts'
import type { LyricRotation } from './lyric-rotation.ts'

/** The song of a Post with what goes with it, as files on this Computer. */
export type LyricSources = {
  readonly songId: string
  readonly song: MaterialFile
  readonly lyrics?: MaterialFile
  readonly footage: readonly MaterialFile[]
  /** Whether the footage is a performance of this very song. */
  readonly synced: boolean
}

export type LyricSourcesDeps = MaterialDeps & {
  readonly postId?: string | undefined
  /** Chooses a song that the Pipeline's Posts have not used for long, and remembers it. */
  readonly rotation?: Pick<LyricRotation, 'songFor'> | undefined
}

type SongOptions = {
  readonly ownWords?: boolean
  /** The ids of sounds that turned out to be no songs. */
  readonly passedOver?: readonly string[]
}

type Song = SongChoice & { readonly lyrics?: LibraryAsset }

/** Brings the song, its lyrics and the performance footage; `ownWords` when the lines are the Member's own. */
export function lyricSources(
  deps: LyricSourcesDeps,
): (signal?: AbortSignal, options?: SongOptions) => Promise<LyricSources> {
  const { postId, rotation } = deps

  async function chosenOf(songs: readonly Song[]): Promise<Song | undefined> {
    const id = await rotation?.songFor(
      songs.map(({ song }) => song.id),
      songs.map(({ lyrics }) => lyrics?.id),
    )
    return songs.find(({ song }) => song.id === id) ?? songs[0]
  }

  return (signal, { ownWords = false, passedOver = [] } = {}) =>
    forStep(async () => {
      const { library, links } = await readMaterial(deps)
      const isLeft = ({ id }: LibraryAsset) => !passedOver.includes(id)
      // Where no sound beside the videos is left, those of the Music Folder come up.
      const songs = ownWords
        ? ownLineSongsOf({ ...library, assets: library.assets.filter(isLeft) }, links)
        : lyricSongsOf(library, links)
      if (!songs.ok) throw new PermanentStepFailure(sentences(...songs.problems))
      const chosen = await chosenOf(songs.value.filter(({ song }) => isLeft(song)))
      if (!chosen) throw new PermanentStepFailure('This Pipeline links no song to make a Post with.')
      const { song, lyrics, synced } = chosen
      const footage = footageFor(chosen, postId)
      const assets = await fetchAssets(deps, [song, ...(lyrics ? [lyrics] : []), ...footage], signal)
      return {
        songId: song.id,
        song: copyOf(assets, song),
        ...(lyrics && { lyrics: copyOf(assets, lyrics) }),
        footage: footage.map(asset => copyOf(assets, asset)),
        synced,
      }
    })
}

/** Of a song's own performances a Post shows one; the step that uses it picks the same by the same seed. */
function footageFor({ footage, synced }: Song, postId: string | undefined): readonly LibraryAsset[] {
  if (postId === undefined || !synced) return footage
  const picked = pickFootageClip(
    footage.map(({ name }) => name),
    postId,
  )
  return picked.ok ? footage.filter(({ name }) => name === picked.value) : footage
}
