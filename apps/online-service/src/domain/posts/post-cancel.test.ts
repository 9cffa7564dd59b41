import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { livePipeline } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { addChannel, xAllowances } from '../channels.ts'
import { postChannels, posts } from './posts.ts'
import { passPublishing } from './publishing.ts'

test.each([
  [
    'is out on one Channel goes to no other',
    ['tiktok', 'instagram'],
    'published',
    ['published', 'scheduled'],
  ],
  ["waits for X's next month is cancelled", ['x'], 'expired', ['expired']],
  [
    'a Channel refused before the others is cancelled',
    ['facebook', 'instagram'],
    'expired',
    ['failed', 'expired'],
  ],
  [
    'a Channel refused after another took it is done',
    ['tiktok', 'facebook'],
    'published',
    ['published', 'failed'],
    DAY_MS,
  ],
] as const)('once its Pipeline is deleted, a Post that %s', async (_, platforms, state, on, later = 0) => {
  const { service, ask, join, makePage, passTime } = await testService()
  const { store } = service
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  store.insert(xAllowances, { pageId, ofAMonth: 0 })
  const channelIds = platforms.map(platform => {
    const account = platform === 'facebook' ? 'refuses' : 'posts'
    return addChannel(service, { pageId, platform, name: 'hollow', account }).id
  })
  const channelTimes = channelIds.slice(1).map(channelId => {
    return { channelId, time: '21:00', timeZone: 'Europe/London' }
  })
  const cadence = [{ period: 'day', time: '18:00', channelTimes }] as const
  const { pipeline, posts: planned } = livePipeline(service, pageId, { channelIds, cadence })
  const { id = '', slotAt = '' } = planned[0] ?? {}
  const pass = () => {
    for (let turn = 0; turn < 3; turn += 1) passPublishing(service)
  }
  store.change(posts, { id }, { state: 'scheduled' })
  store.change(postChannels, { postId: id }, { state: 'scheduled' })
  passTime(Date.parse(slotAt) - service.now())
  pass()
  passTime(later)
  pass()
  const path = `/pages/${pageId}/pipelines/${pipeline.id}`
  expect(await ask('DELETE', path, { token: noa.token })).toMatchObject({ status: 204 })
  passTime(DAY_MS)
  pass()
  expect(store.find(posts, { id })?.state).toBe(state)
  expect(store.list(postChannels, { postId: id }, 'rowid').map(row => row.state)).toEqual(on)
})
