/** From the start of the process until the first field takes typing, or Home is filled, and the memory used by then. */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findBrowser } from '../../apps/desktop/src/runtime/chromium/find-browser.ts'
import { THIS_SYSTEM } from '../../apps/desktop/src/runtime/this-system.ts'
import { spawnApplication } from '../../apps/desktop/testing/journeys/launcher/application.ts'
import { makeComputer } from '../../apps/desktop/testing/journeys/launcher/computer.ts'
import { launchService } from '../../apps/desktop/testing/journeys/launcher/service.ts'
import { median } from './median.ts'
import { memoryOfTree } from './process-tree.ts'
import { pageAt, portFile, type RawPage, VELLORA_PAGE } from './raw-page.ts'

type Measured = { readonly ms: number; readonly mib: number }
type Started = { readonly pid: number | undefined; readonly end: () => Promise<unknown> }

const ROUNDS = 7
const SIGN_IN = "document.activeElement?.matches('input') === true"
const HOME = "document.querySelector('.home .gcard .gopen') !== null"

const folder = mkdtempSync(join(tmpdir(), 'vellora-bench-'))
const service = await launchService({ demo: true })
const [newcomer, noa] = await Promise.all([makeComputer({}), makeComputer({})])

const signIn: Measured[] = []
const home: Measured[] = []
const bare: Measured[] = []
// The first round makes the profiles and fills the system's caches, and Noa signs in.
for (let round = 0; round <= ROUNDS; round += 1) {
  const ofSignIn = await measureVellora(newcomer, SIGN_IN)
  const ofHome = await measureVellora(noa, HOME, round === 0 ? signInNoa : undefined)
  const ofBare = await measureBareChromium()
  if (round === 0) continue
  signIn.push(ofSignIn)
  home.push(ofHome)
  bare.push(ofBare)
}
await Promise.all([service.end(), newcomer.end(), noa.end()])
rmSync(folder, { recursive: true, force: true })

const empty = print('Chromium, an empty window', bare)
const times = (ms: number) => (ms / empty).toFixed(2)
const [toSignIn, toHome] = [
  print('Vellora, sign-in takes typing', signIn),
  print('Vellora, Home is filled', home),
]
console.log(`${times(toSignIn)} times the start of an empty window until the sign-in (aim: at most 1.6)`)
console.log(`${times(toHome)} times until Home (aim: at most 2)`)

function print(name: string, rounds: readonly Measured[]): number {
  const ms = median(rounds.map(round => round.ms))
  const mib = median(rounds.map(round => round.mib))
  console.log(`${name.padEnd(32)} ${ms.toFixed(0).padStart(5)} ms  ${mib.toFixed(0).padStart(5)} MiB`)
  return ms
}

async function signInNoa(page: RawPage): Promise<void> {
  await page.until(SIGN_IN)
  const login = JSON.stringify({ login: 'noa', password: service.demoPassword })
  await page.evaluate(`window.vellora.session.signIn(${login}).then(() => true)`)
}

function measureVellora(
  { dataFolder, environment }: typeof noa,
  isReady: string,
  before?: (page: RawPage) => Promise<void>,
): Promise<Measured> {
  const start = () => {
    const env = { ...environment, VELLORA_ONLINE_URL: service.secureAddress }
    const { pid, signal, ended } = spawnApplication(dataFolder, env)
    return {
      pid,
      end() {
        signal('SIGTERM')
        return ended
      },
    }
  }
  return measure(join(dataFolder, 'session data'), start, VELLORA_PAGE, isReady, before)
}

function measureBareChromium(): Promise<Measured> {
  const profile = join(folder, 'bare')
  const program = findBrowser(THIS_SYSTEM, process.env)
  if (!program) throw new Error('There is no Chromium to compare with.')
  const asRoot = process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []
  const quiet = [
    '--no-first-run',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
  ]
  const args = [
    '--headless=new',
    '--remote-debugging-port=0',
    `--user-data-dir=${profile}`,
    ...quiet,
    ...asRoot,
  ]
  const start = () =>
    started(spawn(program, [...args, '--app=data:text/html,<title>empty</title>'], { stdio: 'ignore' }))
  return measure(profile, start, 'data:', "document.readyState === 'complete'")
}

function started(child: ChildProcess): Started {
  return {
    pid: child.pid,
    end() {
      child.kill()
      return once(child, 'exit')
    },
  }
}

async function measure(
  profile: string,
  start: () => Started,
  address: string,
  isReady: string,
  before?: (page: RawPage) => Promise<void>,
): Promise<Measured> {
  rmSync(portFile(profile), { force: true })
  const startedAt = performance.now()
  const { pid, end } = start()
  const page = await pageAt(address, profile)
  await before?.(page)
  await page.until(isReady)
  const ms = performance.now() - startedAt
  const mib = memoryOfTree(pid ?? 0)
  page.close()
  await end()
  return { ms, mib }
}
