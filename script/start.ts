/** Builds the window when it changed, starts the local online service, then the application, and ends with it. */
import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as wait } from 'node:timers/promises'
import { joinWindow } from '../apps/desktop/journeys/join-window.ts'
import { appDataFolder } from '../apps/desktop/src/runtime/paths.ts'

/** The first screen comes in with a short motion. */
const SETTLING_MS = 1000

const root = resolve(import.meta.dirname, '..')
const { platform } = process
const wanted = process.argv.slice(2)
const applicationArguments = wanted.filter(argument => argument !== '--demo')
const dataFolder = folderOf(applicationArguments)
const hasDisplay = platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)

const build = spawnSync(process.execPath, [join(root, 'apps/desktop/build.ts')], { stdio: 'inherit' })
if (build.status !== 0) process.exit(build.status ?? 1)

mkdirSync(dataFolder, { recursive: true })
const onlineUrl = process.env.VELLORA_ONLINE_URL ?? (await startOnlineService(wanted.includes('--demo')))
const application = spawn(
  process.execPath,
  [
    join(root, 'apps/desktop/src/main/main.ts'),
    ...(hasDisplay ? [] : ['--vellora-quiet-window']),
    ...applicationArguments,
  ],
  { stdio: 'inherit', env: { ...process.env, ...(onlineUrl && { VELLORA_ONLINE_URL: onlineUrl }) } },
)
// The terminal sends its Ctrl+C to the application too, which then ends in its own order.
process.on('SIGINT', () => {})
process.on('SIGTERM', () => application.kill())
if (!hasDisplay) void tellWherePictureIs(application)
const [code] = await once(application, 'exit')
process.exit(typeof code === 'number' ? code : 1)

function folderOf(given: readonly string[]): string {
  const chosen = given.find(argument => argument.startsWith('--user-data-dir='))
  if (chosen) return resolve(chosen.slice(chosen.indexOf('=') + 1))
  const system = platform === 'win32' || platform === 'darwin' ? platform : 'linux'
  return join(appDataFolder(system), 'VelloraDev')
}

/** Its address; nothing when it could not start, as when Vellora runs already and has it. */
async function startOnlineService(demo: boolean): Promise<string | undefined> {
  const service = spawn(
    process.execPath,
    [
      join(root, 'apps/online-service/src/main.ts'),
      '--with-parent',
      '--data',
      join(dataFolder, 'online service'),
      ...(demo ? ['--demo'] : []),
    ],
    // A group of its own: Ctrl+C reaches the application first, which still has things to say to the service.
    { stdio: ['pipe', 'pipe', 'inherit'], detached: platform !== 'win32' },
  )
  for await (const line of createInterface({ input: service.stdout })) {
    const { address } = JSON.parse(line) as { readonly address: string }
    return address
  }
  return undefined
}

async function tellWherePictureIs(running: ChildProcess): Promise<void> {
  const picture = join(dataFolder, 'window.png')
  const ended = new AbortController()
  running.once('exit', () => ended.abort())
  try {
    const page = await joinWindow(dataFolder, ended.signal)
    await wait(SETTLING_MS, undefined, { signal: ended.signal })
    await page.screenshot({ path: picture })
    await page.context().browser()?.close()
    console.log(`There is no display here, so the window is unseen. A picture of it: ${picture}`)
  } catch (error) {
    if (!ended.signal.aborted) console.error('The unseen window could not be pictured:', error)
  }
}
