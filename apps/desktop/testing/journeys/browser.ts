import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { findBrowser } from '../../src/runtime/chromium/find-browser.ts'
import { THIS_SYSTEM } from '../../src/runtime/this-system.ts'

/** A browser with touch, as wide as most phones. */
export const PHONE = {
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
} satisfies BrowserContextOptions

/** A person's own browser, beside Vellora's. It ends with the test. */
export async function startBrowser(): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: findBrowser(THIS_SYSTEM, process.env),
    args: ['--no-sandbox'],
  })
  onTestFinished(() => browser.close())
  return browser
}

export async function openInBrowser(address: string, options?: BrowserContextOptions): Promise<Page> {
  const page = await (await startBrowser()).newPage(options)
  await page.goto(address)
  return page
}
