/** A page joined over its debugging port alone: a test driver would hold every answer in the page's own memory. */
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

export type RawPage = {
  /** Awaits a promise. */
  readonly evaluate: (expression: string) => Promise<unknown>
  readonly until: (condition: string) => Promise<void>
  /** Has the browser give back what it keeps only in case it is needed again. */
  readonly dropCaches: () => void
  /** As its close button does. */
  readonly closeWindow: () => void
  readonly close: () => void
}

export const VELLORA_PAGE = 'https://app.vellora.localhost/'

export function portFile(profile: string): string {
  return join(profile, 'DevToolsActivePort')
}

/** Joined only when it is there: a question to a page that is about to be another one is answered late. */
export async function pageAt(address: string, profile: string): Promise<RawPage> {
  for (;;) {
    try {
      const [port] = readFileSync(portFile(profile), 'utf8').split('\n')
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

async function joinPage(address: string): Promise<RawPage> {
  const socket = new WebSocket(address)
  await once(socket, 'open')
  let id = 0

  async function evaluate(expression: string): Promise<unknown> {
    id += 1
    const asked = id
    const params = { expression, awaitPromise: true, returnByValue: true }
    socket.send(JSON.stringify({ id, method: 'Runtime.evaluate', params }))
    for (;;) {
      const [event] = (await once(socket, 'message')) as [MessageEvent<string>]
      const answer = JSON.parse(event.data)
      if (answer.id === asked) return answer.result?.result?.value
    }
  }

  return {
    evaluate,
    async until(condition) {
      while ((await evaluate(condition)) !== true) await wait(2)
    },
    dropCaches() {
      const params = { level: 'critical' }
      socket.send(JSON.stringify({ id: 0, method: 'Memory.simulatePressureNotification', params }))
    },
    closeWindow: () => socket.send(JSON.stringify({ id: 0, method: 'Page.close' })),
    close: () => socket.close(),
  }
}
