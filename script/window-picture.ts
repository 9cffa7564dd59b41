import { readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'

const TRIES = 100
const BETWEEN_TRIES_MS = 200
/** The first screen comes in with a short motion. */
const SETTLING_MS = 1000

/** Takes a picture of an unseen window once it shows something. */
export async function pictureOfWindow(
  sessionData: string,
  file: string,
  ended: AbortSignal,
): Promise<boolean> {
  await rm(file, { force: true })
  for (let tries = 0; tries < TRIES && !ended.aborted; tries += 1) {
    const page = await windowPage(sessionData)
    if (page) {
      await wait(SETTLING_MS)
      await page.screenshot({ path: file })
      await page.context().browser()?.close()
      return true
    }
    await wait(BETWEEN_TRIES_MS)
  }
  return false
}

/** The application's page, joined from outside; nothing while it isn't up. */
export async function windowPage(sessionData: string): Promise<Page | undefined> {
  try {
    const [port] = (await readFile(join(sessionData, 'DevToolsActivePort'), 'utf8')).split('\n')
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    const pages = browser.contexts().flatMap(context => context.pages())
    const page = pages.find(candidate => candidate.url().startsWith('https://app.vellora.localhost/'))
    if (page && (await page.locator('#root > *').count()) > 0) return page
    await browser.close()
  } catch {
    // The browser is still starting.
  }
  return undefined
}
