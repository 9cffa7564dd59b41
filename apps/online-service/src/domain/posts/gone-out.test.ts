import { appendFileSync, cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join as pathOf } from 'node:path'
import { DAY_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, onTestFinished, test } from 'vitest'
import type { Service } from '../../base/service-context.ts'
import { livePipeline, TEST_VERSION } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { addChannel } from '../channels.ts'
import { notifications } from '../notifications.ts'
import { noteGoneOut, recallGoneOut } from './gone-out.ts'
import { addVersion } from './post-versions.ts'
import { type Post, postChannels, posts } from './posts.ts'

test('what went out since a backup is out once that was put back, and all else stays as it was', async () => {
  const folder = mkdtempSync(pathOf(tmpdir(), 'vellora-backup-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  const [stateFolder, backup] = [pathOf(folder, 'state'), pathOf(folder, 'backup')]
  const first = await testService({ stateFolder })
  const { dataFolder, service, join, makePage } = first
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const channelIds = ['one', 'other'].map(name => addChannel(service, { pageId, platform: 'x', name }).id)
  const inMs = (ms: number) => new Date(service.now() + ms).toISOString()
  const ready = (post: Post | undefined, state: Post['state'], slotAt = inMs(MINUTE_MS)) => {
    const id = post?.id ?? ''
    if (post) addVersion(service, { ...post, state: 'creating' }, TEST_VERSION, { cover: null, reel: null })
    service.store.change(posts, { id }, { state, slotAt })
    return id
  }
  const [one, two, three] = livePipeline(service, pageId, { channelIds }).posts
  const [byHand, half] = livePipeline(service, pageId, { channelIds, autonomy: 'manual' }).posts
  const [approvedSince, postedNow] = [ready(one, 'needs_approval'), ready(two, 'scheduled', inMs(DAY_MS))]
  const neverApproved = ready(three, 'needs_approval')
  const halfId = ready(half, 'scheduled')
  service.store.change(
    postChannels,
    { postId: halfId, channelId: channelIds[1] },
    { publishAt: inMs(DAY_MS) },
  )
  const ids = [approvedSince, postedNow, ready(byHand, 'scheduled'), halfId, neverApproved]
  await first.stop()
  cpSync(dataFolder, backup, { recursive: true })

  const found = ({ store }: Service) =>
    ids.map(id => {
      const out = store.list(postChannels, { postId: id, state: 'published' })
      return { state: store.find(posts, { id })?.state, out: out.map(place => ({ ...place, sent: null })) }
    })
  const second = await testService({ dataFolder, stateFolder })
  const press = (path: string, json = {}) =>
    second.ask('POST', `/pages/${pageId}/posts/${path}`, { ...noa, json })
  expect((await press(`${approvedSince}/approve`, { version: 1 })).status).toBe(200)
  expect((await press(`${postedNow}/post-now`)).status).toBe(200)
  second.passTime(2 * MINUTE_MS)
  for (let turn = 0; turn < 2; turn += 1) letTimePass(second.service)
  const before = found(second.service)
  const states = before.map(({ state }) => state)
  expect(states).toEqual(['published', 'published', 'published', 'publishing', 'needs_approval'])
  await second.stop()

  rmSync(dataFolder, { recursive: true })
  cpSync(backup, dataFolder, { recursive: true })
  appendFileSync(pathOf(stateFolder, 'gone-out'), '\n2027-01-0')
  const third = await testService({ dataFolder, stateFolder })
  third.passTime(2 * MINUTE_MS)
  for (let turn = 0; turn < 2; turn += 1) letTimePass(third.service)
  expect(found(third.service)).toEqual(before)
})

test('nobody is asked to make what was made and went out since the backup', async () => {
  const stateFolder = mkdtempSync(pathOf(tmpdir(), 'vellora-state-'))
  onTestFinished(() => rmSync(stateFolder, { recursive: true, force: true }))
  const { service, join, makePage } = await testService({ stateFolder })
  const { store, now } = service
  const pageId = await makePage(join('noa'), 'Hollow Bakery')
  const channelIds = ['one', 'other'].map(name => addChannel(service, { pageId, platform: 'x', name }).id)
  const { id = '' } = livePipeline(service, pageId, { channelIds }).posts[0] ?? {}
  letTimePass(service)
  const asked = () => store.count(notifications, { about: id, event: 'post_unclaimed_reminder' })
  expect(asked()).toBe(1)

  const [place = expect.unreachable()] = store.list(postChannels, { postId: id })
  const publishedAt = new Date(now()).toISOString()
  noteGoneOut(service, { ...place, publishedAt, facts: { platformPostId: 'out' } })
  recallGoneOut(service)
  expect([store.find(posts, { id })?.state, asked()]).toEqual(['published', 0])
})

function letTimePass(service: Service): void {
  for (const { timePasses } of service.areas) timePasses?.(service)
}
