import { expect, test } from 'vitest'
import type { AssetType } from '../library/library.ts'
import type { Recipe } from '../recipes/recipe.ts'
import { memberFilesOf } from './member-files.ts'

const folders = [
  { id: 'brand', pageId: 'p', name: 'Brand', isBrand: true },
  { id: 'shots', pageId: 'p', name: 'Shots', isBrand: false },
  { id: 'music', pageId: 'p', name: 'MUSIC', isBrand: false },
  { id: 'calm', pageId: 'p', name: 'Calm', isBrand: false, parentId: 'music' },
]
const assets = [
  asset('shots', 'clip 10', 'video'),
  asset('shots', 'clip 2', 'video'),
  asset('shots', 'Clip 1', 'video'),
  asset('shots', 'beach', 'image'),
  asset('shots', 'own song', 'audio'),
  asset('shots', 'letters', 'font'),
  asset('brand', 'logo', 'image'),
  asset('calm', 'bed', 'audio'),
]
const links = [{ folderId: 'shots' }, { folderId: 'music' }]

test.each([
  ['videos', ['Clip 1', 'clip 2', 'clip 10']],
  ['pictures', ['beach']],
  ['logo', ['logo']],
  ['music', ['bed']],
  ['song', ['own song']],
  ['texts', []],
  ['constructor', []],
])('the %s of a Pipeline are %j', (kind, names) => {
  expect(memberFilesOf({ folders, assets }, links, kind).map(({ name }) => name)).toEqual(names)
})

test.each([
  ['any sound file of a Folder', [{ folderId: 'shots' }], undefined, []],
  ['a song that is linked alone', [{ folderId: 'shots' }, { assetId: 'own song' }], undefined, ['own song']],
  ['the voice of its Recipe', [{ assetId: 'own song' }], 'song', []],
])('the music of a Pipeline without a Music Folder: %s', (_, linked, other, names) => {
  const settings = { action: 'member_files', linked: other }
  const recipe: Recipe = {
    steps: [{ id: 'voice', name: '', kind: 'built_in', settings, reads: [], writes: 'voice' }],
  }
  expect(memberFilesOf({ folders, assets }, linked, 'music', recipe).map(({ name }) => name)).toEqual(names)
})

function asset(folderId: string, name: string, type: AssetType) {
  return { id: name, pageId: 'p', folderId, name, type, size: 1 }
}
