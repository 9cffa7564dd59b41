import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { LIBRARY_GRACE_DAYS } from '@vellora/records/library/library-room.ts'
import { type LibraryView, libraryNow, readLibraryView } from '@vellora/records/library/library-view.ts'
import { expect, test } from 'vitest'
import { ASSET_ENDINGS, assets, assetsOf, folders, libraryRooms } from '../../domain/library.ts'
import { people } from '../../domain/people/people.ts'
import { addVersion } from '../../domain/posts/post-versions.ts'
import { posts, postVersions } from '../../domain/posts/posts.ts'
import { testLibrary } from '../../fixtures/test-library.ts'
import { TEST_VERSION } from '../../fixtures/test-pipelines.ts'

test('a Library that holds too much for a month loses its oldest files, but none that Posts under way use', async () => {
  const { service, pageId, pipelineId, folder, asset, link, passTime } = await testLibrary()
  const [used, unused] = [folder('Used'), folder('Unused')]
  link([{ folderId: used }])
  const [first, second, third] = [
    asset(used, 'first.png', 'image', '12345'),
    asset(unused, 'second.png', 'image', '12345'),
    asset(unused, 'third.png', 'image', '12345'),
  ]
  service.store.insert(libraryRooms, { pageId, maxBytes: 12, overSince: null })
  const leftAfter = (days: number) => {
    passTime(days * DAY_MS)
    const [next] = service.store.list(posts, { pipelineId }, 'slotAt DESC')
    service.store.change(posts, { id: next?.id ?? '' }, { state: 'needs_approval' })
    for (const { timePasses } of service.areas) timePasses?.(service)
    return assetsOf(service.store, pageId).map(({ id }) => id)
  }
  expect(leftAfter(0)).toEqual([first, second, third])
  expect(leftAfter(LIBRARY_GRACE_DAYS - 1)).toHaveLength(3)
  expect(leftAfter(1)).toEqual([first, third])
  expect(leftAfter(0)).toEqual([first, third])
  expect(service.store.find(libraryRooms, { pageId })?.overSince).toBeNull()
})

test('files that were renamed to names without an ending get one', async () => {
  const { service, pageId, brandId, asset } = await testLibrary()
  asset(brandId, 'Beach morning', 'image')
  asset(brandId, 'St. Ives 3.MOV', 'video')
  asset(brandId, 'Our song.', 'audio')
  asset(brandId, 'Prices', 'document')
  service.store.run(ASSET_ENDINGS)
  const names = assetsOf(service.store, pageId).map(({ name }) => name)
  expect(names).toEqual(['Beach morning.jpg', 'St. Ives 3.MOV', 'Our song..mp3', 'Prices'])
})

test('a Library that was read before is brought up to date by what has changed since', async () => {
  const { service, address, token, pageId, brandId, folder, asset, pipelineId } = await testLibrary()
  const { store } = service
  const read = async (since = '') => {
    const url = `${address}/pages/${pageId}/library?since=${since}`
    const answer = await fetch(url, { headers: { authorization: `Bearer ${token}` } })
    const view = readLibraryView(await answer.json(), pageId)
    if (!view.ok) throw new Error(view.problems.join())
    return view.value
  }
  const [post] = store.list(posts, { pipelineId })
  if (!post) throw new Error('The Pipeline has no Post.')
  const songs = folder('Songs')
  const [first, second, third] = ['1.png', '2.png', '3.png'].map(name => asset(brandId, name, 'image'))
  const addedBy = store.find(people, { username: 'noa' })?.id ?? ''
  store.change(assets, { id: second ?? '' }, { savedFromPost: post.id, addedBy })
  store.change(posts, { id: post.id }, { state: 'creating' })

  const changes: Readonly<Record<string, () => unknown>> = {
    nothing: () => {},
    'a new name': () => store.change(assets, { id: first ?? '' }, { name: 'one.png' }),
    'a new file': () => asset(songs, '4.png', 'image'),
    'the cover of the Post it was saved from': () =>
      addVersion(service, { ...post, state: 'creating' }, TEST_VERSION, {
        cover: { source: 'frame', ms: 0, bytes: 5, frames: [] },
        reel: null,
      }),
    'another cover': () =>
      store.change(
        postVersions,
        { postId: post.id },
        { cover: { source: 'frame', ms: 9, bytes: 6, frames: [] } },
      ),
    'the name of who added it': () => store.change(people, { id: addedBy }, { username: 'noa_levi' }),
    'a Post that is gone': () => store.remove(posts, { id: post.id }),
    'a deleted file': () => store.remove(assets, { id: third ?? '' }),
    'a deleted Folder': () => store.remove(folders, { id: songs }),
  }
  let known: LibraryView = await read()
  for (const [change, make] of Object.entries(changes)) {
    make()
    const since = await read(known.asOf)
    expect(since.assets.length, change).toBeLessThan(2)
    known = libraryNow(known, since)
    expect(known, change).toEqual(await read())
  }
  expect(known.assets).toHaveLength(2)

  const ofAnotherRun = known.asOf?.replace(/^[^/]+/, 'other')
  expect(await read(ofAnotherRun)).toEqual(known)
})
