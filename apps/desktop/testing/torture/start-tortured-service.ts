import { type ChildProcess, fork } from 'node:child_process'
import { once } from 'node:events'
import { closeSync, openSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { limitFiles } from './small-disk.ts'
import type { PostLook, ServiceOrder, ServiceStarted } from './tortured-service.ts'

/** How the service stops working: killed, ended in order, only held up, or without room for its files. */
export const OUTAGES = ['SIGKILL', 'SIGTERM', 'SIGSTOP', 'no room'] as const
export type Outage = (typeof OUTAGES)[number]

/** The online service of some makings, which can be taken away from them. */
export type TorturedService = ServiceStarted & {
  readonly ask: (order: ServiceOrder) => Promise<PostLook>
  /** Returns once it is back at its address. */
  readonly goAway: (outage: Outage, ms: number) => Promise<void>
  /** Of the process that answers now. */
  readonly pid: () => number | undefined
  /** What its log says beside that there was no room. */
  readonly faults: () => readonly string[]
  readonly stop: () => Promise<void>
}

/** Below the ports that calls go out from, so that no call takes the port of a service that is away. */
const FIRST_PORT = 20_000
const PORTS = 12_000
const MOST_TRIES = 20
const NO_ROOM = /database or disk is full|disk I\/O error|ENOSPC|EFBIG/

export async function startTorturedService(program: string, dataFolder: string): Promise<TorturedService> {
  const first = await start(program, dataFolder, () => FIRST_PORT + Math.floor(Math.random() * PORTS))
  const { started } = first
  const port = Number(new URL(started.address).port)
  let service = first.service

  async function end(signal: NodeJS.Signals) {
    if (service.exitCode !== null || service.signalCode !== null) return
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
      if (outage === 'no room') {
        limitFiles(service.pid, '0')
        await wait(ms)
        limitFiles(service.pid, 'unlimited')
        return
      }
      await end(outage)
      await wait(ms)
      service = (await start(program, dataFolder, () => port)).service
    },
    pid: () => service.pid,
    faults() {
      const lines = readFileSync(logIn(dataFolder), 'utf8').split('\n')
      return lines.filter(line => line !== '' && !NO_ROOM.test(line))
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
    const log = openSync(logIn(dataFolder), 'a')
    const service = fork(program, [place], { stdio: ['inherit', 'inherit', log, 'ipc'] })
    closeSync(log)
    const [started] = await Promise.race([once(service, 'message'), once(service, 'exit')])
    if (typeof started === 'object' && started !== null) return { service, started }
  }
  throw new Error(`The online service does not start in ${dataFolder}.`)
}

/** On the service's own disk, which may be full. */
function logIn(dataFolder: string): string {
  return join(dataFolder, 'log')
}
