import { pipelines } from '../../../apps/online-service/src/domain/pipelines.ts'
import { addPost } from '../../../apps/online-service/src/domain/posts/post-slots.ts'
import { postChannels, postVersions } from '../../../apps/online-service/src/domain/posts/posts.ts'
import type { ScreenBench } from '../screen-bench.ts'

/** Inside the shortest period that Stats show. */
const SIX_DAYS_MS = 6 * 24 * 60 * 60 * 1000

export const bench: ScreenBench = {
  things: 'more published Posts',
  counts: [5, 2000],
  fill(service, count) {
    const { store, now } = service
    const pipeline = store.find(pipelines, { name: 'Bread in one line' })
    const version = store.find(postVersions, { number: 1 })
    if (!pipeline || !version) throw new Error('The demo has no Post to copy.')
    for (let number = 1; number <= count; number++) {
      const slotAt = new Date(now() - (SIX_DAYS_MS * number) / count).toISOString()
      const { id: postId } = addPost(service, pipeline, { slotAt, state: 'published' })
      store.insert(postVersions, { ...version, postId, cover: null })
      store.change(postChannels, { postId }, { state: 'published', publishedAt: slotAt })
    }
  },
  async approach(page) {
    const stats = page.locator('[data-section=stats]')
    const bakery = page.locator('.page-card', { hasText: 'Hollow Bakery' })
    await stats.click()
    await bakery.or(page.locator('.st-table')).first().waitFor()
    if (await bakery.isVisible()) await bakery.click()
    await page.locator('[data-section=settings]').click()
    return stats
  },
  shown: '.st-posts[aria-busy=false] .st-row',
}
