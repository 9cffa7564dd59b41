import { addChannel, channels } from '@vellora/online-service/domain/channels.ts'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { members } from '@vellora/online-service/domain/pages.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { postChannels, posts as postRows } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { onlineFirstRun } from '../home/first-run-source.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { onlineChannelsScreen } from './channels-screen-source.ts'

test('disconnecting pauses only the Pipelines that are left without a login, as the screen said', async () => {
  const { service, pageId, screen } = await bakery()
  const { pipeline, posts } = livePipeline(service, pageId)
  const [channelId = ''] = pipeline.channelIds
  const expired = addChannel(service, { pageId, platform: 'x', name: 'bakery', state: 'login_expired' })
  const other = livePipeline(service, pageId, { name: 'Two', channelIds: [channelId, expired.id] }).pipeline

  const [shown] = (await screen.read(pageId)).channels
  expect(shown).toMatchObject({ next: { at: posts[0]?.slotAt }, postsAhead: 6 })
  expect(shown?.pipelines).toEqual([
    { id: pipeline.id, name: 'Daily bread', pausesOnDisconnect: true },
    { id: other.id, name: 'Two' },
  ])

  expect(await screen.disconnect(pageId, channelId)).toEqual(['Daily bread'])
  expect(service.store.list(pipelines, {}, 'rowid').map(({ state }) => state)).toEqual(['paused', 'live'])
  expect(service.store.count(postRows, { pipelineId: pipeline.id })).toBe(0)
  expect(service.store.count(notifications, { event: 'pipeline_paused_no_channel' })).toBe(1)
  expect((await screen.read(pageId)).channels.map(({ id }) => id)).not.toContain(channelId)
  await expect(screen.disconnect(pageId, channelId)).rejects.toThrow('That Channel is not there any more.')
})

test('a Post that failed only on the disconnected Channel is published; one that went out nowhere stays failed', async () => {
  const { service, pageId, screen } = await bakery()
  const { store } = service
  const good = addChannel(service, { pageId, platform: 'youtube', name: 'good' })
  const bad = addChannel(service, { pageId, platform: 'x', name: 'bad' })
  const { posts } = livePipeline(service, pageId, { channelIds: [good.id, bad.id] })
  store.change(postRows, { pageId }, { state: 'failed' })
  store.change(postChannels, { included: true }, { state: 'failed' })
  store.change(postChannels, { postId: posts[0]?.id, channelId: good.id }, { state: 'published' })

  await screen.disconnect(pageId, bad.id)
  const states = store.list(postRows, { pageId }, 'slotAt').map(({ state }) => state)
  expect(states).toEqual(['published', 'failed', 'failed'])
})

test('the same account connects again as the same Channel, by a link that works once, for an hour, for a Manager', async () => {
  const { service, pageId, ask, passTime, deps } = await bakery()
  const { id } = addChannel(service, { pageId, platform: 'x', name: 'Bakery', state: 'disconnected' })
  const begin = () => onlineFirstRun(deps).startChannelConnect(pageId, 'x')
  const logIn = async (address: string, name = 'bakery') =>
    (await ask('POST', address, { form: { name } })).status

  const address = await begin()
  expect(await logIn(address, ' ')).toBe(400)
  expect(await logIn(address)).toBe(200)
  expect(service.store.list(channels, {})).toMatchObject([{ id, state: 'connected' }])
  expect(await logIn(address)).toBe(404)

  const late = await begin()
  passTime(HOUR_MS)
  expect(await logIn(late)).toBe(404)

  const demoted = await begin()
  service.store.change(members, { pageId }, { access: 'editor' })
  expect(await logIn(demoted)).toBe(404)
})

async function bakery() {
  const online = await testService()
  const ana = online.join('ana')
  const deps = signedInAt(online.address, ana.token)
  return { ...online, deps, pageId: await online.makePage(ana, 'Bakery'), screen: onlineChannelsScreen(deps) }
}
