import { addChannel } from '@vellora/online-service/domain/channels.ts'
import { postChannels } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test } from 'vitest'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { onlineChannelPicker } from './channel-picker-source.ts'

test('saved Channels reach the waiting Posts; a stale, unchanged, unfit or foreign choice is refused', async () => {
  const online = await testService()
  const { service } = online
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(service, pageId, { format: 'story' })
  const facebook = addChannel(service, { pageId, platform: 'facebook', name: 'Bakery' }).id
  const x = addChannel(service, { pageId, platform: 'x', name: 'bakery' }).id
  const foreign = addChannel(service, {
    pageId: await online.makePage(noa, 'Other'),
    platform: 'facebook',
    name: 'Other',
  }).id
  const picker = onlineChannelPicker(signedInAt(online.address, noa.token))
  const save = (channelIds: readonly string[]) =>
    picker.save(pageId, pipeline.id, { basedOn: pipeline.channelIds, channelIds })

  expect(await save(pipeline.channelIds)).toMatchObject({ refused: 'unchanged' })
  expect(await save([x])).toMatchObject({
    refused: 'channels_not_allowed',
    text: expect.stringContaining('Stories'),
  })
  await expect(save([foreign])).rejects.toThrow(/would not take the Channels/)
  expect(await save([facebook])).toEqual({ saved: { channelIds: [facebook] } })
  expect(service.store.list(postChannels, { postId: posts[0]?.id })).toMatchObject([{ channelId: facebook }])
  expect(await save([])).toMatchObject({ refused: 'stale' })
})
