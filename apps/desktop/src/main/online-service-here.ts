import type { DesktopRuntime } from '../runtime/runtime.ts'
import {
  onlineAddress,
  onlineFingerprint,
  onlineIsThisComputer,
  siteHere,
} from '../session/online-address.ts'
import { fetchByFingerprint } from '../session/own-certificate.ts'
import type { BrowserPages, serveBrowserPages } from './browser-pages.ts'

/** The same runtime, which also reaches an online service on this computer: by its certificate, and in the browser. */
export function reachingServiceHere(runtime: DesktopRuntime, environment: NodeJS.ProcessEnv): DesktopRuntime {
  const { addresses, network, application } = runtime
  const online = onlineAddress(application.isPackaged, environment)
  const fingerprint = onlineFingerprint(application.isPackaged, environment)
  if (!online || !fingerprint || !onlineIsThisComputer(online)) return runtime
  const service = new URL(online)
  const fetch = fetchByFingerprint(network.fetch, application.isPackaged, environment)
  /** A new one ends the one before it. */
  let phoneAddress = ''
  const isOwnCode = (code: string) => code !== '' && phoneAddress.endsWith(`#code=${code}`)
  const startPages = () => servePages(service.origin, fingerprint, isOwnCode)
  let pages: Promise<BrowserPages> | undefined

  async function open(address: string) {
    const url = URL.parse(siteHere(address, online))
    if (url?.host !== service.host) return addresses.open(address)
    pages ??= startPages()
    const { origin } = await pages
    return addresses.open(origin + url.href.slice(url.origin.length))
  }

  async function endPages() {
    const served = pages
    pages = undefined
    await (await served)?.stop()
  }

  return {
    ...runtime,
    addresses: {
      ...addresses,
      open,
      expectPhone(address) {
        phoneAddress = address
      },
      endPages,
    },
    network: { fetch },
  }
}

/** Loaded when it is first needed: Node takes longer to load its web server than anything else at a start. */
async function servePages(...where: Parameters<typeof serveBrowserPages>): Promise<BrowserPages> {
  const { serveBrowserPages } = await import('./browser-pages.ts')
  return serveBrowserPages(...where)
}
