import { expect, test } from 'vitest'
import { fittedLinks, rebasedLinks } from './link-edits.ts'

test('links to what is gone are dropped, and so is a left-out file whose Folder is no longer linked', () => {
  const folder = (id: string, parentId?: string) => ({ id, pageId: 'p', name: id, isBrand: false, parentId })
  const asset = (id: string, folderId: string) => ({ id, folderId })
  const library = {
    folders: [folder('music'), folder('calm', 'music'), folder('photos')],
    assets: [asset('song', 'calm'), asset('loaf', 'photos')],
  }
  const kept = [{ folderId: 'music' }, { leftOutAssetId: 'song' }, { assetId: 'loaf' }]
  expect(
    fittedLinks(library, [...kept, { folderId: 'gone' }, { assetId: 'gone' }, { leftOutAssetId: 'loaf' }]),
  ).toEqual(kept)
})

test('of two people who link at once, each keeps what they changed', () => {
  const links = (...ids: readonly string[]) => ids.map(folderId => ({ folderId }))
  const basedOn = links('music', 'photos')
  expect(rebasedLinks(basedOn, links('music', 'logo'), links('music', 'photos', 'loaf'))).toEqual(
    links('music', 'loaf', 'logo'),
  )
  expect(rebasedLinks(basedOn, links('music', 'photos', 'logo'), links('photos', 'logo'))).toEqual(
    links('photos', 'logo'),
  )
})
