/** From the start of the process until the first field takes typing, and the memory that is held then. */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { findBrowser } from '../../apps/desktop/src/runtime/chromium/find-browser.ts'
import { aiStandInEnvironment } from '../../apps/desktop/testing/stand-ins/ai/ai-stand-in.ts'
import { startOnlineService } from '../../apps/online-service/src/service.ts'
import { median } from './median.ts'

type Measured = { readonly ms: number; readonly mib: number }

const ROUNDS = 7
const root = resolve(import.meta.dirname, '../..')
const folder = mkdtempSync(join(tmpdir(), 'vellora-bench-'))
const service = await startOnlineService({ dataFolder: join(folder, 'online'), port: 0 })

const vellora: Measured[] = []
const bare: Measured[] = []
// The first round makes the profiles and fills the system's caches.
for (let round = 0; round <= ROUNDS; round += 1) {
  const measured = [await measureVellora(), await measureBareChromium()] as const
  if (round === 0) continue
  vellora.push(measured[0])
  bare.push(measured[1])
}
await service.stop()
rmSync(folder, { recursive: true, force: true })

const ours = tell('Vellora, sign-in takes typing', vellora)
const theirs = tell('Chromium, an empty window', bare)
console.log(`${(ours / theirs).toFixed(2)} times the start of an empty window (aim: at most 2)`)

function tell(name: string, rounds: readonly Measured[]): number {
  const ms = median(rounds.map(round => round.ms))
  const mib = median(rounds.map(round => round.mib))
  console.log(`${name.padEnd(32)} ${ms.toFixed(0).padStart(5)} ms  ${mib.toFixed(0).padStart(5)} MiB`)
  return ms
}

function measureVellora(): Promise<Measured> {
  const data = join(folder, 'vellora')
  const main = join(root, 'apps/desktop/src/main/entry.js')
  return measure(
    join(data, 'session data'),
    () =>
      spawn(
        process.execPath,
        [main, '--vellora-quiet-window', '--vellora-debugging-port', `--user-data-dir=${data}`],
        {
          stdio: 'ignore',
          env: { ...process.env, ...aiStandInEnvironment(), VELLORA_ONLINE_URL: service.address },
        },
      ),
    'https://app.vellora.localhost/',
    "document.activeElement?.matches('input') === true",
  )
}

function measureBareChromium(): Promise<Measured> {
  const profile = join(folder, 'bare')
  const platform = process.platform === 'win32' || process.platform === 'darwin' ? process.platform : 'linux'
  const program = findBrowser(platform, process.env)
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
  return measure(
    profile,
    () => spawn(program, [...args, '--app=data:text/html,<title>empty</title>'], { stdio: 'ignore' }),
    'data:',
    "document.readyState === 'complete'",
  )
}

async function measure(
  profile: string,
  start: () => ChildProcess,
  address: string,
  isReady: string,
): Promise<Measured> {
  const portFile = join(profile, 'DevToolsActivePort')
  rmSync(portFile, { force: true })
  const startedAt = performance.now()
  const child = start()
  const page = await pageAt(address, portFile)
  while (!(await page.evaluate(isReady))) await wait(2)
  const ms = performance.now() - startedAt
  const mib = memoryOfTree(child.pid ?? 0)
  page.close()
  child.kill()
  await once(child, 'exit')
  return { ms, mib }
}

/** Joined only when it is there: a question to a page that is about to be another one is answered late. */
async function pageAt(address: string, portFile: string) {
  for (;;) {
    try {
      const [port] = readFileSync(portFile, 'utf8').split('\n')
      const targets: unknown = await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()
      const pages = targets as readonly { readonly url: string; readonly webSocketDebuggerUrl: string }[]
      const page = pages.find(({ url }) => url.startsWith(address))
      if (page) return await joinPage(page.webSocketDebuggerUrl)
    } catch {
      // The browser is still starting.
    }
    await wait(2)
  }
}

async function joinPage(address: string) {
  const socket = new WebSocket(address)
  await once(socket, 'open')
  let id = 0
  return {
    close: () => socket.close(),
    async evaluate(expression: string): Promise<boolean> {
      id += 1
      const asked = id
      socket.send(JSON.stringify({ id, method: 'Runtime.evaluate', params: { expression } }))
      for (;;) {
        const [event] = (await once(socket, 'message')) as [MessageEvent<string>]
        const answer = JSON.parse(event.data)
        if (answer.id === asked) return answer.result?.result?.value === true
      }
    },
  }
}

/** The memory of a process and all it started, each shared page counted by its share. */
function memoryOfTree(pid: number): number {
  const parents = new Map<number, number>()
  for (const name of readdirSync('/proc')) {
    const stat = /^\d+$/.test(name) ? readOrNothing(`/proc/${name}/stat`) : ''
    const parent = /\) \S (\d+)/.exec(stat)?.[1]
    if (parent) parents.set(Number(name), Number(parent))
  }
  const isOfTree = (candidate: number): boolean =>
    candidate === pid || (candidate > 1 && isOfTree(parents.get(candidate) ?? 0))
  const kib = [...parents.keys()]
    .filter(isOfTree)
    .map(member => Number(/^Pss:\s+(\d+)/m.exec(readOrNothing(`/proc/${member}/smaps_rollup`))?.[1] ?? 0))
  return kib.reduce((sum, one) => sum + one, 0) / 1024
}

function readOrNothing(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}
