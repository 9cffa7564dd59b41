import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Service } from '@vellora/online-service/base/service-context.ts'
import { fillWithDemo } from '@vellora/online-service/demo/demo.ts'
import { channels } from '@vellora/online-service/domain/channels.ts'
import { startQuickService } from '@vellora/online-service/fixtures/quick-service.ts'
import { temporaryFolder } from './leftovers.ts'
import { until } from './until.ts'

export type LaunchedService = {
  readonly address: string
  /** What a Vellora is given. */
  readonly secureAddress: string
  readonly dataFolder: string
  /** Of noa, amir and lina; `undefined` without the demo's data. */
  readonly demoPassword: string | undefined
  /** The store, the live sockets and the rest, to add data or look at it. */
  readonly inside: () => Service
  /** Moves the service's clock, not Vellora's. What falls due has happened when it returns, or once the service is back. */
  readonly passTime: (ms: number) => void
  readonly stop: () => Promise<void>
  /** Comes back at the same address with the same data. */
  readonly resume: () => Promise<void>
  /** Oldest first. */
  readonly mails: () => Promise<readonly string[]>
  /** The first link of the newest mail to an address. The demo's people get mails at any time. */
  readonly mailedLink: (email: string) => Promise<string>
  /** Opens that link and types the password there, as the person's browser would. */
  readonly confirmEmail: (person: { readonly email: string; readonly password: string }) => Promise<void>
  readonly end: () => Promise<void>
}

/** An online service in this process, on a folder and a port of its own. */
export async function launchService({ demo = false } = {}): Promise<LaunchedService> {
  const folder = temporaryFolder('online')
  const dataFolder = folder.path
  let movedMs = 0
  let isStopped = false
  const start = (port: number) => startQuickService({ dataFolder, port, now: () => Date.now() + movedMs })
  let running = await start(0)
  const { address, secureAddress, service } = running
  const demoPassword = demo ? await fillWithDemo(service, dataFolder) : undefined
  // In the demo a login ends at the next Post, which may fall due under a journey.
  service.store.change(channels, { account: 'login_ends' }, { account: 'posts' })

  async function mails() {
    const outbox = join(dataFolder, 'outbox')
    const names = (await readdir(outbox)).filter(name => name.endsWith('.eml')).sort()
    return Promise.all(names.map(name => readFile(join(outbox, name), 'utf8')))
  }

  const mailedLink = (email: string) =>
    until(`a mail with a link to ${email}`, async () => {
      const newest = (await mails()).findLast(mail => mail.includes(`To: ${email}\r\n`))
      return /https?:\/\/\S+/.exec(newest ?? '')?.[0]
    })

  return {
    address,
    secureAddress,
    dataFolder,
    demoPassword,
    inside: () => running.service,
    passTime(ms) {
      movedMs += ms
      if (isStopped) return
      for (const { timePasses } of running.service.areas) timePasses?.(running.service)
    },
    stop() {
      isStopped = true
      return running.stop()
    },
    async resume() {
      running = await start(Number(new URL(address).port))
      isStopped = false
    },
    mails,
    mailedLink,
    async confirmEmail({ email, password }) {
      const body = new URLSearchParams({ password })
      const { ok, status } = await fetch(await mailedLink(email), { method: 'POST', body })
      if (!ok) throw new Error(`The email was not confirmed: ${status}.`)
    },
    end: () => running.stop().then(folder.remove),
  }
}
