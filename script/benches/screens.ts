/** From a press until the screen is painted, and the longest task while it scrolls. One file a screen in `screens/`. */
import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { settled } from '../../apps/desktop/testing/journeys/launcher/accessibility.ts'
import { launchVellora } from '../../apps/desktop/testing/journeys/launcher/launch.ts'
import { median } from './median.ts'
import type { ScreenBench } from './screen-bench.ts'

type Opening = { readonly sincePress: number; readonly sinceAnswer: number }

const ROUNDS = 7
const SCROLLED_FRAMES = 120
/** As long as a hand needs. Vellora reads ahead meanwhile. */
const BETWEEN_PRESSES_MS = 600
const COLUMNS = ['first', 'again', 'once answered', 'longest task scrolling']

const words = process.argv.slice(2)
const folder = join(import.meta.dirname, 'screens')
const files = readdirSync(folder).filter(
  file => words.length === 0 || words.some(word => file.includes(word)),
)

printRow('ms (aims: 100 first, 60 again, tasks 50)', COLUMNS)
for (const file of files) {
  const { bench }: { bench: ScreenBench } = await import(join(folder, file))
  for (const count of bench.counts) {
    printRow(`${basename(file, '.ts')}, ${count} ${bench.things}`, await measure(bench, count))
  }
}

function printRow(title: string, cells: readonly string[]) {
  console.log(
    title.padEnd(44),
    ...cells.map((cell, index) => cell.padStart(2 + (COLUMNS[index]?.length ?? 0))),
  )
}

async function measure(bench: ScreenBench, count: number): Promise<readonly string[]> {
  const { page, end } = await launchVellora({
    as: 'noa',
    audit: false,
    motion: true,
    prepare: ({ service, dataFolder }) =>
      service.inside().store.transaction(() => bench.fill(service.inside(), count, dataFolder)),
  })
  await page.locator('.home .gcard').first().waitFor()
  // The first opening also runs the screen's code for the first time.
  const first = await open(page, bench)
  const again: Opening[] = []
  while (again.length < ROUNDS) again.push(await open(page, bench))
  const longest = bench.scrolls === undefined ? undefined : await longestTaskScrolling(page, bench.scrolls)
  await end()
  const times = [
    first.sincePress,
    median(again.map(({ sincePress }) => sincePress)),
    median(again.map(({ sinceAnswer }) => sinceAnswer)),
  ]
  return [...times.map(ms => ms.toFixed(0)), longest === 0 ? 'under 50' : (longest?.toFixed(0) ?? '')]
}

async function open(page: Page, { approach, shown }: ScreenBench): Promise<Opening> {
  const pressed = await approach(page)
  await page.locator(shown).first().waitFor({ state: 'detached' })
  await settled(page)
  await wait(BETWEEN_PRESSES_MS)
  const watch = await page.evaluateHandle(watchOpening, shown)
  await pressed.click()
  await page.locator(shown).first().waitFor({ state: 'attached' })
  return watch.evaluate(({ painted }) => painted)
}

/** Runs in the page. */
function watchOpening(shown: string): { readonly painted: Promise<Opening> } {
  const { promise: painted, resolve } = Promise.withResolvers<Opening>()
  const receiver = window.velloraReceiver
  if (!receiver) throw new Error('The window has no bridge.')
  const { answered, answeredZipped } = receiver
  let pressedAt = 0
  let answeredAt = 0

  function notePress({ timeStamp }: Event) {
    pressedAt = timeStamp
  }

  function noteAnswer(...answer: Parameters<typeof answered>) {
    answeredAt = performance.now()
    answered(...answer)
  }

  function noteZipped(ask: number) {
    answeredAt = performance.now()
    answeredZipped(ask)
  }

  function atFrame() {
    if (!document.querySelector(shown)) return void requestAnimationFrame(atFrame)
    Object.assign(receiver ?? {}, { answered, answeredZipped })
    // A task posted from a frame's callback runs once that frame is painted.
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      const now = performance.now()
      resolve({ sincePress: now - pressedAt, sinceAnswer: now - Math.max(pressedAt, answeredAt) })
    }
    port2.postMessage(undefined)
  }

  addEventListener('pointerdown', notePress, { capture: true, once: true })
  Object.assign(receiver, { answered: noteAnswer, answeredZipped: noteZipped })
  requestAnimationFrame(atFrame)
  return { painted }
}

/** Half a screen each frame. The browser reports no task of under 50 ms: 0 then. */
function longestTaskScrolling(page: Page, selector: string): Promise<number> {
  return page.locator(selector).evaluate(async (scroller, frames) => {
    const tasks: PerformanceEntry[] = []
    const observer = new PerformanceObserver(list => tasks.push(...list.getEntries()))
    // Unlike "longtask", this counts the layout and paint that follow a script.
    observer.observe({ type: 'long-animation-frame' })
    for (let frame = 0; frame < frames; frame++) {
      scroller.scrollBy({ top: scroller.clientHeight / 2, behavior: 'instant' })
      await new Promise(requestAnimationFrame)
    }
    tasks.push(...observer.takeRecords())
    observer.disconnect()
    return Math.max(0, ...tasks.map(({ duration }) => duration))
  }, SCROLLED_FRAMES)
}
