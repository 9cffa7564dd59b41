import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { NO_RESTART_IN_PLACE } from '../system-gaps.ts'
import { openInBrowser } from './browser.ts'
import { launchVellora } from './journey.ts'

test('a person changes their profile, adds a phone, and turns Vellora dark and Hebrew', async () => {
  const vellora = await launchVellora({ as: 'noa', look: 'light' })
  const { page, service } = vellora
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const openTab = (name: string) => page.getByRole('tab', { name }).click()
  const field = (label: string) => page.getByLabel(label, { exact: true })
  const sees = (text: string) => page.getByText(text).first().waitFor()

  await page.locator('[data-section=connections]').click()
  await page.getByRole('button', { name: /^Claude Default/ }).click()
  await press('Sonnet 5.5')
  await sees('Default · Sonnet 5.5 · High')
  await vellora.picture('settings-your-ai')
  await page.keyboard.press('Escape')

  await page.locator('[data-section=settings]').click()
  await press('Edit your name')
  await field('Name').fill(' Noa Baker ')
  await press('Save name')
  await sees('Name changed to Noa Baker')

  await press('Change your password')
  await field('Your password now').fill('not my password')
  await field('New password').fill('a much better password')
  await press('Change password')
  await sees('That is not your password.')
  await vellora.picture('settings-profile')
  await field('Your password now').fill(service.demoPassword ?? '')
  await press('Change password')
  await sees('Password changed')

  const photo = join(vellora.homeFolder, 'photo.png')
  await writeFile(photo, await page.screenshot())
  await field('Photo file').setInputFiles(photo)
  await page.getByRole('slider', { name: 'Zoom' }).fill('2')
  await vellora.picture('settings-photo')
  await press('Use photo')
  await sees('Photo changed')

  await openTab('Notifications')
  await page.getByRole('switch', { name: 'Email: Post failed', checked: true }).click()
  await page.locator('[role=switch][aria-busy]').waitFor({ state: 'detached' })
  await openTab('Invitations')
  await field('Email').fill('Dana@example.com')
  await press('Send Invitation')
  await press('Cancel the Invitation to dana@example.com')
  await sees('Invitation cancelled')
  await openTab('Notifications')
  await page.getByRole('switch', { name: 'Email: Post failed', checked: false }).waitFor()

  await openTab('This computer')
  await sees('Only this computer is signed in')
  const phonePage = page.getByRole('link', { name: 'Open the Phone page' })
  await phonePage.click()
  const address = await vellora.openedAddress()
  expect(address).toMatch(/\/phone#code=[\w-]{43}$/)
  const [, code] = address.split('#code=')
  const phone = await openInBrowser(address, { userAgent: 'Android' })
  await phone.locator('[data-post]').first().waitFor()
  await sees('Android phone')
  await expect.poll(() => phonePage.getAttribute('href')).not.toContain(code)
  await vellora.picture('settings-computer')
  await press('Remove Android phone')
  await sees('None yet')

  await openTab('Appearance')
  await page.getByRole('radio', { name: 'Dark' }).click()
  if (NO_RESTART_IN_PLACE) return
  await page.getByRole('radio', { name: 'עברית' }).click()
  const hebrew = await vellora.nextWindow()
  await hebrew.locator('[data-section=settings]').click()
  await hebrew.getByRole('tab', { name: 'מראה' }).click()
  await hebrew.getByRole('radio', { name: 'כהה', checked: true }).waitFor()
  await vellora.picture('settings-hebrew')
})
