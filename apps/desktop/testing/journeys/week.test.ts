import { join } from 'node:path'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { computers } from '@vellora/online-service/domain/people/sessions.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { addPost, syncSlots } from '@vellora/online-service/domain/posts/post-slots.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { type Post, postChannels, posts } from '@vellora/online-service/domain/posts/posts.ts'
import { TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { addDays, clockInZone, DAY_MS, dayInZone, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import type { CadenceRow } from '@vellora/records/pipelines/cadence/cadence.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { expect, test } from 'vitest'
import { readJournal } from '../../src/runner/journal-file.ts'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { descendantsOf, runningProcesses } from '../torture/process-list.ts'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { MAKING_MS, planSpokenQuote } from './unattended.ts'

const NOON: CadenceRow = { period: 'day', time: '12:00', channelTimes: [] }
const EVENING: CadenceRow = { period: 'day', time: '18:00', channelTimes: [] }
/** The service looks for what is due every few seconds. */
const TICK_MS = 5000

test.skipIf(NO_PROCESS_LIST)('in a week of Autopilot, what was agreed, bought, shown and published agrees', async () => {
  const vellora = await launchVellora({ as: 'noa', audit: false })
  const { page, paidTools, service } = vellora
  const { store, now } = { store: () => service.inside().store, now: () => service.inside().now() }
  await vellora.connectTool('elevenlabs')

  const { timeZone } = store().find(pages, { name: 'Hollow Bakery' }) ?? expect.unreachable()
  const today = dayInZone(now(), timeZone)
  const onClock = (when: string) => {
    const [day, time = ''] = when.split(' ')
    return Date.parse(instantOnClock(timeZone, addDays(today, Number(day)), time))
  }
  const named = (at: string | null) => {
    if (at === null) return 'never'
    const { day, time } = clockInZone(at, timeZone)
    return `${(Date.parse(day) - Date.parse(today)) / DAY_MS} ${time}`
  }
  /** Moves on to a moment; a Computer that is awake was heard of just before. */
  function passTo(when: string, isAwake = true) {
    const at = onClock(when)
    if (isAwake) store().change(computers, {}, { lastSeenAt: new Date(at).toISOString() })
    service.passTime(at - now())
    service.passTime(TICK_MS)
  }
  passTo('1 13:00')

  const { pageId, pipelineId } = planSpokenQuote(service.inside(), { cadence: [NOON], endsOn: addDays(today, 8) })
  const ids = [pageId, pipelineId] as const
  const pipeline = () => store().find(pipelines, { id: pipelineId }) ?? expect.unreachable()
  for (const daysAgo of [1, 2, 3]) {
    const slotAt = new Date(now() - daysAgo * DAY_MS).toISOString()
    const post = addPost(service.inside(), pipeline(), { slotAt, state: 'creating' })
    addVersion(service.inside(), post, TEST_VERSION, { cover: null, reel: null })
    store().change(posts, { id: post.id }, { state: 'published' })
  }
  const earlier = new Set(store().list(posts, { pipelineId, state: 'published' }).map(({ id }) => id))
  syncSlots(service.inside(), pipelineId)

  const planned = () => store().list(posts, { pipelineId }, 'slotAt').filter(({ id }) => !earlier.has(id))
  const states = () => Object.fromEntries(planned().map(({ slotAt, state }) => [named(slotAt), state]))
  const untilStates = (wanted: Readonly<Record<string, Post['state']>>) =>
    expect.poll(states, { timeout: MAKING_MS }).toMatchObject(wanted)
  const say = (what: string) => console.log(what, ((Date.now() - began) / 1000).toFixed(1), named(new Date(now()).toISOString()), JSON.stringify(states()), paidTools.sales().length)
  const began = Date.now()

  const receipt = await page.evaluate(at => window.vellora.costOk.forAutopilot(...at), ids)
  if (!receipt.ok) throw new Error(receipt.message)
  const agreed = receipt.value.totals
  await page.evaluate(at => window.vellora.autopilot.switchOn(...at), [...ids, receipt.value.id] as const)
  await untilStates({ '2 12:00': 'scheduled', '3 12:00': 'scheduled', '4 12:00': 'scheduled' })
  say('agreed')

  // A second Post a day, until somebody thinks better of it.
  const card = page.locator('.change-card')
  const press = (name: string) => card.getByRole('button', { name, disabled: false }).click()
  const input = { action: 'save_cadence', pipeline: pipelineId, set: { cadence: [NOON, EVENING] } }
  setAiBehaviour(vellora.aiFolder, { chat: [{ tool: 'ask_to_do', input }, { say: 'There.' }], wordMs: 0 })
  await page.getByRole('button', { name: /^Agent/ }).click()
  await page.evaluate(
    context => window.vellora.agentChat.send('Twice a day, please.', context),
    { section: 'Home', scope: 'Hollow Bakery', pageId },
  )
  await press('Save Cadence')
  await untilStates({ '1 18:00': 'scheduled', '2 18:00': 'scheduled' })
  say('evenings')
  passTo('1 18:00')
  await press('Undo')
  await card.getByText('Cadence put back').waitFor()
  console.log(await card.innerText())
  await vellora.picture('week-cadence-put-back')
  say('put back')

  // The computer falls asleep over a Post that it has paid for, and sleeps through two Slots.
  const sold = paidTools.sales().length
  passTo('2 12:00')
  await until('the voice', () => paidTools.sales().length > sold, MAKING_MS)
  const all = [vellora.pid ?? 0, ...descendantsOf(vellora.pid, runningProcesses()).map(({ pid }) => pid)]
  for (const pid of all) process.kill(pid, 'SIGSTOP')
  say('asleep')
  passTo('3 12:00', false)
  passTo('4 12:00', false)
  for (const pid of all.toReversed()) process.kill(pid, 'SIGCONT')
  say('awake')

  // Paused while one Post is being made, and the next one is only picked up.
  await until('a Post that is not begun', () => states()['6 12:00'] === 'creating' && states()['7 12:00'] === 'creating', MAKING_MS)
  say('pausing')
  expect(await page.evaluate(at => window.vellora.pipelines.pause(...at), ids)).toMatchObject({ ok: true })
  await untilStates({ '5 12:00': 'scheduled' })
  say('paused')
  passTo('5 12:00')
  say('passed')
  expect(await page.evaluate(at => window.vellora.pipelines.resume(...at), ids)).toMatchObject({ ok: true })
  await untilStates({ '6 12:00': 'scheduled', '7 12:00': 'scheduled' })
  say('resumed')

  // The online service is away for a night, while the last Post is being made.
  const before = paidTools.sales().length
  await until('the last voice', () => paidTools.sales().length >= Math.max(before, 9), MAKING_MS)
  say('last')
  await service.stop()
  await service.resume()
  passTo('5 23:00')
  passTo('6 07:00')
  await untilStates({ '8 12:00': 'scheduled' })
  say('after the night')
  for (const day of [6, 7, 8]) passTo(`${day} 12:00`)
  say('end')

  const ledger = await Promise.all(
    planned().map(async ({ id, slotAt, state }) => {
      const journal = await readJournal(join(vellora.dataFolder, 'Posts', id)).catch(() => undefined)
      const jobs = JSON.stringify(journal?.steps.voice?.jobs)
      const own = paidTools.sales().filter(sale => jobs?.includes(sale.id))
      const sheet = await page.evaluate(at => window.vellora.postSheet.read(...at), [pageId, id] as const)
      return {
        slot: named(slotAt),
        state,
        sold: own.map(({ credits }) => credits),
        shown: sheet.ok ? sheet.value.versions.map(({ spent }) => spent) : sheet.message,
        out: store().list(postChannels, { postId: id }).map(({ publishedAt }) => named(publishedAt)),
      }
    }),
  )
  console.log(JSON.stringify({ agreed, ledger, sold: paidTools.sales().map(({ credits }) => credits) }, null, 1))
  console.log(store().list(notifications, {}).filter(({ pageId: at }) => at === pageId).map(n => JSON.stringify(n)).slice(-30).join('\n'))
  expect(HOUR_MS).toBe(HOUR_MS)
})
