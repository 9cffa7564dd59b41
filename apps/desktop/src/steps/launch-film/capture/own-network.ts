import type { LookupAddress } from 'node:dns'
import { lookup } from 'node:dns/promises'
import { once } from 'node:events'
import { connect, type Socket } from 'node:net'
import { networkInterfaces } from 'node:os'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { Page } from 'playwright-core'
import { hasCode } from '../../../base/error-code.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { isPublic, onlyTo } from '../../tool-steps/open-page.ts'
import { startSocksServer } from './socks-server.ts'

export type ProductNetwork = Awaited<ReturnType<typeof productNetwork>>

/** Whether a page's host is this computer or on its own network. One that cannot be found counts as neither. */
export async function isOnOwnNetwork(address: string): Promise<boolean> {
  const found = await addressesOf(nameOf(new URL(address).host)).catch(() => [])
  return !found.every(isPublic)
}

/**
 * The proxy through which a product's pages reach all that they load. A product's screens are shown to others, who
 * can't see this computer's network: nothing of it is reached but `ownHosts`.
 */
export async function productNetwork(ownHosts: readonly string[]) {
  const allowed = ownHosts.map(nameOf)
  const refused = new Set<string>()
  const failures = new Map<string, string>()

  async function reach(host: string, port: number, gone: AbortSignal): Promise<Socket> {
    const isAllowed = allowed.includes(host)
    const proxy = isAllowed ? undefined : proxyFor(host, port)
    const found = await addressesOf(host).catch((error: unknown) => {
      // Behind a proxy, a computer may know no names but those of its own network.
      if (proxy) return []
      throw error
    })
    if (!isAllowed && !found.every(isPublic)) {
      refused.add(host)
      throw new WordedError(sentence("{host} is on this computer's own network.", { host }))
    }
    return proxy ? connectThrough(proxy, `${host}:${port}`, gone) : connectTo(host, port, found, gone)
  }

  const { address, close } = await startSocksServer((host, port, gone) =>
    reach(host, port, gone).catch((error: unknown) => {
      // Without a network, some systems say that there is no such name.
      const isOffline = hasCode(error, 'ENOTFOUND') && !hasNetwork()
      failures.set(host, isOffline ? 'this computer is offline' : String(Object(error).code ?? error))
      throw error
    }),
  )

  /** Returns the check to end with: it fails when the product led on to a page that was refused. */
  function watch(page: Page): () => void {
    const opened = new Set<string>()
    page.on('request', asked => {
      const host = asked.isNavigationRequest() && URL.parse(asked.url())?.host
      if (host) opened.add(host)
    })
    return () => {
      const host = [...opened].find(host => refused.has(nameOf(host)))
      if (host === undefined) return
      throw new PermanentStepFailure(
        sentence(
          'The product leads on to {host}, which is on this computer or its own network, so Vellora shows nothing of it. Check the web address on the Screens step.',
          { host },
        ),
      )
    }
  }

  return { proxy: address, watch, failureOf: (host: string) => failures.get(nameOf(host)), close }
}

/** A host without its port: a product on this computer may use several. */
function nameOf(host: string): string {
  return new URL(`http://${host}`).hostname.replace(/^\[(.*)\]$/, '$1')
}

/** Browsers know every name under "localhost", and not every computer does. */
function addressesOf(name: string): Promise<readonly LookupAddress[]> {
  return lookup(name.endsWith('.localhost') ? 'localhost' : name, { all: true })
}

function hasNetwork(): boolean {
  return Object.values(networkInterfaces()).some(addresses => addresses?.some(({ internal }) => !internal))
}

async function connectTo(
  host: string,
  port: number,
  addresses: readonly LookupAddress[],
  signal: AbortSignal,
): Promise<Socket> {
  const socket = connect({ host, port, ...onlyTo(addresses), signal })
  await once(socket, 'connect')
  return socket
}

/** This computer's own proxy, unless it is told to reach the host without it. */
function proxyFor(host: string, port: number): string | undefined {
  const { https_proxy, HTTPS_PROXY, no_proxy, NO_PROXY } = process.env
  const exceptions = (no_proxy || NO_PROXY || '').toLowerCase().split(/[\s,]+/)
  const isDirect = exceptions.some(exception => {
    const name = exception.endsWith(`:${port}`) ? exception.slice(0, -`:${port}`.length) : exception
    return name === '*' || name === host || (/^\*?\../.test(name) && host.endsWith(name.replace('*', '')))
  })
  return isDirect ? undefined : https_proxy || HTTPS_PROXY
}

/** Through a proxy, which looks the name up itself. */
async function connectThrough(proxy: string, target: string, signal: AbortSignal): Promise<Socket> {
  const { hostname, port, username, password } = new URL(proxy)
  const credentials = Buffer.from(decodeURIComponent(`${username}:${password}`)).toString('base64')
  const headers = username ? { 'proxy-authorization': `Basic ${credentials}` } : {}
  const { request } = await import('node:http')
  const asked = request({ hostname, port, method: 'CONNECT', path: target, headers, agent: false, signal })
  return new Promise((resolve, reject) => {
    asked
      .on('error', reject)
      .end()
      .on('connect', ({ statusCode }, socket: Socket) => {
        if (statusCode === 200) return resolve(socket)
        socket.destroy()
        reject(
          new WordedError(
            sentence("This computer's proxy answered with {status}.", { status: statusCode ?? '' }),
          ),
        )
      })
  })
}
