import { appendFileSync, mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import axe from 'axe-core'
import type { Page } from 'playwright-core'

declare global {
  interface Window {
    readonly axe?: typeof axe
    /** What the page showed when it was last looked through. */
    elementsByKind?: ReadonlyMap<string, readonly Element[]>
  }
}

const DIST = join(import.meta.dirname, '../../../dist')

/** Longer ones count something down; they are not a screen coming in. */
const LONGEST_ENTRANCE_MS = 1_500

/** What is read anew is dimmed meanwhile, for long on a busy machine. It is audited once that is over. */
const DIMMED = '.calendar[aria-busy="true"], .st-screen [aria-busy="true"]'

/**
 * Returns what audits a page with axe-core and gives its serious and critical findings. An audit is slow, so it looks
 * only at the kinds of elements, with all that is inside them, that the page has not shown before, and that no journey
 * has found faultless in this build.
 */
export function createAudit(): (page: Page) => Promise<readonly string[]> {
  const audited = new Set<string>()
  const faultless = faultlessKindsFile()
  return async page => {
    const kinds = await page.evaluate(kindsOfElements, DIMMED)
    if (kinds.every(kind => audited.has(kind))) return []
    for (const kind of readFileSync(faultless, 'utf8').split('\n')) audited.add(kind)
    const unseen = kinds.filter(kind => !audited.has(kind))
    if (unseen.length === 0) return []
    if (!(await page.evaluate(() => window.axe !== undefined))) {
      // Else it writes out each element that it checks, with all that is inside.
      await page.evaluate(`${axe.source}; axe.configure({ noHtml: true })`)
    }
    const first = await findings(page, unseen)
    // A page that changed under the audit may show a fault that no person ever met.
    const again = first.length > 0 ? await findings(page, unseen) : []
    const confirmed = again.filter(found => first.includes(found))
    for (const kind of unseen) audited.add(kind)
    if (confirmed.length === 0) appendFileSync(faultless, `${unseen.join('\n')}\n`)
    return confirmed
  }
}

function faultlessKindsFile(): string {
  const folder = join(DIST, 'audited')
  const file = join(folder, readFileSync(join(DIST, 'built-at'), 'utf8'))
  mkdirSync(folder, { recursive: true })
  appendFileSync(file, '')
  return file
}

/** Waits for fonts and for short animations: text that is fading in has too little contrast. */
export function settled(page: Page): Promise<void> {
  return page.evaluate(async longestMs => {
    await document.fonts.ready
    const short = document
      .getAnimations()
      .filter(({ playState }) => playState === 'running')
      .filter(({ effect }) => Number(effect?.getComputedTiming().endTime) <= longestMs)
    await Promise.race([
      Promise.allSettled(short.map(({ finished }) => finished)),
      new Promise(resolve => setTimeout(resolve, 2 * longestMs)),
    ])
  }, LONGEST_ENTRANCE_MS)
}

async function findings(page: Page, kinds: readonly string[]): Promise<readonly string[]> {
  await settled(page)
  return page.evaluate(lookAt, { kinds, dimmed: DIMMED })

  async function lookAt({ kinds, dimmed }: { kinds: readonly string[]; dimmed: string }) {
    const include = kinds
      .flatMap(kind => window.elementsByKind?.get(kind) ?? [])
      .filter(({ isConnected }) => isConnected)
    if (include.length === 0) return []
    // Preloading fetches the style sheets, which the page's policy refuses.
    const result = await window.axe?.run(
      { include, exclude: dimmed },
      {
        resultTypes: ['violations'],
        preload: false,
        iframes: false,
      },
    )
    return (result?.violations ?? [])
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) =>
        nodes
          // What is still loading has nothing yet that could take the focus.
          .filter(({ target }) => id !== 'scrollable-region-focusable' || !isLoading(String(target[0])))
          .map(({ target, failureSummary }) => `axe ${id}: ${target.join(' ')}\n${failureSummary}`),
      )

    function isLoading(target: string) {
      return Boolean(document.querySelector(target)?.querySelector('[class*="skeleton"]'))
    }
  }
}

function kindsOfElements(dimmed: string): readonly string[] {
  const look = matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light'
  const visible = [...document.querySelectorAll('*')].filter(
    element => element.checkVisibility() && !element.closest(dimmed),
  )
  window.elementsByKind = Map.groupBy(visible, element =>
    [look, document.dir, element.tagName, element.getAttribute('class'), element.role].join(' '),
  )
  return [...window.elementsByKind.keys()]
}
