import { test } from 'vitest'
import { openInBrowser, PHONE } from './browser.ts'
import { button, section } from './first-steps.ts'
import { launchVellora } from './journey.ts'

test('a Post is approved on the Phone page that Settings opened, and the page ends with the sign-in', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page } = vellora
  await section(page, 'settings').click()
  await page.getByRole('tab', { name: 'This computer' }).click()
  await page.getByRole('link', { name: 'Open the Phone page' }).click()
  const phone = await openInBrowser(await vellora.openedAddress(), PHONE)

  const approve = phone.locator('[data-path$="/approve"]')
  const id = await phone.locator('[data-post]').filter({ has: approve }).first().getAttribute('data-post')
  await section(page, 'home').click()
  const inWindow = page.locator(`.gcard[data-slide="${id}"]`)
  await inWindow.waitFor()
  const card = phone.locator(`[data-post="${id}"]`)
  await button(card, 'Approve').tap()
  await card.getByText('Scheduled').waitFor()
  await inWindow.waitFor({ state: 'detached' })

  await page.getByRole('button', { name: /^Your profile/ }).click()
  await button(page, 'Sign out').click()
  await phone.waitForURL(/^blob:/)
  await phone.getByText(/^This page is not signed in/).waitFor()
})
