/*
 * Turns an HTML file on disk into the bytes of a PDF, with a browser started for that one job.
 * Each call makes a temporary profile, opens a page, loads the file with its scripts off and
 * prints it. Whatever the outcome, the browser is then closed and its profile discarded.
 */
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { discard } from '../../files/move-and-remove.ts'
import type { OperatingSystem, PrintingCalls } from '../runtime.ts'
import { createBrowser, type OpenPage } from './browser.ts'

const A4_IN_INCHES = { paperWidth: 8.27, paperHeight: 11.69 }
const PRINTS_WITHIN_MS = 60_000
const SHEET = { title: '', background: '#ffffff', width: 800, height: 1100 }

/** Prints in a browser of its own: one that shows windows cannot. */
export function createPrinting(
  platform: OperatingSystem,
  switches: () => ReadonlyMap<string, string | undefined>,
): PrintingCalls {
  return {
    async toPdf(htmlFile) {
      const profile = await mkdtemp(join(tmpdir(), 'vellora-print-'))
      const browser = createBrowser(() => ({ platform, use: 'printing', profile, added: switches() }))
      // Set before the page is opened, so that the one minute covers opening, loading and printing
      // together.
      const tooLong = setTimeout(() => void browser.close(), PRINTS_WITHIN_MS)
      try {
        const page = await browser.openPage(SHEET)
        const { session } = page
        await load(page, pathToFileURL(htmlFile).href)
        // The A4 size counts only where the document's CSS sets no page size of its own.
        const options = { printBackground: true, preferCSSPageSize: true, ...A4_IN_INCHES }
        return Buffer.from((await session.ask('Page.printToPDF', options)).data, 'base64')
      } finally {
        clearTimeout(tooLong)
        await browser.close()
        // Comes after the close, since a running browser still uses the files in its profile.
        await discard(profile)
      }
    },
  }
}

/** The page's own scripts never run, but printing itself needs them allowed. */
async function load({ session, browser }: OpenPage, url: string) {
  await session.ask('Page.enable', {})
  await session.ask('Emulation.setScriptExecutionDisabled', { value: true })
  await session.ask('Page.setLifecycleEventsEnabled', { enabled: true })
  // Not awaited yet: the listener below must be in place before the load event can come, but the
  // loader id that it compares arrives only with this answer.
  const navigating = session.ask('Page.navigate', { url })
  const isLoaded = new Promise<void>(resolve => {
    session.on('Page.lifecycleEvent', ({ name, loaderId }) => {
      // On a busy computer, the page that the window opened with ends loading only now.
      const endIfOurs = (begun: { readonly loaderId?: string }) => begun.loaderId === loaderId && resolve()
      if (name === 'load') void navigating.then(endIfOurs, () => {})
    })
    // Without this, a browser that ends before the load would leave the promise pending for good.
    browser.onEnd(resolve)
  })
  const { errorText } = await navigating
  if (errorText) throw new Error(`The page to print could not be read: ${errorText}`)
  await isLoaded
  await session.ask('Emulation.setScriptExecutionDisabled', { value: false })
}
