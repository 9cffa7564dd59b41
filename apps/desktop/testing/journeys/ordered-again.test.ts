import { posts } from '@vellora/online-service/domain/posts/posts.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { homeLists, MAKING_MS, planSpokenQuote } from './unattended.ts'

test('an order without an answer that is sent again is shown as money that was perhaps paid', async () => {
  const vellora = await launchVellora({ as: 'noa', audit: false })
  const { page, service, paidTools } = vellora
  await vellora.connectTool('elevenlabs')
  const { store, now } = service.inside()
  const { id, pageId } = planSpokenQuote(service.inside())
  store.change(posts, { id }, { slotAt: new Date(now() + 5 * HOUR_MS).toISOString() })
  await homeLists(vellora, id, 'unclaimed')
  paidTools.fail('creative_generate_speech', 'lost')
  await page.evaluate(postId => window.vellora.making.pickUp(postId), id)
  const isNow = (state: string) => () => store.find(posts, { id })?.state === state
  await until('the lost order', isNow('failed'), MAKING_MS)
  await page.evaluate(
    ([page, post]) => window.vellora.postSheet.retryStep(page, post, { orderAgain: true }),
    [pageId, id] as const,
  )
  await until('the hand-in', isNow('needs_approval'), MAKING_MS)

  const [first, again] = paidTools.sales()
  expect(first?.credits).toBe(again?.credits)
  await page.locator(`.gcard[data-slide="${id}"]`).locator('.gopen').press('Enter')
  const perhaps = page.locator('.ps-perhaps')
  await perhaps.waitFor()
  expect(await perhaps.innerText()).toBe(
    `Perhaps ${first?.credits} ElevenLabs credits more, for an order that was never answered`,
  )
  await vellora.picture('ordered-again')
})
