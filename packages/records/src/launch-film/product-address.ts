/*
 * Turns typed text into a url to open and a host to show, or into one sentence about the first
 * thing wrong. The text is checked as a whole, then split into its parts, and the authority is
 * checked by `readSite`. Whether the host is loopback then decides which scheme is filled in or
 * allowed.
 */
import { type ReadResult, trimmedText, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { LAUNCH_FILM_CAPTURE } from './launch-film-capture.ts'

/** The web address of a Member's product. */
export type ProductAddress = {
  /** What the browser opens. */
  readonly url: string
  /** In lower case, with its port when one was typed; sentences name the product by it. */
  readonly host: string
}

/**
 * Each part may be absent or empty, so this matches whatever text it gets and judges nothing. A
 * scheme counts only with `://` after it, which keeps `localhost:3000` a host with a port.
 */
const PARTS =
  /^(?:(?<scheme>[a-z][a-z\d+.-]*):\/\/)?(?<authority>[^/?#]*)(?<path>[^?#]*)(?<query>\?[^#]*)?(?<fragment>#.*)?$/isu
const SPACE_OR_CONTROL = /[\s\u0000-\u001F\u007F]/
const LABEL = '[\\p{L}\\p{N}](?:[\\p{L}\\p{N}-]*[\\p{L}\\p{N}])?'
const AUTHORITY = new RegExp(`^(?<host>\\[::1\\]|${LABEL}(?:\\.${LABEL})*)(?::(?<port>\\d{1,5}))?$`, 'u')
/**
 * Tested on the host without its port.
 */
const LOOPBACK = /^(?:(?:[^.]+\.)?localhost|127(?:\.\d{1,3}){3}|\[::1\])$/i
const LAST_PORT = 65_535

/** Reads a typed web address. What is wrong with it is one sentence. */
export function parseProductAddress(typed: unknown): ReadResult<ProductAddress> {
  const text = trimmedText(typed)
  const max = LAUNCH_FILM_CAPTURE.addressChars
  if (text === '') return unreadable(t("Type the product's web address."))
  if (text.length > max) return unreadable(t('The web address is over {max} characters.', { max }))
  if (SPACE_OR_CONTROL.test(text)) return unreadable(t('A web address has no spaces in it.'))
  const { scheme, authority = '', path = '', query = '', fragment = '' } = PARTS.exec(text)?.groups ?? {}
  const typedScheme = scheme?.toLowerCase()
  if (typedScheme !== undefined && typedScheme !== 'http' && typedScheme !== 'https') {
    return unreadable(t('The web address has to start with https://.'))
  }
  if (authority.includes('@')) {
    return unreadable(
      t('The web address has a name or a password in it. Put the demo sign-in in the form under it.'),
    )
  }
  const site = readSite(authority)
  if (!site) return unreadable(t('That is not a web address.'))
  const { host, isLoopback } = site
  const usedScheme = typedScheme ?? (isLoopback ? 'http' : 'https')
  if (usedScheme === 'http' && !isLoopback) {
    return unreadable(
      t('The web address has to start with https://, so that the demo sign-in is not sent in the clear.'),
    )
  }
  // The slash is added only when nothing follows the host: `example.com?tab=1` stays without one.
  // Path, query and fragment keep their case.
  const rest = `${path}${query}${fragment}` || '/'
  return { ok: true, value: { url: `${usedScheme}://${host}${rest}`, host } }
}

/** The host with its port; `undefined` for what a browser could not reach. */
function readSite(authority: string): { readonly host: string; readonly isLoopback: boolean } | undefined {
  const { host, port } = AUTHORITY.exec(authority)?.groups ?? {}
  // The pattern lets through up to five digits, so 65536 has to be caught here as a number.
  if (host === undefined || (port !== undefined && !isPort(Number(port)))) return undefined
  const isLoopback = LOOPBACK.test(host)
  // A single word such as `intranet` is refused unless it is loopback.
  if (!isLoopback && !host.includes('.')) return undefined
  return { host: host.toLowerCase() + (port === undefined ? '' : `:${port}`), isLoopback }
}

function isPort(port: number): boolean {
  return port >= 1 && port <= LAST_PORT
}
