import { type ChildProcess, fork } from 'node:child_process'
import { once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import type { PostLook, ServiceOrder, ServiceStarted } from './tortured-service.ts'

/** How the service stops answering: killed, ended in order, or only held up. */
export const OUTAGES = ['SIGKILL', 'SIGTERM', 'SIGSTOP'] as const
export type Outage = (typeof OUTAGES)[number]

/** The online service of some makings, which can be taken away from them. */
export type TorturedService = ServiceStarted & {
  readonly ask: (order: ServiceOrder) => Promise<PostLook>
  /** Returns once it is back at its address. */
  readonly goAway: (outage: Outage, ms: number) => Promise<void>
  readonly stop: () => Promise<void>
}

/** Below the ports that calls go out from, so that no call takes the port of a service that is away. */
const FIRST_PORT = 20_000
const PORTS = 12_000
const MOST_TRIES = 20

export async function startTorturedService(program: string, dataFolder: string): Promise<TorturedService> {
  const first = await start(program, dataFolder, () => FIRST_PORT + Math.floor(Math.random() * PORTS))
  const { started } = first
  const port = Number(new URL(started.address).port)
  let service = first.service

  async function end(signal: NodeJS.Signals) {
    const ended = once(service, 'exit')
    service.kill(signal)
    await ended
  }

  return {
    ...started,
    async ask(order) {
      service.send(order)
      const [look] = await once(service, 'message')
      return look
    },
    async goAway(outage, ms) {
      if (outage === 'SIGSTOP') {
        service.kill(outage)
        await wait(ms)
        service.kill('SIGCONT')
        return
      }
      await end(outage)
      await wait(ms)
      service = (await start(program, dataFolder, () => port)).service
    },
    stop: () => end('SIGTERM'),
  }
}

async function start(
  program: string,
  dataFolder: string,
  portOf: () => number,
): Promise<{ readonly service: ChildProcess; readonly started: ServiceStarted }> {
  for (let tries = 0; tries < MOST_TRIES; tries += 1) {
    const place = JSON.stringify({ dataFolder, port: portOf() })
    const service = fork(program, [place], { stdio: 'inherit' })
    const [started] = await Promise.race([once(service, 'message'), once(service, 'exit')])
    if (typeof started === 'object' && started !== null) return { service, started }
  }
  throw new Error(`The online service does not start in ${dataFolder}.`)
}
