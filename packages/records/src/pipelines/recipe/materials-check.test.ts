/*
 * Checks which materials a Blueprint still lacks, from small libraries written as lists of paths.
 * A helper turns each path into an asset and counts what the linked Folders give; the check then
 * turns those counts into needs, one line of text and notes on free music.
 */
import { expect, test } from 'vitest'
import { LAUNCH_FILM_SCREENS_ACTION } from '../../launch-film/launch-film.ts'
import type { LibraryAsset } from '../../library/library.ts'
import { exampleBlueprint } from './example-blueprints.ts'
import { checkMaterials, givenMaterials } from './materials-check.ts'

/**
 * Each id equals its name, so the first piece of a path serves as the Folder's id.
 */
const FOLDERS = ['Brand', 'Music', 'Own'].map(name => ({
  id: name,
  pageId: 'p',
  name,
  isBrand: name === 'Brand',
}))
/**
 * The lookup minds upper and lower case, and an ending that is not listed makes an image.
 */
const TYPES: Readonly<Record<string, LibraryAsset['type']>> = { mp4: 'video', mp3: 'audio', TXT: 'document' }

function given(paths: readonly string[]) {
  const assets = paths.map(name => {
    // "Own/a.mp4" splits into "Own", "a" and "mp4"; the middle piece is skipped.
    const [folderId = '', , ending = ''] = name.split(/[/.]/)
    return { id: name, pageId: 'p', folderId, name, type: TYPES[ending] ?? 'image', size: 1 }
  })
  // Brand is left unlinked, so its files do not count as the Pipeline's own.
  return givenMaterials({ folders: FOLDERS, assets }, [{ folderId: 'Music' }, { folderId: 'Own' }])
}

// Needs come in the order of the Parts, hence lyrics before the song. In the first row no video
// counts: one is in Brand, the other in the Music Folder. `footage_line` accepts a Music track as
// its song.
test.each([
  [
    'lyric_motion',
    ['Brand/a.mp4', 'Music/b.mp4', 'Music/c.mp3'],
    "Needs: your videos, the song's lyrics and your song",
  ],
  ['lyric_motion', ['Own/a.mp4', 'Own/b.mp3'], "Needs: the song's lyrics"],
  ['lyric_motion', ['Own/a.mp4', 'Own/b.mp3', 'Music/c.TXT'], null],
  ['footage_line', ['Own/a.mp4'], 'Needs: your song'],
  ['footage_line', ['Own/a.mp4', 'Music/b.mp3'], null],
  ['talking', [], 'Needs: a clip of you talking'],
  ['talking', ['Own/a.mp4'], null],
])('%s with %j', (example, paths, needsLine) => {
  const blueprint = exampleBlueprint(example)
  // A missing Blueprint gives undefined, which also fails the rows that expect null.
  expect(blueprint && checkMaterials({ blueprint, example, given: given(paths) }).needsLine).toBe(needsLine)
})

test('a song that only the Music Folder brings is told apart from none', () => {
  const blueprint = exampleBlueprint('lyric_motion') ?? expect.unreachable()
  const song = (path: string) =>
    checkMaterials({ blueprint, example: 'lyric_motion', given: given([path]) }).needs.find(
      ({ need }) => need === 'song',
    )
  // The first has no songs but one music track, so the need is marked; the second has neither.
  expect([song('Music/a.mp3')?.inMusic, song('Own/a.mp4')?.inMusic]).toEqual([true, undefined])
})

test.each([
  ['', [], 'Needs: screens of your product'],
  ['', ['Own/a.png'], null],
  ['https://loaflist.example/', [], null],
])('a launch film of the product at "%s" with %j', (address, paths, needsLine) => {
  const blueprint = exampleBlueprint('launch_film')
  const settings = { action: LAUNCH_FILM_SCREENS_ACTION, address }
  // No step takes a track here, so the film's track is not asked for either.
  const steps = [
    { id: 'screens', name: '', kind: 'built_in', settings, reads: [], writes: 'screens' },
  ] as const
  const checked = blueprint && { blueprint, example: 'launch_film', steps, given: given(paths) }
  expect(checked && checkMaterials(checked).needsLine).toBe(needsLine)
})

test('music is never needed: without a track of its own the Post gets free music', () => {
  const parts = [{ id: 'music', kind: 'sound', role: 'music', from: { linked: 'music' } }] as const
  // Without an example, only the Part's own link can make a need.
  const check = (...paths: string[]) =>
    checkMaterials({ blueprint: { blueprint: 1, size: [1, 1], length: 1, parts }, given: given(paths) })
  expect(check('Music/a.mp3')).toEqual({ needs: [], needsLine: null, supplied: [] })
  // With a Music Folder linked, a track in Own counts as a song and leaves music at 0.
  expect(check('Own/a.mp3')).toMatchObject({
    needs: [],
    supplied: [
      { line: 'Each Post gets free background music from your Library. Link a song to use your own.' },
    ],
  })
})
