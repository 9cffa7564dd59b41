import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { syncSlots } from '@vellora/online-service/domain/posts/post-slots.ts'
import { posts } from '@vellora/online-service/domain/posts/posts.ts'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

test('Pipelines are deleted, copied, renamed, paused and resumed', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page } = vellora
  const { store, live } = vellora.service.inside()
  const stored = (name: string) => store.find(pipelines, { name, deletedAt: null })
  const { id, pageId } = stored('Sourdough diary') ?? expect.unreachable()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const confirm = async (name: string) => {
    await page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }
  const card = (name: string) => page.getByRole('article', { name, exact: true })
  const heading = (name: string) => page.getByRole('heading', { level: 1, name, exact: true })
  const openMenu = async (name: string) => {
    await page.locator('.builder-sheet').waitFor({ state: 'detached' })
    // Scrolling closes a menu, and a hover waits for the card to stand still.
    await card(name).getByRole('heading').hover()
    await card(name).getByRole('heading').click({ button: 'right' })
  }
  const menu = async (name: string, entry: string) => {
    await openMenu(name)
    await page.getByRole('menuitem', { name: entry }).click()
  }
  await page.locator('[data-section=pipelines]').click()
  await page.locator('.page-card', { hasText: 'Hollow Bakery' }).click()

  await button('Behind the oven').click()
  await button('Stop').click()
  await confirm('Stop the test reel')
  await button('Make the test reel').waitFor()
  await button('Delete draft').click()
  await confirm('Delete draft')
  await page.getByText('Deleted Behind the oven.').waitFor()

  await menu('Words to share', 'Copy Pipeline')
  await heading('Words to share (copy)').waitFor()
  await button('Rename Pipeline').click()
  await page.keyboard.type('Small words')
  await page.keyboard.press('Enter')
  await heading('Small words').waitFor()
  await expect.poll(() => button('Rename Pipeline').evaluate(pencil => pencil.matches(':focus'))).toBe(true)
  const pipelineId = stored('Small words')?.id ?? expect.unreachable()
  // Its test Post and going live are in draft-to-stats.test.ts.
  store.change(pipelines, { id: pipelineId }, { state: 'live' })
  syncSlots(vellora.service.inside(), pipelineId)
  live.changed(pageId, 'pipelines')
  await page.getByRole('region', { name: 'Next Slots' }).getByText('3 of 3').waitFor()

  await button('Pause').click()
  await page.getByText('No new Posts are made.').waitFor()
  await button('Pipelines').last().click()
  await expect.poll(() => button('Small words').evaluate(name => name.matches(':focus'))).toBe(true)
  await menu('Small words', 'Resume')
  await card('Small words').getByText('3 of 3').waitFor()

  // Two people press Pause: the second finds no Resume in its place.
  const colleagueMakesIt = async (state: 'paused' | 'live', shown: string) => {
    store.change(pipelines, { id: pipelineId }, { state })
    live.changed(pageId, 'pipelines')
    await card('Small words').getByText(shown, { exact: true }).waitFor()
  }
  await openMenu('Small words')
  await colleagueMakesIt('paused', 'Paused')
  await page.getByRole('menuitem', { name: 'Pause' }).click()
  await page.getByText('Only a live Pipeline can be paused.').waitFor()
  await colleagueMakesIt('live', 'Live')

  const [, second] = store.list(posts, { pipelineId, trial: false }, 'slotAt')
  store.change(
    posts,
    { id: second?.id },
    { state: 'expired', deleted: { by: null, at: new Date().toISOString() } },
  )
  live.changed(pageId, 'posts')
  await card('Small words').getByRole('button', { name: 'Make a new Post' }).click()
  await card('Small words').getByText('3 of 3').waitFor()

  await menu('Small words', 'Rename')
  await page.keyboard.type('Kept words')
  await vellora.service.stop()
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('alert').waitFor()
  await vellora.service.resume()
  await confirm('Rename')
  await card('Kept words').waitFor()

  await button('Fresh now').click()
  await button('Not now').click()
  await page.getByText('Ready for Autopilot?').waitFor({ state: 'detached' })
  await page.locator('[data-section=pipelines]').click()

  await button('Sourdough diary').click()
  await heading('Sourdough diary').waitFor()
  const service = vellora.service.inside()
  service.store.change(pipelines, { id }, { deletedAt: new Date().toISOString() })
  service.live.changed(pageId, 'pipelines')
  await page.evaluate(() => globalThis.dispatchEvent(new Event('focus')))
  await button('Back to the Pipelines').click()
  await card('Kept words').waitFor()
})
