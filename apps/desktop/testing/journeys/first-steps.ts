import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Vellora } from './launcher/launch.ts'

/** Translates an English text of the window into the window's language. */
export type Translate = (english: string) => string

export const PASSWORD = 'a long password'

/** Makes an account and confirms its email. Returns on the wizard's step for the AI Accounts. */
export async function signUp(
  { page, service }: Vellora,
  username: string,
  t: Translate = english => english,
) {
  const email = `${username}@mail.example`
  await page.getByLabel(t('Username')).fill(username)
  await page.getByLabel(t('Email')).fill(email)
  await page.getByLabel(t('Password')).fill(PASSWORD)
  await button(page, t('Create account')).click()
  await page.getByText(t('Check your email')).waitFor()
  await service.confirmEmail({ email, password: PASSWORD })
  await button(page, t('Sign in')).click()
  await page.getByRole('region', { name: 'Claude' }).waitFor()
}

/** Fills in the online service's log-in page, as the person's browser would. */
export async function logInInBrowser(vellora: Vellora, name: string) {
  const body = new URLSearchParams({ name, account: 'posts' })
  expect((await fetch(await vellora.openedAddress(), { method: 'POST', body })).status).toBe(200)
}

export function section(page: Page, id: string): Locator {
  return page.locator(`[data-section=${id}]`)
}

export function button(within: Page | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true })
}
