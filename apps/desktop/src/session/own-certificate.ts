import { onlineAddress, onlineFingerprint } from './online-address.ts'

const ANSWERS_WITHIN_MS = 10_000

/**
 * A fetch that speaks with a local online service as its address was given: over TLS, also where one of its links says
 * http, and only while the certificate with that fingerprint answers. All else is fetched as before.
 */
export function fetchByFingerprint(
  fetch: typeof globalThis.fetch,
  isPackaged: boolean,
  environment: NodeJS.ProcessEnv,
): typeof globalThis.fetch {
  const online = onlineAddress(isPackaged, environment)
  const fingerprint = onlineFingerprint(isPackaged, environment)
  if (!online || !fingerprint) return fetch
  const service = new URL(online)
  let trusted: Promise<void> | undefined

  return async (input, init) => {
    const url = input instanceof Request ? null : URL.parse(input)
    if (url?.host !== service.host) return fetch(input, init)
    url.protocol = service.protocol
    trusted ??= trustCertificate(service, fingerprint).catch(error => {
      trusted = undefined
      throw error
    })
    await trusted
    return fetch(url, init)
  }
}

/** This process's other connections, such as live sockets, take the certificate from then on, too. */
async function trustCertificate({ hostname, port }: URL, fingerprint: string): Promise<void> {
  const { connect, getCACertificates, setDefaultCACertificates } = await import('node:tls')
  const shown = await new Promise<string | undefined>((resolve, reject) => {
    // Nothing is said on this connection: it only brings the certificate, which the fingerprint then vouches for.
    const socket = connect({ host: hostname, port: Number(port), rejectUnauthorized: false }, () => {
      const certificate = socket.getPeerX509Certificate()
      socket.destroy()
      resolve(certificate?.fingerprint256.replaceAll(':', '') === fingerprint ? `${certificate}` : undefined)
    })
    socket.on('error', reject)
    socket.setTimeout(ANSWERS_WITHIN_MS, () => socket.destroy(new Error('No certificate came.')))
  })
  if (!shown) throw new Error('Another program answers at the address of the online service.')
  setDefaultCACertificates([...getCACertificates('default'), shown])
}
