import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ConsoleMessage, Page } from 'playwright-core'
import { createAudit } from './accessibility.ts'

export type Problems = {
  /** Collects the page's console errors from its start on, and audits it before every action on it. */
  readonly watch: (page: Page) => Promise<void>
  readonly audit: (page: Page) => Promise<void>
  readonly allow: (pattern: RegExp) => void
  /** The undeclared problems since the last call. */
  readonly take: () => Promise<readonly string[]>
}

const LOG_ENTRY = /^(?=\d{4}-\d\d-\d\dT\S+ )/m

/** What fails a journey: a console error, an ERROR in a log, a serious or critical accessibility finding. */
export function collectProblems(logsFolder: string, auditsScreens: boolean): Problems {
  const findingsOn = createAudit()
  const allowed: RegExp[] = []
  const found = new Set<string>()
  const taken = new Set<string>()
  let auditing = Promise.resolve()

  function audit(page: Page) {
    if (!auditsScreens) return auditing
    // One at a time, as axe-core demands. A page that closes or reloads meanwhile has nothing to report.
    auditing = auditing.then(async () => {
      for (const finding of await findingsOn(page).catch(() => [])) found.add(finding)
    })
    return auditing
  }

  function noteMessage(message: ConsoleMessage) {
    if (message.type() === 'error') found.add(`console: ${message.text()} (${message.location().url})`)
  }

  function noteError(error: Error) {
    found.add(`uncaught in the window: ${error.stack || error.message}`)
  }

  return {
    async watch(page) {
      page.on('console', noteMessage).on('pageerror', noteError)
      for (const message of await page.consoleMessages()) noteMessage(message)
      for (const error of await page.pageErrors()) noteError(error)
      if (auditsScreens)
        await page.addLocatorHandler(page.locator('html'), () => audit(page), { noWaitAfter: true })
    },
    audit,
    allow: pattern => void allowed.push(pattern),
    async take() {
      const fresh = [...found, ...(await loggedErrors(logsFolder))].filter(problem => !taken.has(problem))
      for (const problem of fresh) taken.add(problem)
      return fresh.filter(problem => !allowed.some(pattern => pattern.test(problem)))
    },
  }
}

async function loggedErrors(folder: string): Promise<readonly string[]> {
  const names = await readdir(folder).catch(() => [])
  const errors = names.map(async name =>
    (await readFile(join(folder, name), 'utf8').catch(() => ''))
      .split(LOG_ENTRY)
      .filter(entry => /^\S+ ERROR /.test(entry))
      .map(entry => `${name}: ${entry.trimEnd()}`),
  )
  return (await Promise.all(errors)).flat()
}
