import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { testAccess } from '../fixtures/test-access.ts'
import { livePipeline } from '../fixtures/test-pipelines.ts'
import { isReportDue, passAutopilotReports } from './autopilot-report.ts'
import { addChannel } from './channels.ts'
import { posts } from './posts/posts.ts'
import { passPublishing } from './posts/publishing.ts'

const SINCE = '2026-03-24T10:00:00.000Z'

test('Autopilot reports each morning for a week, then on Sundays, and after an outage once', () => {
  const reports: string[] = []
  let reportedAt = SINCE
  const end = Date.parse(SINCE) + 22 * DAY_MS
  for (let now = Date.parse(SINCE); now < end; now += HOUR_MS / 2) {
    const at = new Date(now).toISOString()
    const isOut = at > '2026-03-26T20' && at < '2026-03-28T12'
    if (isOut || !isReportDue({ since: SINCE, reportedAt }, now, 'Europe/London')) continue
    reportedAt = at
    reports.push(at.slice(5, 16))
  }
  expect(reports).toEqual([
    '03-25T09:00',
    '03-26T09:00',
    '03-28T12:00',
    '03-29T08:00',
    '03-30T08:00',
    '03-31T08:00',
    '04-05T08:00',
    '04-12T08:00',
  ])
})

test('its Maker and the Managers are mailed what went out and what waits for them', async () => {
  const { service, people, places, mails, passTime } = await testAccess()
  const { id: personId, computerId } = people.editor
  const autopilotOn = { personId, computerId, since: new Date(service.now()).toISOString(), ok: {} }
  const live = livePipeline(service, places.pageId ?? '', { name: 'Rye', autonomy: 'autopilot', autopilotOn })
  const [held, failed] = live.posts
  const since = new Date(service.now() + HOUR_MS).toISOString()
  service.store.change(posts, { id: held?.id ?? '' }, { state: 'needs_approval', heldBack: { note: null } })
  service.store.change(posts, { id: failed?.id ?? '' }, { state: 'failed', since })
  const before = mails().length
  passAutopilotReports(service)
  passTime(25 * HOUR_MS)
  passAutopilotReports(service)
  passAutopilotReports(service)
  const line = 'Rye: Nothing published · 1 Failed · 1 Post was held back and waits'
  expect(mails().slice(before).toSorted()).toEqual(
    ['editor', 'manager'].map(name => expect.stringMatching(new RegExp(`To: ${name}@[\\s\\S]+${line}`))),
  )
})

test('a Post that is on its way while the report goes out stands in the next one, once if a Channel refused it', async () => {
  const { service, people, places, mails, passTime } = await testAccess()
  const { id: personId, computerId } = people.editor
  const { pageId = '' } = places
  const autopilotOn = { personId, computerId, since: new Date(service.now()).toISOString(), ok: {} }
  const channelIds = (['posts', 'refuses'] as const).map(
    account => addChannel(service, { pageId, platform: 'instagram', name: account, account }).id,
  )
  const { posts: made } = livePipeline(service, pageId, {
    name: 'Rye',
    autonomy: 'autopilot',
    autopilotOn,
    channelIds,
  })
  passTime(25 * HOUR_MS)
  const slotAt = new Date(service.now()).toISOString()
  service.store.change(posts, { id: made[0]?.id ?? '' }, { state: 'scheduled', slotAt })
  for (const waitMs of [1, 5000]) {
    passPublishing(service)
    passTime(waitMs)
    passAutopilotReports(service)
  }
  passTime(24 * HOUR_MS)
  passAutopilotReports(service)
  expect(mails().at(-1)).toMatch(/Rye: 1 Post published · \S+ views\s*$/)
})
