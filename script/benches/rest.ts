/** What Vellora takes when nobody touches it, and what it still holds after long use. */
import { setTimeout as wait } from 'node:timers/promises'
import { openSessionBus, type SessionBus } from '../../apps/desktop/src/runtime/session-bus.ts'
import { spawnApplication } from '../../apps/desktop/testing/journeys/launcher/application.ts'
import { makeComputer } from '../../apps/desktop/testing/journeys/launcher/computer.ts'
import { launchService } from '../../apps/desktop/testing/journeys/launcher/service.ts'
import { memoryOfTree, processorMsOfTree } from './process-tree.ts'
import { pageAt, VELLORA_PAGE } from './raw-page.ts'

const SECTIONS = [
  'home',
  'calendar',
  'pipelines',
  'library',
  'stats',
  'members',
  'page_settings',
  'connections',
  'addons',
  'settings',
]
const [FEW, MANY] = [SECTIONS.length, 200]
const POSTS = 50
const IDLE_MS = 30_000
const IN_TRAY_MS = 60_000
/** For what a screen still loads, and for the browser's own tidying up. */
const SETTLES_MS = 15_000

const ESCAPE = "new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true })"

const service = await launchService({ demo: true })
const computer = await makeComputer({})
const desktop = await desktopWithTray(computer.environment.DBUS_SESSION_BUS_ADDRESS)
const env = { ...computer.environment, VELLORA_ONLINE_URL: service.secureAddress }
const { pid = 0, signal, ended } = spawnApplication(computer.dataFolder, env)
const page = await pageAt(VELLORA_PAGE, `${computer.dataFolder}/session data`)
await page.until("document.activeElement?.matches('input') === true")
// No guide opens by itself while something on the page is busy.
await page.evaluate("document.head.appendChild(document.createElement('template')).ariaBusy = 'true'")
const login = JSON.stringify({ login: 'noa', password: service.demoPassword })
await page.evaluate(`window.vellora.session.signIn(${login}).then(() => true)`)
await page.until("document.querySelector('.home .gcard .gopen') !== null")
console.log(`Home, whose videos play: ${await idleShare()} % of a core`)
await page.evaluate("document.querySelector('[data-section=members]').click()")
console.log(`Members, where nothing moves: ${await idleShare()} % of a core (aim: below 1)`)

await changeScreens(FEW)
await openPosts(5)
const first = await memory()
await changeScreens(MANY)
await openPosts(POSTS)
const last = await memory()
const growth = (100 * (last - first)) / first
console.log(
  `${first.toFixed(0)} MiB after ${FEW} changes of screen and 5 Posts, ${last.toFixed(0)} MiB after ${MANY} and ${POSTS} more: ${growth.toFixed(0)} % (aim: at most 10)`,
)

page.closeWindow()
await page.until("document.visibilityState === 'hidden'")
console.log(`In the tray, the window closed: ${await idleShare(IN_TRAY_MS)} % of a core (aim: below 1)`)

page.close()
signal('SIGTERM')
await ended
desktop.close()
await Promise.all([service.end(), computer.end()])

/** Without a tray, closing the window would quit. */
async function desktopWithTray(busAddress: string | undefined): Promise<SessionBus> {
  const bus = openSessionBus(busAddress)
  if (!bus) throw new Error('There is no session bus for a tray.')
  await bus.takeName('org.kde.StatusNotifierWatcher')
  return bus
}

async function idleShare(forMs = IDLE_MS): Promise<string> {
  await wait(SETTLES_MS)
  const before = processorMsOfTree(pid)
  await wait(forMs)
  return ((100 * (processorMsOfTree(pid) - before)) / forMs).toFixed(2)
}

async function changeScreens(count: number): Promise<void> {
  for (let change = 0; change < count; change += 1) {
    const section = SECTIONS[change % SECTIONS.length]
    await page.evaluate(`document.querySelector('[data-section=${section}]').click()`)
    await page.until("document.querySelector('.frame-screen [aria-busy=true], .frame-screen:empty') === null")
  }
}

async function openPosts(count: number): Promise<void> {
  await page.evaluate("document.querySelector('[data-section=home]').click()")
  for (let post = 0; post < count; post += 1) {
    await page.until("document.querySelector('.home .gcard .gopen') !== null")
    await page.evaluate(
      `{ const cards = document.querySelectorAll('.home .gcard .gopen'); cards[${post} % cards.length].click() }`,
    )
    await page.until("document.querySelector('.ps-sheet') !== null")
    await page.evaluate(`document.activeElement.dispatchEvent(${ESCAPE})`)
    await page.until("document.querySelector('.ps-sheet') === null")
  }
}

async function memory(): Promise<number> {
  // Decoded pictures would count, which the browser drops by itself after five minutes.
  page.dropCaches()
  await wait(SETTLES_MS)
  return memoryOfTree(pid)
}
