import { addBusyPage } from '../busy-page.ts'
import type { ScreenBench } from '../screen-bench.ts'

export const bench: ScreenBench = {
  things: 'more Posts in the week',
  counts: [5, 500],
  fill: addBusyPage,
  async approach(page) {
    await page.locator('[data-section=calendar]').click()
    await page.getByRole('button', { name: 'Week', exact: true }).click()
    await page.locator('.calendar[aria-busy=false] .cal-time').waitFor()
    await page.locator('[data-section=connections]').click()
    return page.locator('[data-section=calendar]')
  },
  shown: '.calendar[aria-busy=false] .cal-time [data-entry]',
  scrolls: '.cal-scroll',
}
