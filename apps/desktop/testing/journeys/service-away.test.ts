import { posts } from '@vellora/online-service/domain/posts/posts.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { homeLists, MAKING_MS, planSpokenQuote } from './unattended.ts'

test('a Post waits for an online service that went away, says so, and goes on once it is back', async () => {
  const vellora = await launchVellora({ as: 'noa', audit: false })
  const { page, service, paidTools } = vellora
  await vellora.connectTool('elevenlabs')
  const { id } = planSpokenQuote(service.inside())
  const slotAt = new Date(service.inside().now() + 5 * HOUR_MS).toISOString()
  service.inside().store.change(posts, { id }, { slotAt })
  await homeLists(vellora, id, 'unclaimed')
  await page.evaluate(postId => window.vellora.making.pickUp(postId), id)
  await until('the voice', () => paidTools.sales().length === 1, MAKING_MS)
  await service.stop()

  const current = () => page.evaluate(() => window.vellora.makingProgress.current())
  const waits = async () => (await current()).some(({ wait }) => wait === 'online_service')
  await until('the wait for the service', waits, MAKING_MS)
  await page
    .locator('.gcard', { hasText: 'Spoken quotes' })
    .getByText('waits for the online service')
    .waitFor()
  await vellora.picture('service-away')
  await service.resume()
  const state = () => service.inside().store.find(posts, { id })?.state
  await until('the hand-in', () => state() === 'needs_approval', MAKING_MS)
  expect(paidTools.sales()).toHaveLength(1)
})
