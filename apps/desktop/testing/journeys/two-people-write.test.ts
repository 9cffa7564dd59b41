import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const card = (page: Page, name: string) => page.locator('.lib-card', { hasText: name })
const railFolder = (page: Page, name: string) => page.locator('.lib-rail-entry', { hasText: name })
const toast = (page: Page, text: string) => page.locator('.lib-toast', { hasText: text })

async function openLibrary(page: Page, pageName: string) {
  await page.locator('.page-switcher').click()
  await page.locator('.page-menu-item', { hasText: pageName }).click()
  await page.locator('[data-section=library]').click()
  await page.locator('.lib-card').first().waitFor()
}

test("another Member's changes take no words from anybody, and no file that was not counted", async () => {
  const size = { width: 1440, height: 900 }
  const noa = await launchVellora({ as: 'noa', size })
  const amir = await launchVellora({ as: 'amir', service: noa.service, audit: false, size })
  for (const { page } of [noa, amir]) await openLibrary(page, 'Hollow Bakery')
  await bothWriteInOneFile(noa.page, amir.page)
  await folderIsFilledUnderItsQuestion(noa.page, amir.page)
  await bothRewordOneLesson(noa.page, amir.page)
})

async function bothWriteInOneFile(noa: Page, amir: Page) {
  const words = (page: Page) => page.getByRole('textbox', { name: "The file's words" })
  for (const page of [noa, amir]) {
    await card(page, 'Words to the song').click()
    await button(page, 'Edit words').click()
  }
  await words(amir).fill('Rye after sunset')
  await words(noa).fill('Rye before sunrise')
  await button(noa, 'Save').click()
  await noa.locator('.lib-text p', { hasText: 'Rye before sunrise' }).waitFor()

  await expect.poll(() => card(amir, 'Words to the song').innerText()).toContain('18 B')
  expect(await words(amir).inputValue()).toBe('Rye after sunset')
  await button(amir, 'Save').click()
  await toast(amir, 'so your words were saved as Words to the song (copy).txt').waitFor()
  await amir.locator('.lib-text p', { hasText: 'Rye after sunset' }).waitFor()
  await card(noa, 'Words to the song (copy).txt').waitFor()
  await noa.locator('.lib-text p', { hasText: 'Rye before sunrise' }).waitFor()
  for (const page of [noa, amir])
    await page.locator('.lib-sheet').getByRole('button', { name: 'Close' }).click()
}

async function folderIsFilledUnderItsQuestion(noa: Page, amir: Page) {
  await button(noa, 'New Folder').click()
  await noa.getByLabel('Folder name').fill('Easter')
  await noa.keyboard.press('Enter')
  await railFolder(amir, 'Easter').click({ button: 'right' })
  await amir.getByRole('menuitem', { name: 'Delete' }).click()
  const question = amir.getByRole('dialog', { name: 'Delete the “Easter” Folder?' })
  await question.getByText('In all: 1 Folder, 0 B.').waitFor()

  await card(noa, 'Words to the song (copy).txt').dragTo(railFolder(noa, 'Easter'))
  await question.getByText('In all: 1 Asset and 1 Folder, 16 B.').waitFor()
  await question.getByRole('button', { name: 'Cancel' }).click()

  await railFolder(amir, 'Easter').click()
  await railFolder(noa, 'Easter').click({ button: 'right' })
  await noa.getByRole('menuitem', { name: 'Delete' }).click()
  await noa.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await toast(amir, 'That Folder is not in the Library any more.').waitFor()
}

async function bothRewordOneLesson(noa: Page, amir: Page) {
  const box = (page: Page) => page.getByRole('textbox', { name: 'Reword this Lesson' })
  for (const page of [noa, amir]) {
    await page.locator('[data-section=pipelines]').click()
    await page.getByRole('button', { name: /^Words to share/ }).click()
    await page.getByRole('tab', { name: 'Recipe' }).click()
    await page.getByRole('button', { name: /^Lessons/ }).click()
    await button(page, 'Reword this Lesson').click()
  }
  await box(amir).fill('At most three words')
  await box(noa).fill('At most six words')
  await button(noa, 'Save').click()
  await amir.getByText('Someone reworded this Lesson meanwhile').waitFor()
  await amir.getByText('At most six words').waitFor()

  await button(noa, 'Remove this Lesson').click()
  await noa.getByText('Lesson removed.').waitFor()
  await button(amir, 'Save').click()
  await amir.getByText('That Lesson is not there any more.').waitFor()
  expect(await box(amir).inputValue()).toBe('At most three words')
  await button(amir, 'Cancel').click()
}

test('a person who is signed out from elsewhere reads why, and finds their words; nobody else does', async () => {
  const { page, service } = await launchVellora({ as: 'noa', allow: [/401/] })
  const laptop = await launchVellora({ as: 'noa', service, audit: false })
  const sheet = page.locator('.ps-sheet')
  const caption = sheet.getByRole('textbox', { name: 'Instagram caption' })
  const name = await page.evaluate(async () => {
    const session = await window.vellora.session.state()
    return session.phase === 'signed_in' ? session.computer.name : ''
  })

  async function isSignedOutFromLaptop() {
    await laptop.page.locator('[data-section=settings]').click()
    await laptop.page.getByRole('tab', { name: 'This computer' }).click()
    await button(laptop.page, `Sign out ${name}`).click()
    await button(laptop.page, `Sign out ${name}`).waitFor({ state: 'detached' })
    // Whoever comes back to the window has it read again.
    await page.evaluate(() => window.dispatchEvent(new Event('focus')))
    await page.getByRole('heading', { name: 'You were signed out' }).waitFor()
  }

  async function signIn(as: string) {
    await page.getByLabel('Username or email').fill(as)
    await page.locator('input[type=password]').fill(service.demoPassword ?? '')
    await page.locator('form').getByRole('button', { name: 'Sign in' }).click()
    await page.locator('.profile-menu, .frame-side').getByText(`@${as}`).waitFor()
  }

  const waiting = page
    .locator('.gcard', { hasText: 'Words to share' })
    .filter({ hasText: 'Made and checked' })
  await waiting.first().locator('.gopen').press('Enter')
  await caption.fill('Bread takes its time.')
  await isSignedOutFromLaptop()
  await signIn('noa')
  expect(await caption.inputValue()).toBe('Bread takes its time.')

  await isSignedOutFromLaptop()
  await signIn('amir')
  await waiting.first().locator('.gopen').press('Enter')
  expect(await caption.inputValue()).not.toBe('Bread takes its time.')
})
