import { MANUAL_MEDIA_SCHEME } from '@vellora/records/window/manual-media.ts'
import type { SchemeCalls } from '../../runtime/runtime.ts'

export type MediaHandler = (request: Request) => Promise<Response>

export type MediaScheme = {
  /** A host given twice keeps the later handler. */
  readonly serveMediaHost: (host: string, handler: MediaHandler) => void
}

export const NO_SNIFF = { 'X-Content-Type-Options': 'nosniff' }

/** Before the runtime is ready. */
export function registerManualMediaScheme(scheme: SchemeCalls): void {
  scheme.register(MANUAL_MEDIA_SCHEME)
}

export function serveMediaScheme(scheme: SchemeCalls): MediaScheme {
  const hosts = new Map<string, MediaHandler>()
  scheme.answer(MANUAL_MEDIA_SCHEME, mediaByHost(hosts))
  return { serveMediaHost: (host, handler) => void hosts.set(host, handler) }
}

/** Only GET and HEAD reach a host's handler. */
export function mediaByHost(hosts: ReadonlyMap<string, MediaHandler>): MediaHandler {
  return async request => {
    const handler = hosts.get(URL.parse(request.url)?.host ?? '')
    return handler && ['GET', 'HEAD'].includes(request.method) ? handler(request) : bareStatus(404)
  }
}

export function bareStatus(status: 404 | 502): Response {
  return new Response(null, { status })
}
