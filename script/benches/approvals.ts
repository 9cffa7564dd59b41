/** Home's Posts approved one after another, in a Vellora with little data and in one with much, by turns. */
import { setTimeout as wait } from 'node:timers/promises'
import { launchVellora, type Vellora } from '../../apps/desktop/testing/journeys/launcher/launch.ts'
import { addBusyPage } from './busy-page.ts'
import { median } from './median.ts'

type Approval = { readonly ms: number; readonly serviceMs: number }

const APPROVALS = 20
const [LITTLE, MUCH] = [APPROVALS + 5, 500]
/** As long as a person looks at a Post. */
const LOOKED_AT_MS = 600
const APPROVE = { hasText: /^Approve$/ }

const little = { waiting: LITTLE, vellora: await launch(LITTLE), approvals: [] as Approval[] }
const much = { waiting: MUCH, vellora: await launch(MUCH), approvals: [] as Approval[] }
for (let number = 0; number < APPROVALS; number++) {
  for (const { vellora, approvals } of [little, much]) approvals.push(await approveNext(vellora))
}
const serviceMsOf = (approvals: readonly Approval[]) => median(approvals.map(({ serviceMs }) => serviceMs))
for (const { waiting, vellora, approvals } of [little, much]) {
  const seconds = (sumOf(approvals) / 1000).toFixed(1)
  const each = median(approvals.map(({ ms }) => ms)).toFixed(0)
  const serviceMs = serviceMsOf(approvals).toFixed(0)
  console.log(
    `${waiting} more Posts to approve: ${APPROVALS} approved in ${seconds} s, ${each} ms each, ${serviceMs} ms of them the service's processor time`,
  )
  await vellora.end()
}
const ratio = (sumOf(much.approvals) / sumOf(little.approvals)).toFixed(2)
const serviceRatio = (serviceMsOf(much.approvals) / serviceMsOf(little.approvals)).toFixed(2)
console.log(
  `Much beside little: ${ratio} (aim: at most 1.3), and ${serviceRatio} in the service's processor time`,
)

async function launch(waiting: number): Promise<Vellora> {
  const vellora = await launchVellora({
    as: 'noa',
    audit: false,
    motion: true,
    prepare: ({ service }) =>
      service.inside().store.transaction(() => addBusyPage(service.inside(), waiting)),
  })
  await vellora.page.locator('.gcard .btns button', APPROVE).first().focus()
  return vellora
}

/** From Enter on a card's "Approve" until the next card's has the focus, without the time for looking. */
async function approveNext({ page }: Vellora): Promise<Approval> {
  const inSheet = page.locator('.ps-foot button', APPROVE)
  const focused = page.locator('.gcard .btns button:focus', APPROVE)
  await focused.waitFor()
  const post = await focused.evaluate(button => button.closest<HTMLElement>('.gcard')?.dataset.slide)
  const next = page.locator(`.gcard:not([data-slide="${post}"]) .btns button:focus`, APPROVE)
  const waits = [() => inSheet.focus(), () => inSheet.waitFor({ state: 'detached' }), () => next.waitFor()]
  const spent: Approval[] = []
  for (const [step, key] of ['Enter', 'Enter', 'Escape'].entries()) {
    await wait(LOOKED_AT_MS)
    // Just drawn, it hears no press yet.
    await page.locator('.ps-foot [data-early]').first().waitFor({ state: 'detached' })
    spent.push(
      await timed(async () => {
        await page.keyboard.press(key)
        await waits[step]?.()
      }),
    )
  }
  return { ms: sumOf(spent), serviceMs: spent.reduce((sum, { serviceMs }) => sum + serviceMs, 0) }
}

/** The service runs in this process. */
async function timed(act: () => Promise<void>): Promise<Approval> {
  const [startedAt, usedBefore] = [performance.now(), process.cpuUsage()]
  await act()
  const { user, system } = process.cpuUsage(usedBefore)
  return { ms: performance.now() - startedAt, serviceMs: (user + system) / 1000 }
}

function sumOf(approvals: readonly Approval[]): number {
  return approvals.reduce((sum, { ms }) => sum + ms, 0)
}
