import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { makingFailureOf } from '@vellora/records/making/making-failure.ts'
import { bellEntries } from '@vellora/records/notifications/bell-entries.ts'
import { readBell } from '@vellora/records/notifications/notification-bell.ts'
import { readNotificationChoices } from '@vellora/records/notifications/notification-choices.ts'
import type { NotificationEvent } from '@vellora/records/notifications/notification-events.ts'
import { readPopUps } from '@vellora/records/notifications/notification-pop-up.ts'
import { expect, test, vi } from 'vitest'
import { askingNews, forgetOldNews, notifications, notify, settle } from '../domain/notifications.ts'
import { FRESH_MAKING } from '../domain/posts/makers.ts'
import { movePost } from '../domain/posts/post-moves.ts'
import { notifyOfPost } from '../domain/posts/post-news.ts'
import { addVersion } from '../domain/posts/post-versions.ts'
import { livePipeline, TEST_VERSION } from '../fixtures/test-pipelines.ts'
import { testService } from '../fixtures/test-service.ts'

const POST = { id: 'post', name: 'Rye at dawn', slotAt: '2026-05-04T09:00:00.000Z' }

test('news reaches the bell, and mail and pop-ups as each person chose', async () => {
  const { ask, join, makePage, mails, service } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const post = { ...POST, slotAt: new Date(service.now()).toISOString() }
  const notifyNoa = () => notify(service, { event: 'post_needs_approval', pageId, to: [noa.id], post })
  const popUps = async () => readPopUps((await ask('POST', '/notifications/pop-ups', noa)).body)

  notifyNoa()
  expect(mails()).toEqual([expect.stringMatching(/Its Slot is \w{3} \d+ \w{3} \d/)])
  expect(mails()[0]).toContain("Times are on the Page's clock (")
  expect(await popUps()).toMatchObject({ ok: true, value: [{ post }] })
  expect(await popUps()).toEqual({ ok: true, value: [] })

  const off = { ...noa, json: { email: false, popUp: false } }
  expect(await ask('PUT', '/notification-settings/post_needs_approval', off)).toMatchObject({ status: 200 })
  expect(readNotificationChoices((await ask('GET', '/notification-settings', noa)).body)).toMatchObject({
    ok: true,
    value: { email: { post_needs_approval: false, post_failed: true } },
  })
  notifyNoa()
  expect(mails()).toHaveLength(1)
  expect(await popUps()).toEqual({ ok: true, value: [] })

  settle(service, { pageId, event: 'post_needs_approval', about: POST.id }, noa.id)
  expect(readBell((await ask('GET', '/notifications', noa)).body)).toMatchObject({
    ok: true,
    value: { notifications: [{ settled: true, settledBy: { username: 'noa' } }, { settled: true }] },
  })
})

test('the news of a Page that a person left takes no room from the others', async () => {
  const { ask, join, makePage, service } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const [own, left] = [await makePage(noa, 'Hollow Bakery'), await makePage(amir, 'Hollow Market')]
  notify(service, { event: 'post_published', pageId: own, to: [noa.id], post: POST })
  for (let count = 0; count < 200; count += 1) {
    notify(service, { event: 'post_expired', pageId: left, to: [noa.id], post: POST })
  }
  service.store.change(notifications, { pageId: own }, { createdAt: '2026-01-01T00:00:00.000Z' })
  expect(readBell((await ask('GET', '/notifications', noa)).body)).toMatchObject({
    ok: true,
    value: { notifications: [{ event: 'post_published' }] },
  })
})

test('what still asks for something stays in the bell whatever its age, and what is over goes after 90 days', async () => {
  const { ask, join, makePage, service, passTime } = await testService()
  const noa = join('noa')
  const [quiet, busy] = [await makePage(noa, 'Hollow Bakery'), await makePage(noa, 'Hollow Market')]
  const tell = (pageId: string, event: NotificationEvent, about: string, post?: typeof POST) =>
    notify(service, { event, pageId, to: [noa.id], about, ...(post && { post }) })
  const bell = async () => {
    const answer = readBell((await ask('GET', '/notifications', noa)).body)
    return answer.ok ? answer.value.notifications : []
  }
  tell(quiet, 'post_needs_approval', 'waits', POST)
  tell(quiet, 'post_needs_approval', 'done', POST)
  tell(quiet, 'tool_account_sign_in_expired', 'a Post that went on', POST)
  tell(quiet, 'tool_account_sign_in_expired', 'a Computer')
  settle(service, { pageId: quiet, event: 'post_needs_approval', about: 'done' }, noa.id)
  passTime(DAY_MS)
  for (let count = 0; count < 200; count += 1) tell(busy, 'post_published', POST.id, POST)

  const news = await bell()
  expect(news).toHaveLength(202)
  expect(news.slice(200).map(({ event }) => event)).toEqual(
    expect.arrayContaining(['post_needs_approval', 'tool_account_sign_in_expired']),
  )

  expect(service.store.count(notifications, {})).toBe(204)
  passTime(90 * DAY_MS)
  forgetOldNews(service)
  expect(service.store.count(notifications, {})).toBe(2)
  expect(await bell()).toHaveLength(2)

  // The Posts are on Home as well.
  for (let count = 0; count < 500; count += 1) tell(busy, 'post_needs_approval', `${count}`, POST)
  expect((await bell()).at(-1)?.event).toBe('tool_account_sign_in_expired')
})

