import { posts, postVersions } from '../../../apps/online-service/src/domain/posts/posts.ts'
import type { ScreenBench } from '../screen-bench.ts'

export const bench: ScreenBench = {
  things: 'more Versions of the Post',
  counts: [1, 50],
  fill({ store }, count) {
    for (const { id: postId } of store.list(posts, { state: 'needs_approval' })) {
      const latest = store.list(postVersions, { postId }, 'number').at(-1)
      for (let more = 1; latest && more <= count; more++) {
        // The files stay with the first Version, so the sheet is timed without its video.
        store.insert(postVersions, {
          ...latest,
          number: latest.number + more,
          cover: null,
          redoNote: 'Shorter',
        })
      }
    }
  },
  async approach(page) {
    await page.keyboard.press('Escape')
    await page.locator('.ps-sheet').waitFor({ state: 'detached' })
    await page.locator('[data-section=calendar]').click()
    await page.getByRole('button', { name: 'Month', exact: true }).click()
    await page.locator('.calendar[aria-busy=false] .cal-month').waitFor()
    const waiting = page.getByRole('button', { name: /^Open .*, Needs approval/ })
    if ((await waiting.count()) === 0) await page.getByRole('button', { name: /^Next/ }).click()
    return waiting.first()
  },
  shown: '.ps-sheet .ps-version',
  scrolls: '.ps-details',
}
