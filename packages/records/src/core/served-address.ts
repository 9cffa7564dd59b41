const SCHEME = 'vellora-media'
const SERVED = /^https:\/\/([a-z0-9-]+)\.media\.vellora\.localhost(\/.*)?$/s
const ASKED = new RegExp(`^${SCHEME}://([a-z0-9-]+)(/.*)?$`, 's')

/** A message of 100 MiB breaks the browser's pipe, and all windows end. In base64 an answer is a third longer. */
export const SERVED_MAX_BYTES = 70 * 1024 * 1024

/**
 * Where the window loads a media address from when the place is an inner frame, `fetch` or a picture with
 * `crossorigin`: the engine refuses the scheme itself there. Everywhere else the address serves as it is.
 */
export function servedAddress(mediaAddress: string): string {
  const [, host, path = '/'] = ASKED.exec(mediaAddress) ?? []
  return host ? `https://${host}.media.vellora.localhost${path}` : mediaAddress
}

/** The media address behind a served one; any other address as it is. */
export function askedAddress(address: string): string {
  const [, host, path = '/'] = SERVED.exec(address) ?? []
  return host ? `${SCHEME}://${host}${path}` : address
}
