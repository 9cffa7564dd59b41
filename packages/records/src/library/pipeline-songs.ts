import { type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import type { LibraryAsset } from './library.ts'
import type { LibraryContents } from './library-cache.ts'
import type { PipelineLink } from './library-use.ts'
import { musicFoldersOf, ownAssetsOf } from './pipeline-assets.ts'

/** A song that a Post can be made with, and the videos that go with it. */
export type SongChoice = {
  readonly song: LibraryAsset
  readonly footage: readonly LibraryAsset[]
  /** Whether the footage is a performance of this very song. */
  readonly synced: boolean
}
export type LyricSongChoice = SongChoice & { readonly lyrics: LibraryAsset }

type LyricPair = Pick<LyricSongChoice, 'song' | 'lyrics'>

/** The songs of a lyric video, or a sentence that says what the Pipeline still has to link. */
export function lyricSongsOf(
  contents: LibraryContents,
  links: readonly PipelineLink[],
): ReadResult<readonly LyricSongChoice[]> {
  const music = musicFoldersOf(contents.folders, links)
  const own = ownAssetsOf(contents, links).filter(({ folderId }) => !music.has(folderId))
  const tracks = own.filter(isTrack)
  const lyrics = own.filter(isLyricsFile)
  const videos = own.filter(isVideo)
  const pairs = pairsOf(own, tracks, lyrics)
  const choices = pairs.map(pair => ({ ...pair, ...footageOf(pair, pairs, videos) }))
  const lacksFootage =
    pairs.length === 0 ? videos.length === 0 : choices.some(({ footage }) => footage.length === 0)
  const missing = [
    ...(tracks.length === 0 ? [t('the song (a track)')] : []),
    ...(lyrics.length === 0 ? [t('the lyrics (a .txt or .lrc file)')] : []),
    ...(lacksFootage ? [t('the performance footage (a video, or a Folder of them)')] : []),
  ]
  return missing.length > 0
    ? unreadable(`To make a lyric video, the Pipeline must link ${missing.join(', ')}; it links none.`)
    : { ok: true, value: choices }
}

/** The songs of Posts that set the Member's own line over their videos. */
export function ownLineSongsOf(
  contents: LibraryContents,
  links: readonly PipelineLink[],
): ReadResult<readonly SongChoice[]> {
  const music = musicFoldersOf(contents.folders, links)
  const own = ownAssetsOf(contents, links)
  const outside = own.filter(({ folderId }) => !music.has(folderId))
  const ownSongs = outside.filter(isTrack)
  const songs = ownSongs.length > 0 ? ownSongs : own.filter(isTrack)
  const footage = outside.filter(isVideo)
  const missing = [
    ...(songs.length === 0 ? [t('a song (a track)')] : []),
    ...(footage.length === 0 ? [t('your videos (a video, or a Folder of them)')] : []),
  ]
  return missing.length > 0
    ? unreadable(
        t('To make these Posts, the Pipeline must link {missing}.', { missing: missing.join(t(' and ')) }),
      )
    : { ok: true, value: songs.map(song => ({ song, footage, synced: false })) }
}

/** Each song with its lyrics: those of its own Folder, else the first of either. */
function pairsOf(
  own: readonly LibraryAsset[],
  [firstTrack]: readonly LibraryAsset[],
  [firstLyrics]: readonly LibraryAsset[],
): readonly LyricPair[] {
  const pairs = [...Map.groupBy(own, ({ folderId }) => folderId).values()].flatMap(pairsInFolder)
  if (pairs.length > 0 || !firstTrack || !firstLyrics) return pairs
  return [{ song: firstTrack, lyrics: firstLyrics }]
}

/** The lyrics of the same name, else the next ones that no song is called like; the last serve every song that is left. */
function pairsInFolder(assets: readonly LibraryAsset[]): readonly LyricPair[] {
  const songs = assets.filter(isTrack)
  const lyrics = assets.filter(isLyricsFile)
  const songNames = new Set(songs.map(({ name }) => stemOf(name)))
  const unnamed = lyrics.filter(({ name }) => !songNames.has(stemOf(name)))
  let left = unnamed.length > 0 ? unnamed : lyrics
  return songs.flatMap(song => {
    const named = lyrics.find(({ name }) => stemOf(name) === stemOf(song.name))
    const [next, ...others] = left
    if (!named && others.length > 0) left = others
    const own = named ?? next
    return own ? [{ song, lyrics: own }] : []
  })
}

/** The videos beside a song, else those that lie beside no song. */
function footageOf({ song }: LyricPair, pairs: readonly LyricPair[], videos: readonly LibraryAsset[]) {
  const beside = videos.filter(({ folderId }) => folderId === song.folderId)
  if (beside.length > 0) return { footage: beside, synced: true }
  const songFolders = new Set(pairs.map(pair => pair.song.folderId))
  return { footage: videos.filter(({ folderId }) => !songFolders.has(folderId)), synced: pairs.length === 1 }
}

export function stemOf(name: string): string {
  const dot = name.lastIndexOf('.')
  return (dot < 0 ? name : name.slice(0, dot)).trim().toLowerCase()
}

/** Plain lyrics, or with the time of each line. */
export function isLyricsFile({ type, name }: Pick<LibraryAsset, 'type' | 'name'>): boolean {
  return type === 'document' && /\.(?:txt|lrc)$/i.test(name)
}

export function isTrack({ type }: Pick<LibraryAsset, 'type'>): boolean {
  return type === 'audio'
}

export function isVideo({ type }: Pick<LibraryAsset, 'type'>): boolean {
  return type === 'video'
}
