import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'

const APP_PAGE = 'https://app.vellora.localhost/'
const BETWEEN_TRIES_MS = 50

/** Joins the page that an unseen Vellora shows, once something is drawn on it. */
export async function joinWindow(dataFolder: string, signal: AbortSignal): Promise<Page> {
  for (;;) {
    const page = await drawnPage(join(dataFolder, 'session data', 'DevToolsActivePort')).catch(
      () => undefined,
    )
    if (page) return page
    signal.throwIfAborted()
    await wait(BETWEEN_TRIES_MS)
  }
}

async function drawnPage(portFile: string): Promise<Page | undefined> {
  const [port] = (await readFile(portFile, 'utf8')).split('\n')
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true })
  const pages = browser.contexts().flatMap(context => context.pages())
  const page = pages.find(candidate => candidate.url().startsWith(APP_PAGE))
  if (page && (await page.locator('#root > *').count()) > 0) return page
  await browser.close()
  return undefined
}
