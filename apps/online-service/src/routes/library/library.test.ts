import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { LIBRARY_GRACE_DAYS } from '@vellora/records/library/library-room.ts'
import { expect, test } from 'vitest'
import { assetsOf, libraryRooms } from '../../domain/library.ts'
import { posts } from '../../domain/posts/posts.ts'
import { testLibrary } from '../../fixtures/test-library.ts'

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
