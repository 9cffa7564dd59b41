/*
 * Tests the Stats source against a running test service, so requests, answers and the checks on
 * both are exercised together. publishedPage prepares a Page whose Posts have known ages, and
 * tests move the service's clock or change stored rows to reach other periods. The last test
 * instead uses a stub server with one fixed answer, to look at the requests themselves and at how
 * a wrong answer is refused.
 */
import { addChannel, channels } from '@vellora/online-service/domain/channels.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addPost } from '@vellora/online-service/domain/posts/post-slots.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { postChannels } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline, TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { FEED_TABS } from '@vellora/records/calendar/feed-tabs.ts'
import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { STATS_PERIODS } from '@vellora/records/stats/stats-headline.ts'
import { DEFAULT_POST_SORT, sortStatsPosts } from '@vellora/records/stats/stats-posts.ts'
import { expect, test } from 'vitest'
import { ideaStatsReader } from '../making/sources/idea-stats.ts'
import { signedInAt, startTestService } from '../session/fixtures/test-service.ts'
import { onlineStats } from './stats-source.ts'

// There is no expect here: the source rejects an answer of the wrong shape, and a rejected await
// fails the test. The loops go through the periods, three platform choices and the tabs, with and
// without a Pipeline.
test('whatever is asked of a Page that published is answered about exactly that', async () => {
  const { pageId, source, reels } = await publishedPage()
  for (const days of STATS_PERIODS) {
    for (const platform of ['all', 'instagram', 'x'] as const) {
      await source.bestTimes(pageId, days, platform, reels.id)
      for (const tab of FEED_TABS) {
        await source.headline(pageId, days, platform, reels.id, tab)
        await source.posts(pageId, days, platform, null, tab)
        await source.pipelines(pageId, days, platform, tab)
      }
    }
  }
})

test('numbers grow from what was published, and what a platform does not tell has a reason', async () => {
  const { online, pageId, source, reels, stories } = await publishedPage()
  const { posts } = await source.posts(pageId, 7, 'all', null)
  // The Story shared from a Reel is filtered out by its story field, which leaves the Reel's own
  // row.
  const [reel] = posts.filter(({ pipelineId, story }) => pipelineId === reels.id && !story)
  // The Reel's total has no reason although X gives no numbers, because Instagram's still fill it;
  // the reason stands at X alone.
  expect(reel).toMatchObject({
    cells: { views: { why: null }, engagement: { why: null } },
    platforms: [
      { platform: 'instagram' },
      { platform: 'x', cells: { views: { why: 'X gives Vellora no numbers.' } } },
    ],
  })
  expect(posts.filter(({ sharedFromReel }) => sharedFromReel)).toHaveLength(6)
  // Asks for the two highest rows. They must equal the first two of the full list sorted here, and
  // more must count the rest.
  const highest = await source.posts(pageId, 7, 'all', null, 'all', { ...DEFAULT_POST_SORT, rows: 2 })
  expect(highest).toMatchObject({
    posts: sortStatsPosts(posts, DEFAULT_POST_SORT).slice(0, 2),
    top: { ...DEFAULT_POST_SORT, more: posts.length - 2 },
  })
  const [story] = (await source.posts(pageId, 7, 'all', stories.id, 'stories')).posts
  expect(story?.cells.engagement.why).toBe('Stories have no Engagement rate.')

  const { headline, platforms } = await source.headline(pageId, 7, 'all', null, 'feed')
  const [views, engagement, followers] = headline.cards
  expect(platforms).toEqual(['instagram', 'x'])
  // The feed tab counts the six Reels and leaves out the Story. The change is null because the
  // Page has no earlier period to compare with.
  expect(views).toMatchObject({ note: '6 Posts published', change: null })
  const both = await source.headline(pageId, 7, 'all', null, 'all')
  // A Reel and the Story shared from it are rows of the same Post, so rows are reduced to distinct
  // ids before they are compared with the card's count.
  const published = new Set(posts.map(({ postId }) => postId)).size
  expect(both.headline.cards[0]?.note).toBe(`${published} Posts published`)
  expect(engagement?.value).toBeGreaterThan(0)
  expect(followers?.note).toMatch(/^across 3 Channels · [\d,]+ followers now$/)
  const rows = (await source.pipelines(pageId, 7, 'all', 'feed')).pipelines
  // The Story Pipeline has nothing in the feed tab but keeps its row, with a count and a share of
  // 0.
  expect(rows.map(({ posts: count, share }) => [count, share])).toEqual([
    [6, 1],
    [0, 0],
  ])
  const { map } = await source.bestTimes(pageId, 7, 'all', null)
  expect(map.rows.flat().filter(({ rank }) => rank !== null)).toHaveLength(3)
  expect(map.rows.flat().filter(({ slots }) => slots.includes('Daily bread'))).toHaveLength(7)

  // The oldest Post is 4 days and 6 hours old, so after 21 more days it is 25 days old: outside 7
  // days, but still inside the 28 asked for next.
  online.passTime(21 * DAY_MS)
  const later = (await source.posts(pageId, 28, 'all', null)).posts.find(
    ({ postId }) => postId === reel?.postId,
  )
  expect(later?.cells.views.value).toBeGreaterThan(reel?.cells.views.value ?? 0)
  const logged: string[] = []
  const ideas = ideaStatsReader({ stats: source, log: line => logged.push(line), now: online.service.now })
  // The empty objects check that there are three best and three worst, not what they hold.
  expect(await ideas(pageId, reels.id)).toMatchObject({ days: 90, best: [{}, {}, {}], worst: [{}, {}, {}] })
  expect(await ideas(pageId, stories.id)).toBeUndefined()
  // The Story Pipeline's undefined is therefore a normal answer and not a failed read, which would
  // have left a line in the log, as the unknown Page does next.
  expect(logged).toEqual([])
  await ideas('gone', reels.id)
  expect(logged).toEqual([
    "The Pipeline's Stats could not be read, so the Idea step goes without them: That Page is not there any more.",
  ])
})

