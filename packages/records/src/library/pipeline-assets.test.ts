/*
 * Checks which Assets a Pipeline's links give it, and what songs, lyrics, footage and talking
 * clips are then chosen from them. `files` turns short paths into Assets, `folders` and LINKS are
 * shared by the song and clip tests, and the order of the paths matters because several choices
 * take the first match.
 */
import { expect, test } from 'vitest'
import type { AssetType, LibraryAsset, LibraryFolder } from './library.ts'
import { cacheFileName } from './library-cache.ts'
import { assetsForPipeline } from './pipeline-assets.ts'
import { lyricSongsOf, ownLineSongsOf } from './pipeline-songs.ts'
import { pickTalkingClip, talkingClipsOf } from './talking-clips.ts'

function folder(id: string, more: Partial<LibraryFolder> = {}): LibraryFolder {
  return { id, pageId: 'page', name: id, isBrand: false, ...more }
}

/**
 * An ending that is not listed here makes an image.
 */
const TYPES: ReadonlyMap<string, AssetType> = new Map([
  ['mp3', 'audio'],
  ['mp4', 'video'],
  ['txt', 'document'],
])

/** Assets by their paths, "folder/name.mp3"; the name is the id. */
function files(...paths: readonly string[]): readonly LibraryAsset[] {
  return paths.map(path => {
    const [folderId = '', name = ''] = path.split('/')
    const type = TYPES.get(name.split('.')[1] ?? '') ?? 'image'
    return { id: name, pageId: 'page', folderId, name, type, size: 1 }
  })
}
/**
 * `tunes` is the Music Folder by its name, not its id. `more` is not in LINKS and comes only with
 * its parent.
 */
const folders = [
  folder('brand', { isBrand: true }),
  folder('a'),
  folder('b'),
  folder('c'),
  folder('tunes', { name: 'music' }),
  folder('more', { parentId: 'tunes' }),
]
const LINKS = ['a', 'b', 'c', 'tunes'].map(folderId => ({ folderId }))

const ids = (assets: readonly LibraryAsset[]) => assets.map(({ id }) => id)

/**
 * Gives the problems themselves when there are no songs, so one helper serves both outcomes.
 */
function lyricSongs(...paths: readonly string[]) {
  const songs = lyricSongsOf({ folders, assets: files(...paths) }, LINKS)
  if (!songs.ok) return songs.problems
  return songs.value.map(({ song, lyrics, footage, synced }) => [song.id, lyrics.id, ids(footage), synced])
}

test('a Pipeline may use the Brand, and what it links by itself even when it is left out', () => {
  const assets = files('brand/logo.png', 'a/one.mp4', 'a/two.mp4', 'b/three.mp4', 'b/four.mp4')
  const links = [
    { folderId: 'a' },
    { leftOutAssetId: 'one.mp4' },
    { assetId: 'three.mp4' },
    { leftOutAssetId: 'three.mp4' },
  ]
  // The logo needs no link, `two.mp4` comes with Folder `a`, and `three.mp4` has its own link,
  // which beats leaving it out. `four.mp4` has none, as `b` is not linked.
  expect(ids(assetsForPipeline({ folders, assets }, links))).toEqual(['logo.png', 'two.mp4', 'three.mp4'])
})

// First, the only lyrics serve both songs. Next, `b.txt` is kept for `B.mp3`, so `A.mp3` gets
// `x.txt`; with two songs, footage from elsewhere is not synced. Last, no Folder holds a pair, so
// the first track and first lyrics are joined, and a single pair counts as synced.
test.each([
  [
    ['a/Intro.mp3', 'a/Outro.mp3', 'a/outro.txt', 'a/v.mp4'],
    [
      ['Intro.mp3', 'outro.txt', ['v.mp4'], true],
      ['Outro.mp3', 'outro.txt', ['v.mp4'], true],
    ],
  ],
  [
    ['a/A.mp3', 'a/B.mp3', 'a/b.txt', 'a/x.txt', 'c/v.mp4'],
    [
      ['A.mp3', 'x.txt', ['v.mp4'], false],
      ['B.mp3', 'b.txt', ['v.mp4'], false],
    ],
  ],
  [['a/song.mp3', 'b/words.txt', 'c/v.mp4'], [['song.mp3', 'words.txt', ['v.mp4'], true]]],
])('songs find their lyrics and footage (%#)', (paths, songs) => {
  expect(lyricSongs(...paths)).toEqual(songs)
})

// The video in `a` belongs to the song beside it, so the song in `b` has none, and that one gap
// fails the whole answer. In the second case the only track lies in the Music Folder, which lyric
// videos pass over.
test.each([
  [
    ['a/1.mp3', 'a/1.txt', 'a/1.mp4', 'b/2.mp3', 'b/2.txt'],
    'the performance footage (a video, or a Folder of them)',
  ],
  [['tunes/1.mp3', 'a/1.txt', 'a/1.mp4'], 'the song (a track)'],
])('a lyric video says what it lacks (%#)', (paths, missing) => {
  expect(lyricSongs(...paths)).toEqual([
    `To make a lyric video, the Pipeline must link ${missing}; it links none.`,
  ])
})

test("a Post with an own line takes the Music Folder's song when there is no other, never its videos", () => {
  const assets = files('tunes/1.mp3', 'more/2.mp4', 'a/3.mp4')
  const songs = ownLineSongsOf({ folders, assets }, LINKS)
  expect(songs.ok && songs.value.map(({ song, footage }) => [song.id, ids(footage)])).toEqual([
    ['1.mp3', ['3.mp4']],
  ])
  // Only videos directly in the Music Folder are passed over here; one in a Folder inside it
  // stays.
  expect(ids(talkingClipsOf({ folders, assets: files('tunes/1.mp4', 'more/2.mp4') }, LINKS))).toEqual([
    '2.mp4',
  ])
})

test('no two Talking Posts share a clip, and a Post keeps its own', () => {
  const made = { one: 'c1', two: 'c3' }
  expect(pickTalkingClip(['c1', 'c2', 'c3'], made, 'new')).toBe('c2')
  expect(pickTalkingClip(['c1', 'c2', 'c3'], made, 'two')).toBe('c3')
  // Both clips are taken by other Posts, so there is none to give.
  expect(pickTalkingClip(['c1', 'c3'], made, 'constructor')).toBeUndefined()
})

// The id replaces the name, and only the ending is kept, in lower case. An ending with a hyphen is
// dropped.
test.each([
  ['Clip.MOV', 'a1.mov'],
  ['notes', 'a1'],
  ['take.final-cut', 'a1'],
])('the copy of %s is %s', (name, file) => {
  expect(cacheFileName({ id: 'a1', name })).toBe(file)
})
