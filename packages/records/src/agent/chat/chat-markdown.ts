import { PLATFORM_NAMES, PLATFORMS, type Platform } from '../../channels/channel.ts'

/** The kinds of address that Vellora opens in the person's browser. */
export const OPENABLE_SCHEMES = ['https', 'http', 'mailto'] as const

/** The platforms by their names as a chat may write them, in lower case. */
export const PLATFORM_OF: ReadonlyMap<string, Platform> = new Map(
  PLATFORMS.map(platform => [PLATFORM_NAMES[platform].toLowerCase(), platform]),
)

const ADDRESS_MAX = 2000
/** The look-behind tries a run of blanks from its first alone; else a long one takes minutes. */
const ROUND_AN_ADDRESS = /^[\p{Cc} ]+|(?<![\p{Cc} ])[\p{Cc} ]+$/gu
const NEVER_IN_AN_ADDRESS = /[\p{Cc}\s<>"]/u
const ONE_MAILBOX = /^[^@/]+@[^@/]+$/
const WEB_HOST = /^\/\/[^/?#@\\]+(?=[/?#]|$)/

/** A link's address as it may be opened, or `undefined` when it may not. */
export function chatLinkAddress(typed: string): string | undefined {
  const address = typed.replace(ROUND_AN_ADDRESS, '').replace(/[\t\r\n]/g, '')
  if (address.length > ADDRESS_MAX || NEVER_IN_AN_ADDRESS.test(address)) return undefined
  const [, written = '', rest = ''] = /^([a-z]+):(.*)$/i.exec(address) ?? []
  const scheme = OPENABLE_SCHEMES.find(openable => openable === written.toLowerCase())
  if (!scheme) return undefined
  if (scheme === 'mailto') return ONE_MAILBOX.test(rest) ? address : undefined
  return WEB_HOST.test(rest) ? `${scheme}:${rest}` : undefined
}
