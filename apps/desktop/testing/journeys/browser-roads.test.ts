import { test } from 'vitest'
import { openInBrowser, PHONE, startBrowser } from './browser.ts'
import { button, PASSWORD, section } from './first-steps.ts'
import { launchVellora } from './journey.ts'

const EMAIL = 'ana@mail.example'

test('a Post is approved on the Phone page that Settings opened, and the page ends with the sign-in', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page } = vellora
  await section(page, 'settings').click()
  await page.getByRole('tab', { name: 'This computer' }).click()
  await page.getByRole('link', { name: 'Open the Phone page' }).click()
  const phone = await openInBrowser(await vellora.openedAddress(), PHONE)

  const approve = button(phone, 'Approve')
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

test('a newcomer reads the terms, confirms their email after a restart, and logs in to a Channel in their browser', async () => {
  const vellora = await launchVellora()
  const { page, service } = vellora
  const browser = await (await startBrowser()).newPage()
  await page.getByRole('link', { name: 'Terms of Service' }).click()
  await browser.goto(await vellora.openedAddress())
  await browser.getByRole('heading', { name: 'Terms of Service' }).waitFor()

  await page.getByLabel('Username').fill('ana')
  await page.getByLabel('Email').fill(EMAIL)
  await page.getByLabel('Password').fill(PASSWORD)
  await button(page, 'Create account').click()
  await page.getByText('Check your email').waitFor()
  await service.stop()
  await service.resume()
  await browser.goto(await service.mailedLink(EMAIL))
  await button(browser, 'Send me a new link').click()
  await browser.getByText('A new link is on its way.').waitFor()
  await browser.goto(await service.mailedLink(EMAIL))
  await browser.getByLabel('Your password').fill(PASSWORD)
  await button(browser, 'Confirm').click()
  await browser.getByText('Your email is confirmed').waitFor()
  await button(page, 'Sign in').click()

  await button(page, 'Continue').click()
  await page.getByLabel('Page name').fill('Juniper Bakehouse')
  await button(page, 'Make Page').click()
  const instagram = page.getByRole('listitem', { name: 'Instagram' })
  await button(instagram, 'Connect').click()
  await browser.goto(await vellora.openedAddress())
  await browser.getByLabel('Account name').fill('juniper.bakes')
  // Many people press twice, and the second press would find the login over.
  await button(browser, 'Allow Vellora to publish').dblclick({ delay: 60 })
  await browser.getByText('Instagram is connected').waitFor()
  await instagram.getByText('juniper.bakes').waitFor()
})
