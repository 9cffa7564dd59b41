import { sentence } from '@vellora/records/core/sentence.ts'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'
import type { Locator, Page } from 'playwright-core'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { KeptDemoSignIn } from '../../../demo-sign-in/demo-sign-in.ts'
import { settle } from './capture-browser.ts'
import { orProblem } from './capture-problem.ts'
import type { ProductWays } from './product-ways.ts'

const FORM_MS = 1500
const LATER_FORM_MS = 4000
const ENTRY_MS = 500
const SIGN_IN_MS = 15_000
const TRIES = 3

const PASSWORD_FIELD = 'input[type="password"]:visible'
const NO_NAME_TYPES = [
  'password',
  'hidden',
  'checkbox',
  'radio',
  'submit',
  'button',
  'file',
  'image',
  'reset',
]
const NAME_FIELD = `input${NO_NAME_TYPES.map(type => `:not([type="${type}"])`).join('')}:visible`
const SUBMIT = 'button[type="submit"]:visible, input[type="submit"]:visible'

const SIGN_IN_PAGE = /(?:sign|log)[ -]?in|auth|welcome back/i
const ENTRY_NAME = /^\s*(?:sign|log)[ -]?in\s*$/i
const SEND_NAME = /(?:sign|log)[ -]?in|continue|next|submit/i

/** Signs in when the product asks for it or offers it: on one page, on two, or behind a link. */
export async function signedIn(page: Page, ways: ProductWays): Promise<void> {
  const { signIn } = ways
  for (let tried = 0; tried < TRIES; tried++) {
    if (await appears(page.locator(PASSWORD_FIELD), tried === 0 ? FORM_MS : LATER_FORM_MS)) {
      if (signIn) return sendSignIn(page, signIn, ways)
      throw new PermanentStepFailure(
        'The product asks for a sign-in, and no demo sign-in is saved for this Pipeline. Type the demo sign-in under the web address on the Screens step, and make the Post again.',
      )
    }
    if (!signIn || !((await sentUser(page, signIn, ways)) || (await openedSignIn(page)))) return
  }
}

async function sentUser(page: Page, { user }: KeptDemoSignIn, ways: ProductWays): Promise<boolean> {
  const field = page.locator(NAME_FIELD).first()
  if (!(await isThere(field)) || !SIGN_IN_PAGE.test(`${page.url()} ${await page.title()}`)) return false
  await orProblem(
    "Vellora's browser could not type the demo sign-in's user into the product's sign-in form.",
    async () => {
      await typeSecret(field, user, ways)
      await field.press('Enter')
    },
  )
  return true
}

async function openedSignIn(page: Page): Promise<boolean> {
  const entry = page
    .getByRole('link', { name: ENTRY_NAME })
    .or(page.getByRole('button', { name: ENTRY_NAME }))
  if (!(await appears(entry, ENTRY_MS))) return false
  await orProblem("Vellora's browser could not open the product's sign-in.", () => entry.first().click())
  await settle(page)
  return true
}

async function sendSignIn(page: Page, { user, password }: KeptDemoSignIn, ways: ProductWays): Promise<void> {
  const waitMs = ways.patience?.signIn ?? SIGN_IN_MS
  const passwordField = page.locator(PASSWORD_FIELD)
  await orProblem(
    "Vellora's browser could not type the demo sign-in into the product's sign-in form.",
    async () => {
      const form = page.locator('form', { has: passwordField }).first()
      const scope = (await isThere(form)) ? form : page
      const name = scope.locator(NAME_FIELD).first()
      if (await isThere(name)) await typeSecret(name, user, ways)
      const field = scope.locator(PASSWORD_FIELD).first()
      await typeSecret(field, password, ways)
      for (const button of [scope.locator(SUBMIT), scope.getByRole('button', { name: SEND_NAME })]) {
        if (await isThere(button)) return button.first().click()
      }
      await field.press('Enter')
    },
  )
  await passwordField
    .first()
    .waitFor({ state: 'hidden', timeout: waitMs })
    .catch((error: unknown) => {
      if (page.isClosed()) throw error
      throw new PermanentStepFailure(
        sentence(
          'The product did not accept the demo sign-in: its sign-in form was still showing {seconds} seconds after the sign-in was sent. Check the demo sign-in on the Screens step.',
          { seconds: Math.round(waitMs / 1000) },
        ),
      )
    })
  await settle(page)
}

/** Types into the very document whose address was checked: the page may lead on to another site meanwhile. */
async function typeSecret(field: Locator, secret: string, ways: ProductWays): Promise<void> {
  const element = await field.elementHandle()
  const address = await element?.evaluate(() => location.href)
  if (!element || address === undefined) throw new Error('The field is gone.')
  refuseUnencrypted(address)
  await refuseOtherSites(new URL(address), ways)
  await element.fill(secret)
}

/** A redirect, or a link that somebody wrote into the product, may lead to anybody's form. */
async function refuseOtherSites({ host }: URL, { signIn, onRefusedHost }: ProductWays): Promise<void> {
  // Early versions kept a sign-in without its site, and an Editor may have changed the address since.
  const hosts = [signIn?.host ?? '', ...(signIn?.allowedHosts ?? [])]
  if (hosts.some(allowed => withoutWww(allowed) === withoutWww(host))) return
  await onRefusedHost?.(host).catch(() => {})
  throw new PermanentStepFailure(
    sentence(
      'The product asks for its sign-in on {host}, another site than the demo sign-in was saved for, so Vellora did not type it there. If your product signs in on {host}, allow that under the demo sign-in on the Screens step, and make the Post again.',
      { host },
    ),
  )
}

function withoutWww(host: string): string {
  return host.replace(/^www\./, '')
}

/** The product's address is encrypted or on this Computer, but it may lead on to a page that is neither. */
export function refuseUnencrypted(address: string): void {
  const { protocol, origin, host } = new URL(address)
  if (protocol === 'https:' || (protocol === 'http:' && parseProductAddress(origin).ok)) return
  throw new PermanentStepFailure(
    sentence(
      "The product's sign-in form at {host} is not on an https:// page, so Vellora did not type the demo sign-in into it: it would be sent in the clear. Check the web address on the Screens step.",
      { host },
    ),
  )
}

async function appears(locator: Locator, timeout: number): Promise<boolean> {
  const first = locator.first()
  try {
    await first.waitFor({ timeout })
    return true
  } catch {
    // On a busy computer the time may be over before the first look.
    return first.isVisible().catch(() => false)
  }
}

async function isThere(locator: Locator): Promise<boolean> {
  return (await locator.count()) > 0
}
