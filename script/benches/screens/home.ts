import { addBusyPage } from '../busy-page.ts'
import type { ScreenBench } from '../screen-bench.ts'

export const bench: ScreenBench = {
  things: 'more Posts to approve',
  counts: [5, 500],
  fill: addBusyPage,
  async approach(page) {
    await page.locator('[data-section=connections]').click()
    return page.locator('[data-section=home]')
  },
  shown: '.home .gcard',
  scrolls: '.frame-screen',
}
