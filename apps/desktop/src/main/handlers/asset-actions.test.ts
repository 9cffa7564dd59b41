import { readFileSync } from 'node:fs'
import {
  addAsset,
  addFolder,
  assets,
  foldersOf,
  libraryRooms,
} from '@vellora/online-service/domain/library.ts'
import { testAccess } from '@vellora/online-service/fixtures/test-access.ts'
import { expect, test } from 'vitest'
import { onlineAssetActions } from '../../library/asset-actions-source.ts'
import { ASSET_ACTIONS_CHANNELS as ACTIONS } from '../../library/window-calls.ts'
import { signedInAt } from '../../session/fixtures/test-service.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { assetActionsHandlers } from './asset-actions.ts'

/** Each Page has the Folder "Photos" with the Asset "Menu.txt". */
async function twoLibraries() {
  const { service, address, people, places, otherPage } = await testAccess()
  const as = (who: 'manager' | 'editor') =>
    askHandlers(assetActionsHandlers(onlineAssetActions(signedInAt(address, people[who].token))))
  const { pageId = '', assetId = '', folderId = '' } = places
  const brandId = foldersOf(service.store, pageId)[0]?.id ?? ''
  return {
    service,
    as,
    ask: as('manager'),
    pageId,
    assetId,
    folderId,
    brandId,
    other: otherPage.pageId ?? '',
  }
}

test('a copy is separate from its Asset, and goes into the Folder of the same name, made when there is none', async () => {
  const { service, ask, pageId, assetId, folderId, other } = await twoLibraries()
  await ask(ACTIONS.renameFolder, pageId, folderId, ' Menus ')
  await ask(ACTIONS.rename, pageId, assetId, 'Spring.txt')
  expect(await ask(ACTIONS.copy, pageId, assetId, other)).toEqual({
    ok: true,
    value: { pageName: 'Slow Garden', folderName: 'Menus' },
  })
  await ask(ACTIONS.paste, pageId, assetId, pageId, folderId, 'Spring (copy).txt')
  expect(service.store.list(assets, { pageId }, 'addedAt, rowid').map(({ name }) => name)).toEqual([
    'Spring.txt',
    'Spring (copy).txt',
  ])

  const holds = service.store.list(assets, { pageId }).map(({ id }) => id)
  expect(await ask(ACTIONS.removeFolder, pageId, folderId, holds.slice(1))).toMatchObject({
    message: expect.stringContaining('has put more into that Folder'),
  })
  expect(await ask(ACTIONS.removeFolder, pageId, folderId, holds)).toEqual({ ok: true, value: null })
  expect(service.store.list(assets, { pageId })).toEqual([])
  const copy = service.store.find(assets, { pageId: other, name: 'Spring.txt' })
  expect(readFileSync(service.files.pathOf(copy?.fileId ?? ''), 'utf8')).toBe('Menu')
})

test('each refusal has its sentence', async () => {
  const { service, as, ask, pageId, assetId, folderId, brandId, other } = await twoLibraries()
  const { store } = service
  const chain = [folderId]
  for (const name of ['2', '3', '4', '5'])
    chain.push(addFolder(store, pageId, name, { parentId: chain.at(-1) }).id)
  const loose = addFolder(store, pageId, 'Loose').id
  addAsset(service, { pageId, folderId: chain[2] ?? '', name: 'Unfinished.mp4', type: 'video', size: 9 })
  store.insert(libraryRooms, { pageId: other, maxBytes: 4, overSince: null })
  store.insert(libraryRooms, { pageId, maxBytes: 1, overSince: null })
  const otherBrand = foldersOf(store, other)[0]?.id

  const refusals = [
    [ask(ACTIONS.move, pageId, '../x', folderId), "That is not an Asset of Vellora's."],
    [ask(ACTIONS.move, pageId, assetId, otherBrand), 'That Folder is not there any more.'],
    [ask(ACTIONS.remove, pageId, 'gone'), 'Someone may have deleted it.'],
    [ask(ACTIONS.paste, pageId, assetId, pageId, folderId, ' '), 'Give the Asset a name.'],
    [ask(ACTIONS.copy, pageId, assetId, pageId), 'Pick another Page'],
    [ask(ACTIONS.copy, pageId, assetId, other), "That Page's Library is full (4 "],
    [ask(ACTIONS.paste, pageId, assetId, pageId, loose, null), 'is over its storage'],
    [as('editor')(ACTIONS.copy, pageId, assetId, other), 'of both Pages'],
    [ask(ACTIONS.makeFolder, pageId, 'New'), "That is not a Folder of Vellora's."],
    [ask(ACTIONS.makeFolder, pageId, 'a/b', null), 'or hold a slash'],
    [ask(ACTIONS.makeFolder, pageId, 'photos', null), 'already has that name'],
    [ask(ACTIONS.makeFolder, pageId, 'New', brandId), 'holds no other Folder'],
    [ask(ACTIONS.makeFolder, pageId, 'New', otherBrand), 'not in the Library any more'],
    [ask(ACTIONS.moveFolder, pageId, folderId, chain[2]), 'inside itself'],
    [ask(ACTIONS.moveFolder, pageId, folderId, loose), 'up to 5 deep'],
    [ask(ACTIONS.renameFolder, pageId, loose, 'brand'), 'already has that name'],
    [ask(ACTIONS.renameFolder, pageId, brandId, 'Logos'), 'The Brand folder stays'],
    [ask(ACTIONS.removeFolder, pageId, brandId, []), 'never deleted'],
    [ask(ACTIONS.removeFolder, pageId, folderId, []), 'still being added'],
  ] as const
  for (const [answer, words] of refusals) {
    expect(await answer).toEqual({
      ok: false,
      message: expect.stringContaining(words),
      retryable: words === 'still being added',
    })
  }
  expect(await ask(ACTIONS.moveFolder, pageId, chain[1], loose)).toMatchObject({ ok: true })
})
