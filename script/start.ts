/** Builds the window when it changed, starts the local online service, then the application, and ends with it. */

import { spawn } from 'node:child_process'
import { createHash, randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { parseArgs } from 'node:util'
import { sourcesChangedAt } from '../apps/desktop/build-sources.ts'
import { VIDEO_ENVIRONMENT } from '../apps/desktop/build-video.ts'
import { messageOf } from '../apps/desktop/src/base/error-message.ts'
import { STARTS_AGAIN } from '../apps/desktop/src/runtime/application.ts'
import { withXServer } from '../apps/desktop/src/runtime/chromium/x-server.ts'
import { neededFolder } from '../apps/desktop/src/runtime/data-folder.ts'
import { refuseNewerData } from '../apps/desktop/src/runtime/data-version.ts'
import { appDataFolder } from '../apps/desktop/src/runtime/paths.ts'
import {
  notifyFirstInstance,
  refuseInstanceFromBefore,
  refuseOlderInstance,
  releaseInstanceLocks,
  takeInstanceLock,
} from '../apps/desktop/src/runtime/single-instance.ts'
import { THIS_SYSTEM } from '../apps/desktop/src/runtime/this-system.ts'
import { onlineAddress } from '../apps/desktop/src/session/online-address.ts'
import { aiStandInEnvironment } from '../apps/desktop/testing/stand-ins/ai/ai-stand-in.ts'
import { engineStandInEnvironment } from '../apps/desktop/testing/stand-ins/engines/engine-stand-ins.ts'
import { DEMO_PAGE_CHOICES } from '../apps/online-service/src/demo/page-choices.ts'

const root = resolve(import.meta.dirname, '..')
const { env } = process
const platform = THIS_SYSTEM
const { values: wanted } = parseArgs({
  options: {
    demo: { type: 'boolean', default: false },
    hidden: { type: 'boolean', default: false },
    'user-data-dir': { type: 'string' },
  },
})

if (env.VELLORA_ONLINE_URL && !onlineAddress(false, env)) {
  fail(
    'VELLORA_ONLINE_URL has to be an https address. For an online service on this computer, take the whole address that its terminal says, with all that follows the "#". Where the terminal says none with a "#", an older Vellora runs there: update that one first.',
  )
}
if (env.VELLORA_ONLINE_URL && wanted.demo) {
  fail("--demo fills this computer's own online service. Start without VELLORA_ONLINE_URL to see it.")
}
const ownFolder = wanted['user-data-dir'] ?? (wanted.demo ? tmpdir() : undefined)
const dataFolder = makeDataFolder()
if (await isStartedAlready().catch(failWith)) {
  console.log('Vellora is open already. Its window comes forward.')
  process.exit()
}
console.log('Starting Vellora...')
const demo = wanted.demo ? demoEnvironment() : undefined
// Until the application has taken over, a Ctrl+C ends what was started so far.
let isStopped = false
const stopEarly = () => {
  isStopped = true
}
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, stopEarly)

const starting = Promise.all([
  hasScreen(),
  env.VELLORA_ONLINE_URL ? undefined : startOnlineService(),
  buildWindow(),
  demo && startDemoPaidTools(),
])
const [isSeen, service, isBuilt, paidTools] = await starting
if (isStopped) await end(130)
if (!isBuilt) {
  console.error('Vellora was not started, as its window could not be built: see above.')
  await end(1)
}
let application = startApplication(wanted.hidden)
// The terminal sends its Ctrl+C to the application too, which then ends in its own order.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.off(signal, stopEarly)
for (const signal of ['SIGINT', 'SIGHUP']) process.on(signal, () => {})
process.on('SIGTERM', () => application.kill())
let [code, signal] = await once(application, 'exit')
while (code === STARTS_AGAIN) {
  application = startApplication(false)
  ;[code, signal] = await once(application, 'exit')
}
// It kills itself in the end where the system's credential store has not answered yet.
if (signal === 'SIGKILL') await end(0)
await end(typeof code === 'number' ? code : 1)

function startApplication(hidden: boolean) {
  return spawn(
    process.execPath,
    [
      join(root, 'apps/desktop/src/main/entry.js'),
      ...(isSeen ? [] : ['--vellora-quiet-window']),
      ...(ownFolder ? [`--user-data-dir=${dataFolder}`] : []),
      ...(hidden ? ['--hidden'] : []),
      '--vellora-from-terminal',
    ],
    {
      // The service ends with the last holder of its input, so that it outlives a start that was killed.
      stdio: ['inherit', 'inherit', 'inherit', ...(service ? [service.input] : [])],
      env: {
        ...VIDEO_ENVIRONMENT,
        ...(ownFolder && { VELLORA_CREDENTIAL_SERVICE: ownCredentials(dataFolder) }),
        ...env,
        ...demo,
        ...paidTools,
        ...(service && { VELLORA_ONLINE_URL: service.address }),
      },
    },
  )
}

