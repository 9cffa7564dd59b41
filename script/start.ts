/** Builds the window when it changed, starts the local online service, then the application, and ends with it. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import type { Writable } from 'node:stream'
import { setTimeout as wait } from 'node:timers/promises'
import { parseArgs } from 'node:util'
import { neededFolder } from '../apps/desktop/src/main/needed-folder.ts'
import { withXServer } from '../apps/desktop/src/runtime/chromium/x-server.ts'
import { appDataFolder } from '../apps/desktop/src/runtime/paths.ts'
import { takeInstanceLock, tellFirstInstance } from '../apps/desktop/src/runtime/single-instance.ts'
import { onlineAddress } from '../apps/desktop/src/session/online-address.ts'

/** The first screen comes in with a short motion. */
const SETTLING_MS = 1000

const root = resolve(import.meta.dirname, '..')
const { env } = process
const platform = process.platform === 'win32' || process.platform === 'darwin' ? process.platform : 'linux'
const { values: wanted } = parseArgs({
  options: { demo: { type: 'boolean', default: false }, 'user-data-dir': { type: 'string' } },
})
const dataFolder = resolve(wanted['user-data-dir'] ?? join(appDataFolder(platform), 'VelloraDev'))

if (await isStartedAlready()) {
  console.log('Vellora is open already. Its window comes forward.')
  process.exit()
}
try {
  neededFolder(dataFolder)
} catch (error) {
  fail(error instanceof Error ? error.message : String(error))
}
if (env.VELLORA_ONLINE_URL && !onlineAddress(false, env)) {
  fail('VELLORA_ONLINE_URL has to be an https address, or an http address of this computer.')
}
if (env.VELLORA_ONLINE_URL && wanted.demo) {
  fail("--demo fills this computer's own online service. Start without VELLORA_ONLINE_URL to see it.")
}

const [isSeen, service] = await Promise.all([
  hasScreen(),
  env.VELLORA_ONLINE_URL ? undefined : startOnlineService(),
  buildWindow(),
])
const application = spawn(
  process.execPath,
  [
    join(root, 'apps/desktop/src/main/entry.js'),
    ...(isSeen ? [] : ['--vellora-quiet-window']),
    `--user-data-dir=${dataFolder}`,
  ],
  {
    // The service ends with the last holder of its input, so that it outlives a start that was killed.
    stdio: ['inherit', 'inherit', 'inherit', ...(service ? [service.input] : [])],
    env: { ...env, ...(service && { VELLORA_ONLINE_URL: service.address }) },
  },
)
const ending = new AbortController()
application.once('exit', () => ending.abort())
// The terminal sends its Ctrl+C to the application too, which then ends in its own order.
process.on('SIGINT', () => ending.abort())
process.on('SIGTERM', () => {
  ending.abort()
  application.kill()
})
if (!isSeen) void tellWherePictureIs(ending.signal)
const [code] = await once(application, 'exit')
process.exit(typeof code === 'number' ? code : 1)

function fail(why: string): never {
  console.error(why)
  process.exit(1)
}

/** Brings the window forward. One that is only on its way, because another start is at work, comes by itself. */
async function isStartedAlready(): Promise<boolean> {
  const isTold = await tellFirstInstance({ platform, dataFolder })
  // Held until this process ends.
  const start = await takeInstanceLock({ platform, dataFolder: join(dataFolder, 'online service') }, () => {})
  return isTold || start === undefined
}

/** DISPLAY may be left over from a desktop that is gone, or belong to somebody else. */
async function hasScreen(): Promise<boolean> {
  if (platform !== 'linux' || env.WAYLAND_DISPLAY) return true
  return Boolean(env.DISPLAY) && withXServer(async () => true).catch(() => false)
}

async function buildWindow(): Promise<void> {
  const build = spawn(process.execPath, [join(root, 'apps/desktop/build.ts')], { stdio: 'inherit' })
  const [code] = await once(build, 'exit')
  if (code !== 0) process.exit(1)
}

async function startOnlineService(): Promise<{ readonly address: string; readonly input: Writable }> {
  const started = spawn(
    process.execPath,
    [
      join(root, 'apps/online-service/src/main.ts'),
      '--with-parent',
      '--data',
      join(dataFolder, 'online service'),
      ...(wanted.demo ? ['--demo'] : []),
    ],
    {
      stdio: ['pipe', 'pipe', 'inherit'],
      // A group of its own: Ctrl+C reaches the application first, which still has things to say to the service.
      detached: platform !== 'win32',
      env: { ...env, NODE_COMPILE_CACHE: join(tmpdir(), 'node-compile-cache') },
    },
  )
  for await (const line of createInterface({ input: started.stdout })) {
    const { address } = JSON.parse(line) as { readonly address: string }
    return { address, input: started.stdin }
  }
  // It has said why.
  process.exit(1)
}

async function tellWherePictureIs(ending: AbortSignal): Promise<void> {
  const picture = join(dataFolder, 'window.png')
  try {
    // Loaded here because it takes long, and only an unseen window needs it.
    const { joinWindow } = await import('../apps/desktop/testing/journeys/launcher/join-window.ts')
    const { until } = await import('../apps/desktop/testing/journeys/launcher/until.ts')
    const page = await until('the window', () => joinWindow(dataFolder))
    await wait(SETTLING_MS, undefined, { signal: ending })
    await page.screenshot({ path: picture })
    await page.context().browser()?.close()
    console.log(`There is no display here, so the window is unseen. A picture of it: ${picture}`)
  } catch (error) {
    if (!ending.aborted) console.error('The unseen window could not be pictured:', error)
  }
}
