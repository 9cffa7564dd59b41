import { dayInZone } from '@vellora/records/core/calendar-days.ts'
import type { Page } from 'playwright-core'

/** Opens a Post of this week or the next from the Calendar. `name` is its button's, `at` when it is due. */
export async function openFromCalendar(page: Page, name: RegExp, at: string | undefined) {
  if (!at) throw new Error(`No Post is due that could be opened by ${name}.`)
  await page.locator('[data-section=calendar]').click()
  const grid = page.locator('.cal-grid:not(.is-leaving)')
  await grid.locator('[data-day]').first().waitFor()
  // A week's days stand there at once, its Posts only little by little.
  const zone = await page.evaluate(() => Intl.DateTimeFormat().resolvedOptions().timeZone)
  const inThisWeek = await grid.locator(`[data-day="${dayInZone(Date.parse(at), zone)}"]`).count()
  if (inThisWeek === 0) await page.getByRole('button', { name: 'Next week' }).click()
  await grid.getByRole('button', { name }).first().press('Enter')
}
