import { addDays, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

test('a Manager reads the bell, and opens Posts from it and from Home', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page } = vellora
  const panel = page.getByRole('dialog', { name: 'Notifications' })
  const sheet = page.locator('.ps-sheet:has(.ps-version)')
  const closeSheet = async () => {
    // Some keys of this button are its own.
    await sheet.locator('.pv-full').first().press('Escape')
    await sheet.waitFor({ state: 'detached' })
  }

  // Pressed while another screen is on its way, Home stays.
  await page.locator('[data-section=home][aria-current]').waitFor()
  const section = await page.evaluate(async () => {
    document.querySelector<HTMLElement>('[data-section=calendar]')?.click()
    await new Promise(resolve => setTimeout(resolve))
    document.querySelector<HTMLElement>('[data-section=home]')?.click()
    await new Promise(resolve => requestIdleCallback(resolve))
    return document.querySelector<HTMLElement>('nav [aria-current]')?.dataset.section
  })
  expect(section).toBe('home')

  await page.getByRole('button', { name: /to approve$/ }).press('Enter')
  await page.locator('.gcard[data-job=approve] button:focus').waitFor()
  // Not a Story, which has no full screen.
  const pictures = page.locator('.gcard[data-job=approve]', { hasText: 'Words to share' }).first()
  await pictures.getByRole('button', { name: 'Approve' }).click()
  await closeSheet()

  const corner = page.locator('.next-slot', { hasText: 'Bread in one line' }).locator('.pv-full').first()
  await corner.press('Enter')
  const viewer = page.locator('.viewer')
  const video = viewer.locator('video')
  await viewer.getByRole('button', { name: 'Download' }).waitFor()
  await expect
    .poll(() => video.evaluate(element => element instanceof HTMLVideoElement && element.currentTime > 0))
    .toBe(true)
  await page.keyboard.press('Escape')
  await viewer.waitFor({ state: 'detached' })
  expect(await page.locator('.next-slot .pv-full:focus').count()).toBe(1)

  // Closing the panel makes its entries seen, not read.
  await page.locator('.vl-bell.has-unread').click()
  await panel.getByRole('button', { name: 'Hollow Bakery', exact: true }).click()
  expect(await panel.getByRole('button', { name: 'Mark all read' }).isDisabled()).toBe(true)
  await page.keyboard.press('Escape')
  await panel.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Notifications', exact: true }).click()
  await panel
    .getByRole('button', { name: /^Open: Needs your approval/ })
    .first()
    .press('Enter')
  await closeSheet()

  await page.locator('.vl-bell').click()
  await panel.locator('.is-unread').first().waitFor()
  await panel.getByRole('button', { name: 'Mark all read' }).click()
  await expect.poll(() => panel.locator('.is-unread .note-hit').count()).toBe(0)
  await page.keyboard.press('Escape')

  // At some hours Home has one such Post only. Last week had many, and a Reel or pictures may come next.
  await page.locator('[data-section=calendar]').click()
  await page.getByRole('button', { name: 'Previous week' }).click()
  const zone = await page.evaluate(() => Intl.DateTimeFormat().resolvedOptions().timeZone)
  const reel = page
    .locator(`.cal-grid:not(.is-leaving) [data-day="${addDays(dayInZone(Date.now(), zone), -7)}"]`)
    .locator('[data-entry=post]', { hasText: 'Bread in one line' })
    .first()
  await reel.getByRole('button', { name: 'Open Bread in one line full screen' }).press('Enter')
  const first = await video.getAttribute('src')
  await page.keyboard.press('ArrowRight')
  await expect
    .poll(() => video.evaluateAll(all => all.map(one => one.getAttribute('src'))))
    .not.toContain(first)
})
