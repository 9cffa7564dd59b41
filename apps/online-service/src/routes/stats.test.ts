import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { readBestTimesView } from '@vellora/records/stats/best-times-map.ts'
import {
  type HeadlineKey,
  type PageStatsRequest,
  readStatsView,
} from '@vellora/records/stats/stats-headline.ts'
import { readStatsPipelines } from '@vellora/records/stats/stats-pipelines.ts'
import { expect, test } from 'vitest'
import { addChannel } from '../domain/channels.ts'
import { addPipeline, type Pipeline } from '../domain/pipelines.ts'
import { addPost } from '../domain/posts/post-slots.ts'
import { postChannels, posts } from '../domain/posts/posts.ts'
import { testService } from '../fixtures/test-service.ts'

const PERIOD = { days: 7, platform: 'all' } as const

async function pageWithChannels() {
  const { service, ask, join, makePage, passTime } = await testService()
  const person = join('noa')
  const pageId = await makePage(person, 'Hollow Bakery')
  const [instagram, tiktok] = (['instagram', 'tiktok'] as const).map(
    platform => addChannel(service, { pageId, platform, name: platform }).id,
  )
  if (!instagram || !tiktok) throw new Error('The Page has two Channels.')

  async function read(path: string, asked: Partial<PageStatsRequest> = {}) {
    const query = new URLSearchParams(
      Object.entries({ ...PERIOD, ...asked }).map(([name, value]) => [name, String(value)]),
    )
    return (await ask('GET', `/pages/${pageId}/stats${path}?${query}`, { token: person.token })).body
  }
  return {
    ...{ service, pageId, instagram, tiktok, passTime },
    call: (method: string, path: string) => ask(method, `/pages/${pageId}${path}`, { token: person.token }),
    pipeline: (given: Partial<Pipeline> = {}) =>
      addPipeline(service, { pageId, name: 'Bread', state: 'live', channelIds: [instagram], ...given }),
    /** One Post a day, from so many days ago until today. */
    publish(pipeline: Pipeline, days: number) {
      for (let day = 0; day < days; day++) {
        const publishedAt = new Date(service.now() - day * DAY_MS - 1).toISOString()
        const { id: postId } = addPost(service, pipeline, { slotAt: publishedAt, state: 'published' })
        service.store.change(postChannels, { postId }, { state: 'published', publishedAt })
      }
    },
    async headline(asked: Partial<PageStatsRequest> = {}) {
      const view = readStatsView(await read('', asked), { ...PERIOD, ...asked, pageId })
      if (!view.ok) throw new Error('The headline is unreadable.')
      const { cards } = view.value.headline
      return (wanted: HeadlineKey) => cards.find(({ key }) => key === wanted)
    },
    async byPipeline() {
      const view = readStatsPipelines(await read('/pipelines'), { ...PERIOD, pageId })
      return view.ok ? view.value.pipelines : []
    },
    async slotHours(asked: Partial<PageStatsRequest>) {
      const view = readBestTimesView(await read('/best-times', asked), { ...PERIOD, ...asked, pageId })
      const cells = view.ok ? view.value.map.rows.flat() : []
      return [...new Set(cells.flatMap(({ hour, slots }) => (slots.length > 0 ? [hour] : [])))]
    },
  }
}

test('days are compared with those before as these stood then, not with all that came in since', async () => {
  const { pipeline, publish, headline, passTime } = await pageWithChannels()
  const bread = pipeline()
  publish(bread, 20)
  const then = await headline()
  passTime(7 * DAY_MS)
  publish(bread, 7)
  const now = await headline()
  for (const key of ['views', 'followers'] as const) {
    const [before, after] = [then(key)?.value ?? 0, now(key)?.value ?? 0]
    // Close to, since the service says 0 where rounding gives -0.
    expect(now(key)?.change?.value).toBeCloseTo(Math.round((after / before - 1) * 100))
  }
  expect(now('engagement')?.change?.text).toMatch(/^[+−]?\d+\.\d points$/)
})

test('Stories that had only begun are not compared, on a Page that published Reels long before', async () => {
  const { pipeline, publish, headline, byPipeline } = await pageWithChannels()
  publish(pipeline(), 20)
  const stories = pipeline({ format: 'story' })
  publish(stories, 8)
  const changes = async (asked: Partial<PageStatsRequest>) => {
    const card = await headline(asked)
    return (['views', 'skipped', 'followers'] as const).map(key => card(key)?.change != null)
  }
  expect(await changes({ tab: 'stories' })).toEqual([false, false, false])
  expect(await changes({ pipeline: stories.id })).toEqual([false, false, false])
  expect(await changes({ tab: 'feed' })).toEqual([true, false, true])
  expect((await byPipeline()).map(({ change }) => change !== null)).toEqual([true, false])
})

