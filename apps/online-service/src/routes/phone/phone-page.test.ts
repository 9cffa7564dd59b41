import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { addChannel, channels } from '../../domain/channels.ts'
import { members } from '../../domain/pages.ts'
import { addVersion } from '../../domain/posts/post-versions.ts'
import { posts } from '../../domain/posts/posts.ts'
import { livePipeline, TEST_VERSION } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'

test('a page that stayed open over an update opens itself anew, and no other does', async () => {
  const { ask, join } = await testService()
  const noa = join('noa')
  const version = /data-page="(\w+)"/.exec(String((await ask('GET', '/phone')).body))?.[1]
  const read = async (page: string) => (await ask('GET', `/phone/posts?zone=UTC${page}&onScreen=`, noa)).body
  expect(await read('')).toContain('http-equiv="refresh"')
  expect(await read(`&page=${version}`)).not.toContain('refresh')
})

test('a Redo that left out a part of its note says so, and takes its one press', async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const [post] = livePipeline(service, await makePage(noa, 'Hollow Bakery')).posts
  if (!post) throw new Error('The Pipeline has a Post.')
  const left = { redoNote: 'Shorter, with confetti', notDone: 'Nothing draws confetti.' }
  addVersion(
    service,
    { ...post, state: 'creating' },
    { ...TEST_VERSION, ...left },
    { cover: null, reel: null },
  )
  const list = String((await ask('GET', '/phone/posts', noa)).body)
  expect(list).toMatch(/Shorter, with confetti.*Nothing draws confetti\..*Approve/s)
})

test("a card warns of a colleague's change alone, names each Channel with its time, and needs one for its press", async () => {
  const { service, ask, join, makePage, passTime } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const pageId = await makePage(noa, 'Hollow Bakery')
  const joinedAt = new Date().toISOString()
  service.store.insert(members, { pageId, personId: amir.id, access: 'editor', joinedAt })
  const [instagram, facebook] = (['instagram', 'facebook'] as const).map(
    platform => addChannel(service, { pageId, platform, name: 'hollow' }).id,
  )
  const channelIds = [instagram ?? '', facebook ?? '']
  const [post] = livePipeline(service, pageId, { channelIds }).posts
  if (!post) throw new Error('The Pipeline has a Post.')
  addVersion(service, { ...post, state: 'creating' }, TEST_VERSION, { cover: null, reel: null })
  const list = async () => String((await ask('GET', '/phone/posts', noa)).body)
  const watched = async () => /data-seen="([^"]+)"/.exec(await list())?.[1]
  const postpone = async ({ token }: typeof noa, days: number) => {
    const publishAt = new Date(Date.parse(post.slotAt) + days * DAY_MS).toISOString()
    const json = { channels: [{ channelId: facebook, publishAt }] }
    const { status } = await ask('POST', `/pages/${pageId}/posts/${post.id}/channels`, { token, json })
    expect(status).toBe(200)
  }

  const before = await watched()
  await postpone(noa, 1)
  expect(await watched()).toBe(before)
  await postpone(noa, 2)
  expect(await watched()).toBe(before)
  for (let day = 3; day < 70; day++) await postpone(noa, day)
  await postpone(noa, 2)
  expect(await watched()).toBe(before)
  // What she had set herself before, but not what she sees last.
  await postpone(amir, 1)
  expect(await watched()).not.toBe(before)
  const seen = /&quot;seen&quot;:&quot;([^&]+)/.exec(await list())?.[1]
  await postpone(amir, 2)
  const approval = { token: noa.token, json: { version: 1, seen } }
  const { body } = await ask('POST', `/pages/${pageId}/posts/${post.id}/approve`, approval)
  expect(body).toMatchObject({ error: 'edited', changed: ['times'] })
  // Each look at a card reads all that is kept of these.
  service.store.run('INSERT INTO ownChanges SELECT one.* FROM ownChanges AS one, ownChanges AS other')
  await postpone(noa, 3)
  expect(service.store.run('UPDATE ownChanges SET at = at')).toBe(200)

  passTime(Date.parse(post.slotAt) - service.now())
  const late = /right away, on:<\/p><ul>(.*?)<\/ul>/.exec(await list())?.[1]
  expect(late).toContain('Instagram')
  expect(late).not.toContain('Facebook')
  expect(service.store.find(posts, { id: post.id })?.state).toBe('needs_approval')

  const press = `/posts/${post.id}/approve`
  service.store.change(channels, { id: instagram }, { state: 'disconnected' })
  expect(await list()).toContain(press)
  service.store.change(channels, { id: facebook }, { state: 'login_expired' })
  expect(await list()).not.toContain(press)
})
