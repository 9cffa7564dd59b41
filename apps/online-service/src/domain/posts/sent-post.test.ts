import { expect, test } from 'vitest'
import { livePipeline, TEST_VERSION } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { addChannel } from '../channels.ts'
import { saveChoices } from './post-choices.ts'
import { placesOf } from './post-places.ts'
import { addVersion } from './post-versions.ts'
import { type Post, posts } from './posts.ts'
import { sentPost } from './sent-post.ts'

test('pictures go out with music where a platform takes it, until somebody takes it off', async () => {
  const { service, join, makePage } = await testService()
  const { store } = service
  const pageId = await makePage(join('noa'), 'Hollow Bakery')
  const channelIds = (['instagram', 'tiktok', 'x'] as const).map(
    platform => addChannel(service, { pageId, platform, name: 'hollow' }).id,
  )
  const [planned] = livePipeline(service, pageId, { format: 'picture', channelIds }).posts
  const post = { ...(planned ?? expect.unreachable()), state: 'creating' } as const
  store.change(posts, { id: post.id }, { state: post.state })
  const reel = { seconds: 6, pictures: 0, track: { assetId: null, name: 'Morning' } }
  addVersion(service, post, TEST_VERSION, { cover: null, reel })

  const given = () => placesOf(store, post.id).map(place => sentPost(store, post, place))
  expect(given()).toMatchObject([
    { captions: { instagram: expect.stringContaining('Takes time.') }, aiMadeLabel: true, withMusic: true },
    { tiktok: { privacy: 'PUBLIC_TO_EVERYONE', allowDuet: true }, withMusic: true },
    { captions: { x: expect.stringContaining('Takes time.') }, withMusic: false },
  ])
  saveChoices(store, post.id, { musicOff: true })
  expect(given().map(({ withMusic }) => withMusic)).toEqual([false, false, false])
})

test("a person's own video goes out without the AI-made label, but not what is made in its place", async () => {
  const { service, join, makePage } = await testService()
  const { store } = service
  const [planned] = livePipeline(service, await makePage(join('noa'), 'Hollow Bakery')).posts
  const post = { ...(planned ?? expect.unreachable()), state: 'creating', autonomy: 'manual' } as const
  store.change(posts, { id: post.id }, { state: post.state, autonomy: post.autonomy })
  const labelled = (of: Post) => placesOf(store, of.id).map(place => sentPost(store, of, place).aiMadeLabel)

  const scheduled = addVersion(
    service,
    post,
    { ...TEST_VERSION, aiMadeLabel: false },
    { cover: null, reel: null },
  )
  expect(labelled(scheduled)).toEqual([false])
  expect(labelled(addVersion(service, post, TEST_VERSION, { cover: null, reel: null }))).toEqual([true])
})
