import { setLinks } from '@vellora/online-service/domain/library.ts'
import { testLibrary } from '@vellora/online-service/fixtures/test-library.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { expect, test } from 'vitest'
import { onlineAssetLink, onlineLibraryView } from '../library-cache/library-source.ts'
import { onlineLibraryUpload } from '../library-cache/library-upload.ts'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { onlineAssetActions } from './asset-actions-source.ts'
import { readLibraryText, saveLibraryText, TEXT_PREVIEW_BYTES } from './library-text.ts'

const FULL = 'a'.repeat(TEXT_PREVIEW_BYTES)

async function texts() {
  const world = await testLibrary()
  const online = signedInAt(world.address, world.token)
  const deps = {
    fetch,
    links: onlineAssetLink(online),
    library: onlineLibraryView(online),
    upload: onlineLibraryUpload({ ...online, allowLoopback: world.address }),
    saveLinked: onlinePipelines(online).saveLinked,
    remove: onlineAssetActions(online).remove,
  }
  const songs = world.folder('Songs')
  return { ...world, deps, songs, apart: { folderId: songs, name: 'Lyrics (copy).txt' } }
}

test.each([
  ['UTF-8 with a mark', Buffer.from('\uFEFFשלום'), 'שלום', false],
  ['UTF-16', Buffer.from('\uFEFFשלום', 'utf16le'), 'שלום', false],
  ['big-endian UTF-16', Buffer.from('\uFEFFשלום', 'utf16le').swap16(), 'שלום', false],
  ['the Hebrew code page', Buffer.from([0xf9, 0xec, 0xe5, 0xed]), 'שלום', false],
  ['exactly the most bytes', Buffer.from(FULL), FULL, false],
  ['a character across the limit', Buffer.from(`${FULL.slice(2)}€`), FULL.slice(2), true],
])('a text in %s is read', async (_, bytes, text, cut) => {
  const links = { link: async () => ({ url: 'https://storage.test/a', expiresAt: '' }) }
  const headers = { 'content-length': String(bytes.length) }
  const deps = { links, fetch: async () => new Response(bytes, { headers }) }
  expect(await readLibraryText(deps, 'p', 'a')).toEqual({ text, cut })
})

test.each(['assetId', 'leftOutAssetId'] as const)(
  'saved words take the place of the old Asset, also in a link by %s',
  async key => {
    const { deps, pageId, songs, apart, asset, link } = await texts()
    const old = asset(songs, 'Lyrics.txt', 'document')
    link([{ folderId: songs }, key === 'assetId' ? { assetId: old } : { leftOutAssetId: old }])
    const saved = await saveLibraryText(deps, pageId, old, 'New words', apart)

    const { assets, pipelines } = await deps.library.view(pageId)
    const id = assets[0]?.id ?? ''
    expect(saved).toEqual({ ok: true, assetId: id, oldKept: false })
    expect(assets).toMatchObject([{ folderId: songs, name: 'Lyrics.txt' }])
    expect(pipelines[0]?.linked).toEqual([{ folderId: songs }, { [key]: id }])
    expect(await readLibraryText(deps, pageId, id)).toEqual({ text: 'New words', cut: false })
  },
)

test('of two people who edit the same words, neither loses any', async () => {
  const { deps, pageId, songs, apart, asset } = await texts()
  const old = asset(songs, 'Lyrics.txt', 'document')
  const first = await saveLibraryText(deps, pageId, old, 'Hers', apart)
  const second = await saveLibraryText(deps, pageId, old, 'His', apart)
  expect([first, second]).toMatchObject([{ ok: true }, { ok: true, isApart: true }])
  const { assets } = await deps.library.view(pageId)
  const words = assets.map(
    async ({ id, name }) => [name, (await readLibraryText(deps, pageId, id))?.text] as const,
  )
  expect(new Map(await Promise.all(words))).toEqual(
    new Map([
      ['Lyrics.txt', 'Hers'],
      ['Lyrics (copy).txt', 'His'],
    ]),
  )
})

test('words that not every Pipeline could be given are saved nowhere, and can be saved again', async () => {
  const { deps, pageId, songs, apart, asset, link, service } = await texts()
  const old = asset(songs, 'Lyrics.txt', 'document')
  link([{ assetId: old }])
  const { pipeline } = livePipeline(service, pageId)
  setLinks(service.store, pipeline.id, [{ assetId: old }])
  const before = await deps.library.view(pageId)
  let calls = 0
  const saveLinked: typeof deps.saveLinked = async (...given) => {
    if (++calls === 2) throw new Error('The connection broke off.')
    await deps.saveLinked(...given)
  }
  expect(await saveLibraryText({ ...deps, saveLinked }, pageId, old, 'New words', apart)).toEqual({
    ok: false,
    message: 'The connection broke off.',
  })
  expect(await deps.library.view(pageId)).toEqual({ ...before, asOf: expect.any(String) })
  expect(await saveLibraryText({ ...deps, saveLinked }, pageId, old, 'New words', apart)).toMatchObject({
    ok: true,
  })
})

test('words are not saved over a file of which only the start was read', async () => {
  const { deps, pageId, songs, apart, asset } = await texts()
  const long = asset(songs, 'Novel.txt', 'document', `${FULL}!`)
  expect(await readLibraryText(deps, pageId, long)).toEqual({ text: FULL, cut: true })
  expect(await saveLibraryText(deps, pageId, long, 'Short', apart)).toMatchObject({
    message: expect.stringContaining('longer than'),
  })
})
