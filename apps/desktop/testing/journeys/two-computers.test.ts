import { people } from '@vellora/online-service/domain/people/people.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { latestVersion, type Post, posts, stepResults } from '@vellora/online-service/domain/posts/posts.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { launchVellora } from './journey.ts'
import type { Vellora } from './launcher/launch.ts'
import type { LaunchedService } from './launcher/service.ts'
import { until } from './launcher/until.ts'
import { MAKING_MS } from './unattended.ts'

test('a new version is made where it is asked for when the other computer is off, and can be taken over and stopped', async () => {
  const laptop = await launchVellora({ as: 'noa' })
  const { store } = laptop.service.inside()
  // Made by a computer of hers that was last seen days ago, and kept nothing of it online.
  const { id } = postOf(laptop.service, 'Words to share', 'needs_approval', 'noa')
  store.remove(stepResults, { postId: id })
  const madeNow = () => latestVersion(store, id)?.number ?? 0
  const before = madeNow()
  await openPost(laptop.page, id)
  const onLaptop = sheetOf(laptop.page)
  await onLaptop.redo('Calmer.', /^The new version is made on this computer from the first step/)
  await until('the new version', () => madeNow() > before, MAKING_MS)
  await onLaptop.sheet.getByText('Needs approval', { exact: true }).waitFor()

  const looks = ({ aiFolder }: Vellora) => aiCalls(aiFolder).filter(({ kind }) => kind === 'look').length
  setAiBehaviour(laptop.aiFolder, { fault: { is: 'hang', kind: 'look' } })
  const looked = looks(laptop)
  await onLaptop.redo('Calmer still.', 'The new version is made on this computer.')
  await until('the look at what was made anew', () => looks(laptop) > looked, MAKING_MS)
  const desk = await launchVellora({ as: 'noa', service: laptop.service })
  setAiBehaviour(desk.aiFolder, { fault: { is: 'hang', kind: 'look' } })
  await laptop.kill()
  laptop.service.passTime(4 * MINUTE_MS)
  await openPost(desk.page, id)
  const atDesk = sheetOf(desk.page)
  await atDesk.sheet
    .getByText('Nothing is made now: your other computer has this Post, and is off.')
    .waitFor()
  await desk.picture('computer-away')
  await atDesk.press('Take over')
  await atDesk.sheet.getByText('Nothing is made now').waitFor({ state: 'hidden' })
  expect(store.find(posts, { id })?.making?.work).toMatchObject({ note: 'Calmer still.', approved: true })
  await until('the look here', () => looks(desk) > 0, MAKING_MS)
  expect(aiCalls(desk.aiFolder).map(({ kind }) => kind)).toEqual(['look'])

  await atDesk.press('Stop the new version')
  await desk.page
    .getByRole('dialog', { name: 'Stop the new version?' })
    .getByRole('button', { name: 'Stop the new version' })
    .click()
  await atDesk.sheet.getByRole('button', { name: 'Approve', exact: true }).waitFor()
  expect([store.find(posts, { id })?.state, madeNow()]).toEqual(['needs_approval', before + 1])
})

test('of two people who pick up the same Post, the second reads who was first', async () => {
  const noa = await launchVellora({ as: 'noa' })
  const amir = await launchVellora({ as: 'amir', service: noa.service })
  const { id } = postOf(noa.service, 'Words to share', 'unclaimed')
  const [hers, his] = [noa.page, amir.page].map(page => page.getByRole('button', { name: 'OK, pick up' }))
  for (const { page } of [noa, amir]) {
    await page.locator(`.gcard[data-slide="${id}"]`).getByRole('button', { name: 'Pick up' }).click()
  }
  await his?.waitFor()
  await hers?.click()
  await hers?.waitFor({ state: 'hidden' })
  await his?.click()
  await amir.page.getByText('noa picked this Post up before you, and makes it now.').waitFor()
})

function postOf(service: LaunchedService, pipeline: string, state: Post['state'], maker?: string): Post {
  const { store } = service.inside()
  const found = store.list(posts, { state, trial: false }, 'slotAt').find(post => {
    const isTheirs = !maker || store.find(people, { id: post.makerId ?? '' })?.username === maker
    return isTheirs && store.find(pipelines, { id: post.pipelineId })?.name === pipeline
  })
  if (!found) throw new Error(`The demo has no such Post of ${pipeline}.`)
  return found
}

function sheetOf(page: Page) {
  const sheet = page.locator('.ps-sheet')
  const press = (name: string) => sheet.getByRole('button', { name, exact: true }).click()
  return {
    sheet,
    press,
    async redo(note: string, told: string | RegExp) {
      await press('Redo with notes')
      await sheet.getByRole('textbox', { name: 'What should change?' }).fill(note)
      await sheet.getByText(told).waitFor()
      await press('Redo')
    },
  }
}

async function openPost(page: Page, id: string): Promise<void> {
  await page.locator(`.gcard[data-slide="${id}"] .gopen`).press('Enter')
}
