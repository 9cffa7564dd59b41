/** The kit's own page, built as the window's page is and opened in the computer's browser, for pictures and tests. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { build, preview } from 'vite'
import { findBrowser } from '../apps/desktop/src/runtime/chromium/find-browser.ts'
import { THIS_SYSTEM } from '../apps/desktop/src/runtime/this-system.ts'

const desktop = resolve(import.meta.dirname, '../apps/desktop')

export type KitPages = {
  /** Opens the page with what stands after the question mark of its address; with options in a browser of its own. */
  readonly open: (search: string, options?: BrowserContextOptions) => Promise<Page>
  readonly stop: () => Promise<void>
}

export async function openKitPages(): Promise<KitPages> {
  const outDir = await mkdtemp(join(tmpdir(), 'vellora-kit-'))
  const configFile = join(desktop, 'vite.config.ts')
  const input = join(desktop, 'src/renderer/gallery/kit-page.html')
  await build({ configFile, build: { outDir, minify: false, rolldownOptions: { input } } })
  const server = await preview({ configFile, build: { outDir }, preview: { host: '127.0.0.1', port: 0 } })
  const browser = await chromium.launch({
    executablePath: findBrowser(THIS_SYSTEM, process.env),
    args: ['--no-sandbox'],
  })
  const viewport = { width: 1120, height: 760 }
  const shared = await browser.newPage({ viewport })
  return {
    open: async (search, options) => {
      const page = options ? await browser.newPage({ viewport, ...options }) : shared
      await page.goto(`${server.resolvedUrls?.local[0]}gallery/kit-page.html?${search}`)
      await page.locator('.kit').waitFor()
      await page.evaluate(() => document.fonts.ready)
      return page
    },
    stop: async () => {
      await browser.close()
      await server.close()
      await rm(outDir, { recursive: true })
    },
  }
}
