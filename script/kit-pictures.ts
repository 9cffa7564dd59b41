import { mkdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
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
    const page = await pages.open(search)
    await page.locator('.vl-date-field').first().click()
    await page.locator('.vl-date-day[data-day="2026-03-24"]').hover()
    const path = join(folder, `${name}.png`)
    await page.screenshot({ path, fullPage: true, animations: 'disabled' })
    console.log(path)
  }
} finally {
  await pages.stop()
}
