import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { type OnlineService, startOnlineService } from '@vellora/online-service/service.ts'
import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import type { Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { joinWindow } from './join-window.ts'

const STARTS_WITHIN_MS = 15_000
const WINDOW = { width: 1120, height: 760 }

export type RunningVellora = {
  readonly page: Page
  /** Ends it as a person's quit would. */
  readonly quit: () => Promise<void>
}

/** An online service that can go away and come back at its address. */
export async function onlineService() {
  const dataFolder = await temporaryFolder('online')
  let running: OnlineService | undefined = await startOnlineService({ dataFolder, port: 0 })
  const { address } = running
  const stop = async () => {
    await running?.stop()
    running = undefined
  }
  onTestFinished(stop)
  return {
    address,
    stop,
    async comeBack() {
      running = await startOnlineService({ dataFolder, port: Number(new URL(address).port) })
    },
    /** The first link of the newest mail. */
    async mailedLink(): Promise<string> {
      const outbox = join(dataFolder, 'outbox')
      const newest = (await readdir(outbox)).sort().at(-1) ?? ''
      return /https?:\/\/\S+/.exec(await readFile(join(outbox, newest), 'utf8'))?.[0] ?? ''
    },
  }
}

/** A computer with a data folder and a credential store of its own, on which Vellora is started again and again. */
export async function computer(settings: Partial<ComputerSettings> = {}) {
  const dataFolder = await temporaryFolder('data')
  const secrets = `VelloraTest ${dataFolder}`
  await writeFile(join(dataFolder, 'computer-settings.json'), JSON.stringify(settings))
  return {
    dataFolder,
    async start(onlineUrl: string): Promise<RunningVellora> {
      const main = resolve(import.meta.dirname, '../../src/main/entry.js')
      const application = spawn(
        process.execPath,
        [main, '--vellora-quiet-window', `--user-data-dir=${dataFolder}`],
        {
          stdio: ['ignore', 'ignore', 'inherit'],
          env: { ...process.env, VELLORA_ONLINE_URL: onlineUrl, VELLORA_CREDENTIAL_SERVICE: secrets },
        },
      )
      const quit = () => end(application)
      onTestFinished(quit)
      const page = await joinWindow(dataFolder, AbortSignal.timeout(STARTS_WITHIN_MS))
      await page.setViewportSize(WINDOW)
      return { page, quit }
    },
  }
}

async function end(application: ChildProcess): Promise<void> {
  if (application.exitCode !== null || application.signalCode !== null) return
  const exit = once(application, 'exit')
  application.kill()
  await exit
}

async function temporaryFolder(name: string): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), `vellora-${name}-`))
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 3 }))
  return folder
}
