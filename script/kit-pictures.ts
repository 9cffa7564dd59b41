/*
 * Takes three pictures of the kit's page in each of four looks: the whole page with a date field
 * open, then a sheet, then a dialog. The steps build on each other, so their order matters.
 */
import { mkdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { openKitPages } from './kit-page.ts'

const folder = resolve(process.argv[2] ?? join(import.meta.dirname, '../apps/desktop/dist/kit-pictures'))
const looks = {
  light: 'theme=light',
  dark: 'theme=dark',
  hebrew: 'theme=light&lang=he',
  'hebrew-dark': 'theme=dark&lang=he',
}

mkdirSync(folder, { recursive: true })
const pages = await openKitPages()
try {
  for (const [name, search] of Object.entries(looks)) {
    // Without options `open` gives the same shared page each time, and loading its address again
    // clears the dialog that the look before left open.
    const page = await pages.open(search)
    await page.locator('.vl-date-field').first().click()
    await page.locator('.vl-date-day[data-day="2026-03-24"]').hover()
    await take(page, name, { fullPage: true })
    await page.keyboard.press('Escape')
    await page.getByRole('button', { name: /^Cadence/ }).click()
    await take(page, `${name}-sheet`)
    await page.getByRole('button', { name: 'Rename' }).click()
    await take(page, `${name}-dialog`)
  }
} finally {
  await pages.stop()
}

async function take(page: Page, name: string, { fullPage = false } = {}): Promise<void> {
  const path = join(folder, `${name}.png`)
  // Playwright brings finite animations to their end, so no picture catches a sheet halfway in.
  await page.screenshot({ path, fullPage, animations: 'disabled' })
  console.log(path)
}