test('nothing is held against a period in which the Page had only begun to publish', async () => {
  const { online, pageId, source } = await publishedPage()
  // Three Reels are now older than 7 days, at 7, 8 and 9 days, so the period before this one holds
  // Posts. It is still not compared, because the Page began to publish in the middle of it.
  online.passTime(5 * DAY_MS)
  const changes = async () =>
    (await source.headline(pageId, 7, 'all', null, 'feed')).headline.cards.map(
      ({ change }) => change !== null,
    )
  expect(await changes()).toEqual([false, false, false, false])
  const [first] = online.service.store.list(postChannels, { state: 'published' }, 'publishedAt')
  // Twenty days ago lies before the 14 days that the two periods cover, so the Page now counts as
  // publishing throughout the earlier one.
  const publishedAt = new Date(online.service.now() - 20 * DAY_MS).toISOString()
  online.service.store.change(postChannels, { postId: first?.postId ?? '' }, { publishedAt })
  // One Post may have brought no follower, and nothing is compared with none.
  expect(await changes()).toEqual([true, true, expect.any(Boolean), true])
})

test('only platforms that never tell how long people watch are said not to', async () => {
  const { online, pageId, source, reels } = await publishedPage()
  const { service } = online
  const watched = async () => (await source.headline(pageId, 7, 'all', reels.id, 'feed')).headline.cards[3]
  const note = 'Instagram only. The other platforms do not tell how long people watch.'
  expect(await watched()).toMatchObject({ note })

  const [x] = service.store.list(channels, { pageId, platform: 'x' })
  const { id: channelId } = addChannel(service, { pageId, platform: 'youtube', name: 'hollow' })
  const publishedAt = new Date(service.now()).toISOString()
  // Moves X's rows to the YouTube Channel, so no platform that withholds watch time is left. They
  // are published at this very moment, and the note must stay empty for YouTube even so.
  service.store.change(postChannels, { channelId: x?.id ?? '' }, { channelId, publishedAt })
  expect(await watched()).toMatchObject({ note: '' })
})

test('a request names only what was asked, and another answer is refused by its name', async () => {
  // One answer serves the four requests: the status is good and the pageId is right, but the rest
  // is missing, so the refusals come from the checks on the content.
  const { address, calls } = await startTestService(() => ({ status: 200, json: { pageId: 'p' } }))
  const source = onlineStats(signedInAt(address))
  // allSettled waits for the four in spite of the rejections and keeps their order, which the list
  // of messages below relies on.
  const refused = await Promise.allSettled([
    source.headline('p', 7, 'all', null),
    source.posts('p', 90, 'x', 'l', 'feed'),
    source.bestTimes('p', 28, 'all', null),
    source.pipelines('p', 28, 'all'),
  ])
  // The requests run side by side and may arrive in any order, hence the sorting. A null Pipeline
  // is left out of the address, a tab not given is sent as "all", and best-times has no tab.
  expect(calls.map(({ route }) => route).toSorted()).toEqual([
    'GET /pages/p/stats/best-times?days=28&platform=all',
    'GET /pages/p/stats/pipelines?days=28&platform=all&tab=all',
    'GET /pages/p/stats/posts?days=90&platform=x&pipeline=l&tab=feed',
    'GET /pages/p/stats?days=7&platform=all&tab=all',
  ])
  // Splitting at the colon drops the error's class name in front and whatever follows a second
  // colon.
  expect(refused.map(each => each.status === 'rejected' && String(each.reason).split(':')[1])).toEqual([
    ' The online service sent something that is not the Stats of this Page',
    ' The online service sent something that is not the Post table of this Page',
    ' The online service sent something that is not the Best times of this Page',
    ' The online service sent something that is not the By Pipeline of this Page',
  ])
})

/** A Page with six Reels that were Stories too, and a Story, all of the last days. */
async function publishedPage() {
  // The steps build on one another: the Page needs a member, the Pipelines need the Page and its
  // Channels, and the Posts need their Pipeline.
  const online = await testService()
  const { service } = online
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const x = addChannel(service, { pageId, platform: 'x', name: 'hollow' })
  const instagram = addChannel(service, { pageId, platform: 'instagram', name: 'hollow' })
  const channelIds = [instagram.id, x.id]
  const { pipeline: reels } = livePipeline(service, pageId, { channelIds, alsoStory: true })
  const { pipeline: stories } = livePipeline(service, pageId, { name: 'Fresh now', format: 'story' })
  // Places 0 to 5 are the same Reel Pipeline six times, and place 6 is the Story Pipeline.
  for (const [place, pipeline] of [...Array(6).fill(reels), stories].entries()) {
    // Place 0 is 2 hours old, place 4 is 4 days and 6 hours, and place 5 starts again at day 0
    // with 7 hours. So the Posts have different times and fit in the shortest period used here, 7
    // days.
    const publishedAt = new Date(service.now() - (place % 5) * DAY_MS - (2 + place) * HOUR_MS).toISOString()
    const making = movePost(service, addPost(service, pipeline, { slotAt: publishedAt }), 'creating')
    const { id: postId } = addVersion(service, making, TEST_VERSION, { cover: null, reel: null })
    // Marks the Post's rows as published straight in the store, with the past time, so no real
    // publishing takes place.
    service.store.change(postChannels, { postId }, { state: 'published', publishedAt })
  }
  // The source signs in with the token of the member who made the Page and reaches the service by
  // its address, as a client would.
  return { online, pageId, reels, stories, source: onlineStats(signedInAt(online.address, noa.token)) }
}
