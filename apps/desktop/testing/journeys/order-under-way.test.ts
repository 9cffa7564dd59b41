import { posts, stepOrders } from '@vellora/online-service/domain/posts/posts.ts'
import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, onTestFinished, test } from 'vitest'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { descendantsOf, runningProcesses } from '../torture/process-list.ts'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { homeLists, MAKING_MS, planSpokenQuote } from './unattended.ts'

test.each([
  ['its Maker collects on another', 'noa', 1, /^You already ordered: Voice\./],
  [
    'somebody else orders again, and is told so',
    'amir',
    2,
    /Somebody else already ordered: Voice\. .* for about [\d,]+ ElevenLabs credits/,
  ],
] as const)('what a computer had ordered when it went off, %s', async (_, next, sold, told) => {
  const first = await launchVellora({ as: 'noa', audit: false })
  const { service, paidTools } = first
  const { store, now } = service.inside()
  await first.connectTool('elevenlabs')
  const { id } = planSpokenQuote(service.inside())
  store.change(posts, { id }, { slotAt: new Date(now() + 5 * HOUR_MS).toISOString() })
  await homeLists(first, id, 'unclaimed')
  // Asked again after ever longer waits, so that the voice is not collected here.
  for (let poll = 0; poll < 8; poll += 1) paidTools.fail('creative_get_flow_run_status', 'busy')
  await first.page.evaluate(postId => window.vellora.making.pickUp(postId), id)
  const ordered = () => store.find(stepOrders, { postId: id, stepId: 'voice' })?.result.orders.jobs
  await until('the order', () => ordered() !== undefined, MAKING_MS)
  await first.kill()
  paidTools.recover()

  const second = await launchVellora({ as: next, service, environment: paidTools.environment, audit: false })
  await second.connectTool('elevenlabs')
  service.passTime(4 * MINUTE_MS)
  await homeLists(second, id, 'creating')
  await second.page.locator(`.gcard[data-slide="${id}"]`).getByRole('button', { name: 'Take over' }).click()
  const question = second.page.locator('.cost-ok')
  await question.getByText(told).waitFor()
  await second.picture(`take-over-${next}`)
  await question.getByRole('button', { name: 'OK, take over' }).click()
  await until('the hand-in', () => store.find(posts, { id })?.state === 'needs_approval', MAKING_MS)
  expect(paidTools.sales()).toHaveLength(sold)
})

test.skipIf(NO_PROCESS_LIST)(
  'a computer that wakes up orders nothing for a Post that another has carried on',
  async () => {
    const { desk, paidTools, state, wake } = await takenOverDuring('price')
    await until('the hand-in', () => state() === 'needs_approval', MAKING_MS)
    wake()
    const made = () => desk.page.evaluate(() => window.vellora.makingProgress.current())
    await until('the end of its making', async () => (await made()).length === 0, MAKING_MS)
    expect(paidTools.sales()).toHaveLength(1)
  },
)

test.skipIf(NO_PROCESS_LIST)(
  'an order whose answer waits on a computer that sleeps is perhaps paid, and is collected once that one wakes',
  async () => {
    const { laptop, paidTools, state, wake, post, told } = await takenOverDuring('creative_generate_speech')
    expect(told).toContain('Perhaps paid already: Voice.')
    await until('the open order', () => state() === 'failed', MAKING_MS)
    wake()
    await until('the late answer', () => post()?.failure?.kind === 'step_failed', MAKING_MS)
    const { pageId, id } = post() ?? {}
    await laptop.page.evaluate(
      ([page = '', retried = '']) => window.vellora.postSheet.retryStep(page, retried),
      [pageId, id] as const,
    )
    await until('the hand-in', () => state() === 'needs_approval', MAKING_MS)
    expect(paidTools.sales()).toHaveLength(1)
  },
)

/** A Post whose first computer falls asleep while it waits for this call's answer, and that another carries on. */
async function takenOverDuring(call: string) {
  const desk = await launchVellora({ as: 'noa', audit: false })
  const { service, paidTools } = desk
  const { store, now } = service.inside()
  await desk.connectTool('elevenlabs')
  // Ready before the other sleeps: a connection to a tool ends after half a minute without its computer.
  const laptop = await launchVellora({ as: 'noa', service, environment: paidTools.environment, audit: false })
  await laptop.connectTool('elevenlabs')
  const { id } = planSpokenQuote(service.inside())
  store.change(posts, { id }, { slotAt: new Date(now() + 5 * HOUR_MS).toISOString() })
  await homeLists(desk, id, 'unclaimed')
  paidTools.fail(call, 'late')
  await desk.page.evaluate(postId => window.vellora.making.pickUp(postId), id)
  await until('the call', () => paidTools.calls.includes(call), MAKING_MS)
  const wake = closeLid(desk.pid)
  onTestFinished(wake)

  service.passTime(4 * MINUTE_MS)
  await homeLists(laptop, id, 'creating')
  await laptop.page.locator(`.gcard[data-slide="${id}"]`).getByRole('button', { name: 'Take over' }).click()
  const ok = laptop.page.getByRole('button', { name: 'OK, take over' })
  await ok.waitFor()
  const told = await laptop.page.locator('.cost-ok').innerText()
  await ok.click()
  const post = () => store.find(posts, { id })
  return { desk, laptop, paidTools, wake, told, post, state: () => post()?.state }
}

/** Stops all that a Vellora runs, as a sleep does. Returns how it wakes. */
function closeLid(pid: number | undefined): () => void {
  const pids = descendantsOf(pid, runningProcesses()).map(child => child.pid)
  const all = pid === undefined ? pids : [pid, ...pids]
  const signal = (name: NodeJS.Signals) => {
    for (const one of all) {
      try {
        process.kill(one, name)
      } catch {
        // It has ended.
      }
    }
  }
  signal('SIGSTOP')
  return () => signal('SIGCONT')
}
