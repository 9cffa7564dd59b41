import { execFile } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { rmSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import { discard } from '../files/move-and-remove.ts'

const run = promisify(execFile)

type LeadingPage = {
  readonly page: string
  /** Its desktop entry, where files of pages open in something else than the browser, such as an editor; else empty. */
  readonly browser: string
}

/** A browser that has yet to start on a busy computer takes its time. */
const READ_WITHIN_MS = 60_000

/**
 * Writes pages that lead a browser on to an address, for this account alone: the command line of the browser names the
 * page, and every account can read command lines. They are gone after a minute, and when Vellora ends.
 */
export function createLeadingPages(dataFolder: () => string): (address: string) => Promise<LeadingPage> {
  const emptied = new Map<string, Promise<void>>()

  async function folderForPages(browser: string) {
    const folder = join(ownFolderOfSnap(browser) ?? dataFolder(), 'vellora-opens')
    if (!emptied.has(folder)) {
      // A run that was killed may have left some.
      emptied.set(folder, discard(folder))
      process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
    }
    await emptied.get(folder)
    await mkdir(folder, { recursive: true, mode: 0o700 })
    return folder
  }

  return async address => {
    const [opener = '', browser = ''] = await Promise.all(
      ['text/html', 'x-scheme-handler/https'].map(programFor),
    )
    const page = join(await folderForPages(browser || opener), `${randomUUID()}.html`)
    await writeFile(page, leadingTo(address), { mode: 0o600 })
    setTimeout(() => void discard(page), READ_WITHIN_MS).unref()
    return { page, browser: browser === opener ? '' : browser }
  }
}

/** The name of the program that opens a type of file or address; empty when the desktop can't say. */
async function programFor(type: string): Promise<string> {
  const asked = await run('xdg-mime', ['query', 'default', type]).catch(() => undefined)
  return asked?.stdout.trim() ?? ''
}

/** A browser from the snap store may not read hidden folders, where our data lies, nor /tmp. It has a folder of its own. */
function ownFolderOfSnap(browser: string): string | undefined {
  const snap = /^([a-z\d-]+)_.+\.desktop$/.exec(browser)?.[1]
  return snap && join(homedir(), 'snap', snap, 'common')
}

/** Without a script, and at once: so the page itself stands neither in the tab's history nor in a referrer. */
function leadingTo(address: string): string {
  return `<!doctype html>
<meta charset="utf-8">
<meta name="referrer" content="no-referrer">
<meta http-equiv="refresh" content="0; url=${escapeHtml(address)}">
<title>Vellora</title>
`
}
