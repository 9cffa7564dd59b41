import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button } from './first-steps.ts'
import { launchVellora } from './journey.ts'

const PERSON = { username: 'ana.lee', email: 'ana@mail.example', password: 'a long password' }

test('a person signs up, mistypes, signs in, restarts, sees the service go and come back, and signs out', async () => {
  const vellora = await launchVellora()
  const { service } = vellora
  let { page } = vellora
  // What was sent by keyboard can be mended by keyboard.
  await button(page, 'Create account').press('Enter')
  await expect.poll(() => focused(page)).toBe('username')
  await page.getByLabel('Username').fill(PERSON.username)
  await page.getByLabel('Email').fill(PERSON.email)
  await page.getByLabel('Password').fill(PERSON.password)
  await vellora.picture('sign-up')
  await button(page, 'Create account').click()
  await page.getByText('Check your email').waitFor()
  await button(page, 'Sign in').click()
  await page.getByText('Not confirmed yet').waitFor()
  await vellora.picture('confirm-email')
  await service.confirmEmail(PERSON)
  await button(page, 'Sign in').click()
  await page.getByText('Connect an AI Account').waitFor()
  await vellora.picture('signed-in')

  page = await vellora.restart()
  await page.getByText('Connect an AI Account').waitFor()

  await service.stop()
  page = await vellora.restart()
  await page.getByText("Vellora can't be reached").waitFor()
  await vellora.picture('unreachable')
  await service.resume()
  await button(page, 'Try again').click()
  await button(page, 'Continue').click()
  await page.getByLabel('Page name').fill('Juniper Bakehouse')
  await button(page, 'Make Page').click()
  await page.getByRole('listitem', { name: 'YouTube' }).waitFor()
  await button(page, 'Skip for now').click()
  await page.getByLabel('What should this Page post?').waitFor()
  await button(page, 'Skip for now').click()
  await page.getByRole('button', { name: /^Your profile/ }).click()
  // At its end, where it reaches over the main area.
  await button(page, 'Sign out').click({ position: { x: 260, y: 18 } })

  await page.getByLabel('Username or email').waitFor()
  expect(await page.getByLabel('Username or email').inputValue()).toBe(PERSON.username)
  await page.getByLabel('Password').fill('a wrong password')
  await button(page, 'Sign in').press('Enter')
  await page.getByText('Those details match no account').waitFor()
  expect(await focused(page)).toBe('Sign in')
  expect(await page.getByLabel('Password').inputValue()).toBe('a wrong password')
  await vellora.picture('refused')
})

test('the window speaks Hebrew from right to left, in the dark', async () => {
  const vellora = await launchVellora({ look: 'dark', language: 'he' })
  const { page } = vellora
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
  await vellora.picture('refused-he-dark')
})

/** The field or button that has the focus. */
function focused(page: Page) {
  return page.evaluate(() => {
    const { activeElement } = document
    return activeElement?.getAttribute('name') ?? activeElement?.textContent
  })
}
