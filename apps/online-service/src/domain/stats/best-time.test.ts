import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { livePipeline } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { goesOutAt } from '../posts/post-times.ts'
import { postChannels } from '../posts/posts.ts'
import { applyBestTimes } from './best-time.ts'

test('while Best time learns, each Post tries another hour, the same one at a second pick-up', async () => {
  const { service, join, makePage } = await testService()
  const pageId = await makePage(join('noa'), 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(service, pageId, { bestTime: true })

  const hoursOff = posts.slice(1).map(post => {
    applyBestTimes(service, pipeline, post)
    applyBestTimes(service, pipeline, post)
    return (Date.parse(goesOutAt(service.store, post)) - Date.parse(post.slotAt)) / HOUR_MS
  })
  expect(hoursOff).toEqual([-1, 0])
})

test('a Channel that a person put on another day stays there when the Post is picked up', async () => {
  const { service, join, makePage } = await testService()
  const pageId = await makePage(join('noa'), 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(service, pageId, { bestTime: true })
  const publishAt = new Date(service.now() + 9 * DAY_MS).toISOString()
  for (const post of posts) {
    service.store.change(postChannels, { postId: post.id }, { publishAt })
    applyBestTimes(service, pipeline, post)
    expect(goesOutAt(service.store, post)).toBe(publishAt)
  }
})
