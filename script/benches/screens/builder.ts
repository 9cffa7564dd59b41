import { addPipeline, pipelines } from '../../../apps/online-service/src/domain/pipelines.ts'
import { syncSlots } from '../../../apps/online-service/src/domain/posts/post-slots.ts'
import type { ScreenBench } from '../screen-bench.ts'

const OPENED = 'Bread in one line'

export const bench: ScreenBench = {
  things: 'more live Pipelines',
  counts: [1, 60],
  fill(service, count) {
    const model = service.store.find(pipelines, { name: OPENED })
    if (!model) throw new Error('The demo has no Pipeline to copy.')
    const { id: _, ...setUp } = model
    for (let number = 1; number <= count; number++) {
      syncSlots(service, addPipeline(service, { ...setUp, name: `Pipeline ${number}` }).id)
    }
  },
  async approach(page) {
    const bakery = page.locator('.page-card', { hasText: 'Hollow Bakery' })
    const name = page.getByRole('button', { name: OPENED, exact: true })
    await page.locator('[data-section=pipelines]').click()
    await bakery.or(name).first().waitFor()
    if (await bakery.isVisible()) await bakery.click()
    await page.locator('.builder-sheet').waitFor({ state: 'detached' })
    return name
  },
  shown: '.builder-sheet:not([data-holding]) .overview-steps[aria-label] > li',
}
