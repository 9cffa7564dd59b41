import { expect, test } from 'vitest'
import { libraryOf } from '../../library/fixtures/library-of.ts'
import { LINK_CHOICES_SHOWN, linkedAssetsView, linkedFilesCount, linkPickerRows } from './linked-assets.ts'

const { view } = libraryOf('Brand/logo.png', 'Trip/Day/Hour/beach.png', 'Trip/words.LRC', 'Music/song.mp3')

test('the card lists what is linked and still there, with what is left out counted', () => {
  const links = [
    { assetId: 'gone' },
    { folderId: 'Trip/Day' },
    { leftOutAssetId: 'Trip/Day/Hour/beach.png' },
    { assetId: 'Music/song.mp3' },
  ]
  expect(linkedAssetsView(view, links).cards.map(({ name, detail }) => `${name}: ${detail}`)).toEqual([
    'Trip/Day: 1 Folder · 1 file · 1 not used',
    'song.mp3: Audio · 10 B · in Music',
  ])
})

test('the picker offers no Brand, and names the nearest linked Folder that something is used through', () => {
  const { rows } = linkPickerRows(view, [{ folderId: 'Trip' }, { folderId: 'Trip/Day' }], '')
  expect(rows.map(({ name, depth, ticked, disabled }) => [name, depth, ticked, disabled])).toEqual([
    ['Music', 0, false, false],
    ['Trip', 0, true, false],
    ['Day', 1, true, false],
    ['Hour', 2, true, true],
    ['beach.png', 0, false, true],
    ['song.mp3', 0, false, false],
    ['words.LRC', 0, false, true],
  ])
  expect(rows[4]?.detail).toBe('Image · 10 B · used through the Day Folder')
  expect(linkPickerRows(view, [], 'hour').rows).toMatchObject([{ depth: 0, detail: '1 file · in Trip/Day' }])
})

test('a Pipeline with 200 links can only unlink, and a long list is cut', () => {
  const many = libraryOf(...Array.from({ length: 200 }, (_, at) => `All/${at}.png`)).view
  const { rows, note } = linkPickerRows(
    many,
    many.assets.map(({ id }) => ({ assetId: id })),
    '',
  )
  expect(rows.filter(({ disabled }) => disabled).map(({ name }) => name)).toEqual(['All'])
  expect([rows.length, note]).toEqual([LINK_CHOICES_SHOWN, expect.stringContaining('of 201')])
})

test('only files linked on their own or right inside a linked Folder count as linked files', () => {
  const pipelines = [
    {
      id: 'p',
      name: '',
      linked: [{ folderId: 'Trip' }, { folderId: 'Music' }, { assetId: 'Music/song.mp3' }],
    },
  ]
  expect(linkedFilesCount({ ...view, pipelines }, 'p')).toEqual({
    audio: 1,
    pictures: 0,
    videos: 0,
    lyrics: 1,
  })
})
