import { randomUUID } from 'node:crypto'
import { members, pages } from '../../../apps/online-service/src/domain/pages.ts'
import type { ScreenBench } from '../screen-bench.ts'

export const bench: ScreenBench = {
  things: 'more Pages',
  counts: [2, 200],
  fill({ store }, count) {
    const garden = store.find(pages, { name: 'Slow Garden' })
    if (!garden) throw new Error('The demo has no Slow Garden.')
    for (let number = 1; number <= count; number++) {
      const id = randomUUID()
      store.insert(pages, { ...garden, id, name: `Garden ${number}`, logo: null })
      store.insert(members, {
        pageId: id,
        personId: garden.createdBy,
        access: 'manager',
        joinedAt: garden.createdAt,
      })
    }
  },
  async approach(page) {
    await page.keyboard.press('Escape')
    return page.locator('.page-switcher')
  },
  shown: '.page-menu .page-menu-item',
  scrolls: '.page-menu',
}
