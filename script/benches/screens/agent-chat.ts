import { randomUUID } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pages } from '../../../apps/online-service/src/domain/pages.ts'
import type { ScreenBench } from '../screen-bench.ts'

const ANSWER = [
  '**Crumb School** did best on Instagram and TikTok, above all "Steam makes it sing". Here is a plan:',
  '- **Week 1 · 20–26 Oct** — Three Reels about the starter, with #sourdough.',
  '- **Week 2 · 27 Oct–2 Nov** — Two carousels and a *short* Story.',
].join('\n')

export const bench: ScreenBench = {
  things: 'messages',
  counts: [4, 500],
  fill({ store }, count, dataFolder) {
    const noa = store.find(pages, { name: 'Slow Garden' })?.createdBy
    if (!noa) throw new Error('The demo has no Slow Garden.')
    const [id, at] = [randomUUID(), new Date().toISOString()]
    const messages = Array.from({ length: count }, (_, index) => ({
      id: randomUUID(),
      at,
      ...(index % 2 === 0 ? { role: 'person', text: `Question ${index}?` } : { role: 'agent', text: ANSWER }),
    }))
    const folder = join(dataFolder, 'agent-chats', noa)
    mkdirSync(folder, { recursive: true })
    writeFileSync(join(folder, `${id}.json`), JSON.stringify({ id, updatedAt: at, messages }))
  },
  async approach(page) {
    const toggle = page.locator('.agent-toggle')
    // Slow Garden has no tip, on which the panel would open a new chat.
    if (!(await page.locator('.page-switcher').innerText()).includes('Slow Garden')) {
      await page.locator('.page-switcher').click()
      await page.getByRole('menuitemradio', { name: /Slow Garden/ }).click()
      await page.locator('.page-switcher', { hasText: 'Slow Garden' }).waitFor()
    }
    if ((await toggle.getAttribute('aria-pressed')) === 'true') await toggle.click()
    return toggle
  },
  shown: '.chat-log .md-timeline',
  scrolls: '.chat-log',
}