test('a Post whose making failed asks in the bell for as long as it can be made, and one that can still go out stays', async () => {
  const { join, makePage, service, passTime } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const made = livePipeline(service, pageId).posts
  const why = makingFailureOf({ kind: 'step_failed', step: { id: 'video', name: 'Video' }, why: 'No light.' })
  const failure = { ...why, at: new Date(service.now()).toISOString() }
  const remake = { ...FRESH_MAKING, work: { kind: 'fix', fixId: 'f' } } as const
  for (const [place, given] of [{ failure }, { failure, making: remake }, {}].entries()) {
    const post = made[place]
    if (post) movePost(service, { ...post, state: 'creating' }, 'failed', given)
  }
  const askingAfter = (days: number) => {
    passTime(days * DAY_MS)
    forgetOldNews(service)
    const asking = askingNews(service, noa.id, 9).map(({ about }) => made.findIndex(({ id }) => id === about))
    return [asking.toSorted(), service.store.count(notifications, { event: 'post_failed' })]
  }
  expect(askingAfter(0)).toEqual([[0, 1, 2], 3])
  expect(askingAfter(5)).toEqual([[1, 2], 3])
  expect(askingAfter(90)).toEqual([[1, 2], 2])
})

test('why Autopilot held a Post back is told in the Hebrew that came from its Check', async () => {
  const { ask, join, makePage, service } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const autopilotOn = { personId: noa.id, computerId: noa.computerId, since: '', ok: {} }
  const [post] = livePipeline(service, pageId, { autonomy: 'autopilot', autopilotOn }).posts
  const failed = { passed: false, reason: 'Blorp.', he: [{ of: 'Blorp.', problem: 'הלחם נשרף.' }] }
  const checks = [failed, ...TEST_VERSION.checks.slice(1)]
  if (!post) return expect.unreachable()
  addVersion(
    service,
    { ...post, state: 'creating' },
    { ...TEST_VERSION, checks },
    { cover: null, reel: null },
  )

  const bell = readBell((await ask('GET', '/notifications', noa)).body)
  if (!bell.ok) return expect.unreachable()
  const texts = spokenIn('he', () => bellEntries(bell.value, noa.id, service.now(), 'UTC'))
  expect(texts.map(({ text }) => text).join()).toContain('הלחם נשרף.')
})

test('after a rename the bell calls a Pipeline, and its Posts, as they are called now', async () => {
  const { ask, join, makePage, service } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(service, pageId)
  const [unnamed, named] = posts
  if (!unnamed || !named) return expect.unreachable()
  // Its caption names it, and everybody hears that it is ready.
  addVersion(service, { ...named, state: 'creating' }, TEST_VERSION, { cover: null, reel: null })
  notifyOfPost(service, unnamed, { event: 'post_expired', to: [noa.id] })
  notify(service, { event: 'autopilot_stopped', pageId, to: [noa.id], pipeline })

  const changed = vi.spyOn(service.live, 'changed')
  const rename = { ...noa, json: { name: 'Rye' } }
  await ask('POST', `/pages/${pageId}/pipelines/${pipeline.id}/rename`, rename)
  // Home reads again for these.
  expect(changed).toHaveBeenCalledWith(pageId, 'posts')
  const bell = readBell((await ask('GET', '/notifications', noa)).body)
  const news = bell.ok ? bell.value.notifications : []
  const names = news.map(({ post, pipeline }) => pipeline?.name ?? post?.pipeline ?? post?.name)
  expect(names).toEqual(['Rye', 'Rye', 'Rye'])
})
