import { addChannel } from '../../../apps/online-service/src/domain/channels.ts'
import { pages } from '../../../apps/online-service/src/domain/pages.ts'
import type { ScreenBench } from '../screen-bench.ts'

export const bench: ScreenBench = {
  things: 'more Channels',
  counts: [0, 50],
  fill(service, count) {
    const bakery = service.store.find(pages, { name: 'Hollow Bakery' })
    if (!bakery) throw new Error('The demo has no Hollow Bakery.')
    for (let number = 1; number <= count; number++) {
      addChannel(service, { pageId: bakery.id, platform: 'instagram', name: `bakery.${number}` })
    }
  },
  async approach(page) {
    await page.locator('button.page-area').click()
    await page.getByRole('menuitemradio', { name: /Hollow Bakery/ }).click()
    await page.locator('[data-section=members]').click()
    await page.locator('.members-list').waitFor()
    return page.locator('[data-section=connections]')
  },
  shown: '.channel-tile',
  scrolls: '.frame-screen',
}
