import { expect, test } from 'vitest'
import { livePipeline, TEST_VERSION } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { addChannel } from '../channels.ts'
import { saveChoices } from './post-choices.ts'
import { placesOf } from './post-places.ts'
import { addVersion } from './post-versions.ts'
import { posts } from './posts.ts'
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