async function end(exitCode: number): Promise<never> {
  if (demo) await removeDemo(demo.VELLORA_CREDENTIAL_SERVICE)
  process.exit(exitCode)
}

function fail(why: string): never {
  console.error(why)
  process.exit(1)
}

function failWith(error: unknown): never {
  fail(messageOf(error))
}

function makeDataFolder(): string {
  const folder = resolve(ownFolder ?? join(appDataFolder(platform), 'VelloraDev'))
  try {
    neededFolder(folder)
    return wanted.demo ? mkdtempSync(join(folder, 'vellora-demo-')) : folder
  } catch (error) {
    failWith(error)
  }
}

/** The demo touches neither the person's own sign-in nor their AI Accounts. */
function demoEnvironment() {
  writeFileSync(join(dataFolder, 'page-choices.json'), JSON.stringify(DEMO_PAGE_CHOICES))
  return {
    VELLORA_DEMO_LOGIN: 'noa',
    VELLORA_DEMO_PASSWORD: env.VELLORA_DEMO_PASSWORD || randomBytes(8).toString('hex'),
    VELLORA_CREDENTIAL_SERVICE: basename(dataFolder),
    ...aiStandInEnvironment({ folder: join(dataFolder, 'ai stand-in') }),
    // Its hearing is Debian's PocketSphinx; elsewhere the demo fetches the real models.
    ...(platform === 'linux' && engineStandInEnvironment()),
  }
}

/** A second person on this computer account is not signed in as the first. */
function ownCredentials(folder: string): string {
  return `VelloraDev-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`
}

/** Runs in this process, and returns the environment that points the application at it. */
async function startDemoPaidTools() {
  const standIn = await import('../apps/desktop/testing/stand-ins/paid-tools/paid-tools.ts')
  const { environment } = await standIn.startPaidTools({ workMs: 3000 })
  console.log(
    `The paid tools are stand-ins that cost nothing. Their HeyGen key is "${standIn.DEMO_HEYGEN_KEY}".`,
  )
  return environment
}

/** Takes its sign-ins out of the credential store, and its data away unless the person chose where that lies. */
async function removeDemo(credentialService: string): Promise<void> {
  service?.input.end()
  await service?.ended
  const { forgetSignIns } = await import('../apps/desktop/testing/stand-ins/forget-sign-ins.ts')
  await forgetSignIns(credentialService)
  if (wanted['user-data-dir']) return
  releaseInstanceLocks()
  rmSync(dataFolder, { recursive: true, force: true, maxRetries: 5 })
}

/**
 * Brings the window forward. One that is only on its way, because another start is at work, comes by itself. Throws
 * when the data belongs to an older Vellora that runs, or to a newer one.
 */
async function isStartedAlready(): Promise<boolean> {
  const isNotified = await notifyFirstInstance(dataFolder)
  if (isNotified) refuseInstanceFromBefore(dataFolder, sourcesChangedAt())
  const isOnlyStart = await takeInstanceLock(join(dataFolder, 'online service'), () => {})
  if (isNotified || !isOnlyStart) return true
  await refuseOlderInstance(dataFolder)
  refuseNewerData(dataFolder)
  return false
}

/** DISPLAY may be left over from a desktop that is gone, or belong to somebody else. */
async function hasScreen(): Promise<boolean> {
  if (platform !== 'linux' || env.WAYLAND_DISPLAY) return true
  return Boolean(env.DISPLAY) && withXServer(async () => true).catch(() => false)
}

async function buildWindow(): Promise<boolean> {
  const build = spawn(process.execPath, [join(root, 'apps/desktop/build.ts')], { stdio: 'inherit' })
  const [code] = await once(build, 'exit')
  return code === 0
}

async function startOnlineService() {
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
      env: { ...env, ...demo, NODE_COMPILE_CACHE: join(root, 'apps/desktop/dist/compiled') },
    },
  )
  for await (const line of createInterface({ input: started.stdout })) {
    const { address } = JSON.parse(line) as { readonly address: string }
    console.log(`Its online service is at ${address}. It sends no mail: what it would mail shows up here.`)
    console.log('Somebody else joins on this computer with a folder of their own:')
    const start =
      platform === 'win32'
        ? `$env:VELLORA_ONLINE_URL="${address}"; node script/start.mjs`
        : `VELLORA_ONLINE_URL=${address} script/start`
    console.log(`  ${start} --user-data-dir=FOLDER`)
    return { address, input: started.stdin, ended: once(started, 'exit') }
  }
  // It has said why.
  process.exit(1)
}