test('the cards of By Pipeline add up to the headline, also once a Pipeline was deleted', async () => {
  const { pipeline, publish, headline, byPipeline, call } = await pageWithChannels()
  const [bread, cake] = [pipeline(), pipeline({ name: 'Cake' })]
  pipeline({ name: 'Unused', deletedAt: new Date().toISOString() })
  publish(bread, 5)
  publish(cake, 3)
  expect(await call('DELETE', `/pipelines/${cake.id}`)).toMatchObject({ status: 204 })
  const rows = await byPipeline()
  expect(rows.map(({ name }) => name)).toEqual(['Bread', 'Cake'])
  expect(sumOf(rows.map(({ views }) => views ?? 0))).toBe((await headline())('views')?.value)
})

test('what went out on YouTube still counts after it is disconnected, and weighs on no other number', async () => {
  const { service, pageId, instagram, pipeline, publish, headline, byPipeline, call } =
    await pageWithChannels()
  const { id: youtube } = addChannel(service, { pageId, platform: 'youtube', name: 'youtube' })
  const both = pipeline({ channelIds: [instagram, youtube] })
  publish(pipeline({ name: 'Films', channelIds: [youtube] }), 20)
  publish(both, 20)
  const onInstagram = await headline({ platform: 'instagram' })
  expect(await call('POST', `/channels/${youtube}/disconnect`)).toMatchObject({ status: 200 })

  const onAll = await headline()
  for (const key of ['views', 'engagement'] as const) {
    const { value, change } = onInstagram(key) ?? {}
    expect(onAll(key)).toMatchObject({ value, change })
  }
  expect(onAll('views')?.note).toBe('14 Posts published')
  const why = "YouTube's numbers were deleted when it was disconnected."
  expect((await headline({ platform: 'youtube' }))('views')).toMatchObject({ value: null, why })
  const [bread, films] = await byPipeline()
  expect(films).toMatchObject({ name: 'Films', posts: 7, views: null, why })
  expect(bread).toMatchObject({ posts: 7, views: onInstagram('views')?.value, why: null })
})

test("Best times outline a Channel's own time, and for all platforms the first", async () => {
  const { pipeline, slotHours, instagram, tiktok } = await pageWithChannels()
  const channelTimes = [{ channelId: tiktok, time: '20:00', timeZone: 'Europe/London' }]
  pipeline({
    channelIds: [instagram, tiktok],
    cadence: [{ period: 'day', time: '09:00', channelTimes }],
  })
  expect(await slotHours({ platform: 'tiktok' })).toEqual([20])
  expect(await slotHours({ platform: 'instagram' })).toEqual([9])
  expect(await slotHours({})).toEqual([9])
})

test('a Post that is out on one of its Channels counts as published, and not as one that is cancelled', async () => {
  const { service, pipeline, call, instagram, tiktok } = await pageWithChannels()
  const slotAt = new Date(service.now() + DAY_MS).toISOString()
  const { id: postId } = addPost(service, pipeline({ channelIds: [instagram, tiktok] }), {
    slotAt,
    state: 'failed',
  })
  service.store.change(postChannels, { postId, channelId: instagram }, { state: 'published' })
  expect(await call('GET', '/pipelines-list')).toMatchObject({
    body: { pipelines: [{ publishedPosts: 1, posts: [{ id: postId, out: true }] }] },
  })
})

test('what waits for approval after its time is counted among what goes with its Pipeline', async () => {
  const { service, pipeline, call } = await pageWithChannels()
  const bread = pipeline()
  const [late, ahead] = [-1, 1].map(days => {
    const slotAt = new Date(service.now() + days * DAY_MS).toISOString()
    return addPost(service, bread, { slotAt, state: 'needs_approval' }).id
  })
  expect(await call('GET', '/pipelines-list')).toMatchObject({
    body: { pipelines: [{ lateApprovals: 1, posts: [{ id: ahead }] }] },
  })
  await call('DELETE', `/pipelines/${bread.id}`)
  expect(service.store.find(posts, { id: late ?? '' })?.state).toBe('expired')
})
