import { SITE_ADDRESS } from '@vellora/records/help/site.ts'

/** A setting of the build: the address of the service that its people sign in to. */
export const BUILT_IN_ONLINE_URL = 'https://online.vellora.example'

/** The host names that mean this very computer. */
export const THIS_COMPUTER: readonly string[] = ['127.0.0.1', 'localhost', '[::1]']

/** A SHA-256 fingerprint. One that lost its end in copying fits no certificate. */
const FINGERPRINT = /^#[\dA-F]{64}$/

type Environment = Readonly<Record<string, string | undefined>>

/** The origin of the online service that this run talks to; `undefined` without an address that is safe to use. */
export function onlineAddress(
  isPackaged: boolean,
  environment: Environment,
  builtIn = BUILT_IN_ONLINE_URL,
): string | undefined {
  const url = URL.parse(isPackaged ? builtIn : (environment.VELLORA_ONLINE_URL ?? builtIn))
  // Anybody may answer at a port of this computer, so the address also says which certificate is the right one.
  const isSafe = url?.protocol === 'https:' && (!onlineIsThisComputer(url.href) || FINGERPRINT.test(url.hash))
  return isSafe ? url.origin : undefined
}

/** The fingerprint of the one certificate that the address of a local online service is given with. */
export function onlineFingerprint(isPackaged: boolean, environment: Environment): string | undefined {
  const url = isPackaged ? null : URL.parse(environment.VELLORA_ONLINE_URL ?? '')
  return url?.hash.slice(1) || undefined
}

export function onlineIsThisComputer(address: string | undefined): boolean {
  return address !== undefined && URL.canParse(address) && THIS_COMPUTER.includes(new URL(address).hostname)
}

/** A local online service also serves the pages of the product's site, which stands nowhere else yet. */
export function siteHere(address: string, online: string | undefined): string {
  const isHere = onlineIsThisComputer(online) && address.startsWith(`${SITE_ADDRESS}/`)
  return isHere ? `${online}${address.slice(SITE_ADDRESS.length)}` : address
}

/** How a local online service begins its links. They are followed over TLS all the same. */
export function libraryLoopback(isPackaged: boolean, address: string | undefined): string | false {
  return (
    !isPackaged && address !== undefined && onlineIsThisComputer(address) && `http://${new URL(address).host}`
  )
}

/** The name under which this computer's credential store keeps the secrets of this run. */
export function credentialService(
  isPackaged: boolean,
  environment: Environment,
  productName: string,
): string {
  return isPackaged ? productName || 'Vellora' : environment.VELLORA_CREDENTIAL_SERVICE || 'VelloraDev'
}
