import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { PATIENCE_MS } from './until.ts'

const APP_PAGE = 'https://app.vellora.localhost/'
/** A port that an earlier run left may never answer, and then the next is tried. */
const CONNECTS_WITHIN_MS = PATIENCE_MS / 4

/** Joins the page of a Vellora that was started with a debugging port. `undefined` while it has none loaded. */
export async function joinWindow(dataFolder: string): Promise<Page | undefined> {
  const browser = await connect(join(dataFolder, 'session data', 'DevToolsActivePort')).catch(() => undefined)
  const page = browser
    ?.contexts()
    .flatMap(context => context.pages())
    .find(candidate => candidate.url().startsWith(APP_PAGE))
  if (await page?.evaluate(() => document.readyState === 'complete').catch(() => false)) return page
  await browser?.close()
  return undefined
}

async function connect(portFile: string) {
  // The whole address, not the port alone: a port left from an earlier run may be another browser's by now.
  const [port, path] = (await readFile(portFile, 'utf8')).split('\n')
  return chromium.connectOverCDP(`ws://127.0.0.1:${port}${path}`, {
    noDefaults: true,
    timeout: CONNECTS_WITHIN_MS,
  })
}
