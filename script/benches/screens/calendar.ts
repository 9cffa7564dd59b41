import { pipelines } from '../../../apps/online-service/src/domain/pipelines.ts'
import { addPost } from '../../../apps/online-service/src/domain/posts/post-slots.ts'
import type { ScreenBench } from '../screen-bench.ts'

const FOUR_WEEKS_MS = 28 * 24 * 60 * 60 * 1000

export const bench: ScreenBench = {
  things: 'more Posts in the month',
  counts: [5, 500],
  fill(service, count) {
    const [pipeline] = service.store.list(pipelines, { state: 'live' })
    if (!pipeline) throw new Error('The demo has no live Pipeline.')
    const today = new Date(service.now())
    const first = new Date(today.getFullYear(), today.getMonth()).getTime()
    for (let number = 0; number < count; number++) {
      const slotAt = new Date(first + (FOUR_WEEKS_MS * number) / count).toISOString()
      addPost(service, pipeline, { slotAt, state: 'published' })
    }
  },
  async approach(page) {
    await page.locator('[data-section=calendar]').click()
    await page.getByRole('button', { name: 'Day', exact: true }).click()
    await page.locator('.calendar[aria-busy=false] .cal-time').waitFor()
    return page.getByRole('button', { name: 'Month', exact: true })
  },
  shown: '.calendar[aria-busy=false] .cal-month',
  scrolls: '.cal-month',
}
