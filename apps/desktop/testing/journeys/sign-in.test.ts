import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { computer, onlineService } from './running-vellora.ts'

/** VELLORA_PICTURES names a folder for pictures of the way. */
const pictures = process.env.VELLORA_PICTURES

const PERSON = { username: 'ana.lee', email: 'ana@mail.example', password: 'a long password' }

test('a person signs up, mistypes, signs in, restarts, sees the service go and come back, and signs out', async () => {
  const service = await onlineService()
  const desk = await computer({ look: 'light' })

  const first = await desk.start(service.address)
  const { page } = first
  // What was sent by keyboard can be mended by keyboard.
  await button(page, 'Create account').press('Enter')
  await expect.poll(() => focused(page)).toBe('username')
  await page.getByLabel('Username').fill(PERSON.username)
  await page.getByLabel('Email').fill(PERSON.email)
  await page.getByLabel('Password').fill(PERSON.password)
  await picture(page, 'sign-up')
  await button(page, 'Create account').click()
  await page.getByText('Check your email').waitFor()
  await button(page, 'Sign in').click()
  await page.getByText('Not confirmed yet').waitFor()
  await picture(page, 'confirm-email')
  expect((await fetch(await service.mailedLink())).status).toBe(200)
  await button(page, 'Sign in').click()
  await page.getByRole('button', { name: /^Your profile/ }).waitFor()
  await picture(page, 'signed-in')
  await first.quit()

  const second = await desk.start(service.address)
  await second.page.getByRole('button', { name: /^Your profile/ }).waitFor()
  await second.quit()

  await service.stop()
  const third = await desk.start(service.address)
  await third.page.getByText("Vellora can't be reached").waitFor()
  await picture(third.page, 'unreachable')
  await service.comeBack()
  await button(third.page, 'Try again').click()
  await third.page.getByRole('button', { name: /^Your profile/ }).click()
  // At its end, where it reaches over the main area.
  await button(third.page, 'Sign out').click({ position: { x: 260, y: 18 } })

  await third.page.getByLabel('Username or email').waitFor()
  expect(await third.page.getByLabel('Username or email').inputValue()).toBe(PERSON.username)
  await third.page.getByLabel('Password').fill('a wrong password')
  await button(third.page, 'Sign in').press('Enter')
  await third.page.getByText('Those details match no account').waitFor()
  expect(await focused(third.page)).toBe('Sign in')
  expect(await third.page.getByLabel('Password').inputValue()).toBe('a wrong password')
  await picture(third.page, 'refused')
}, 60_000)

test('the window speaks Hebrew from right to left, in the dark', async () => {
  const service = await onlineService()
  const desk = await computer({ look: 'dark', language: 'he' })
  const { page } = await desk.start(service.address)
  const root = page.locator('html')
  expect([await root.getAttribute('lang'), await root.getAttribute('dir')]).toEqual(['he', 'rtl'])
  const [ground] = await page.evaluate(
    () => getComputedStyle(document.body).backgroundColor.match(/\d+/g) ?? [],
  )
  expect(Number(ground)).toBeLessThan(60)
  await page.getByRole('tab', { selected: true }).press('ArrowLeft')
  await page.keyboard.press('Enter')
  await page.getByLabel('שם משתמש או אימייל').fill('nobody')
  await page.getByLabel('סיסמה').fill('a wrong password')
  await page.getByRole('button', { name: 'התחברות', exact: true }).click()
  await page.getByRole('alert').waitFor()
  await picture(page, 'refused-he-dark')
}, 30_000)

function button(page: Page, name: string) {
  return page.getByRole('button', { name, exact: true })
}

/** The field or button that has the focus. */
function focused(page: Page) {
  return page.evaluate(() => {
    const { activeElement } = document
    return activeElement?.getAttribute('name') ?? activeElement?.textContent
  })
}

async function picture(page: Page, name: string): Promise<void> {
  if (!pictures) return
  mkdirSync(pictures, { recursive: true })
  await page.waitForTimeout(600)
  await page.screenshot({ path: join(pictures, `${name}.png`) })
}
