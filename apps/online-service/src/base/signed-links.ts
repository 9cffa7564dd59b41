import { createHmac, timingSafeEqual } from 'node:crypto'
import { type Store, table } from './database.ts'
import { newToken } from './secrets.ts'

const signingKeys = table('signingKeys', { key: 'text' })

export const SIGNING_TABLES = `
  CREATE TABLE signingKeys (key TEXT PRIMARY KEY) STRICT;
`

export type SignedLink = { readonly url: string; readonly expiresAt: string }

/** Addresses that open one path for a while, without a token. */
export type SignedLinks = {
  sign(path: string, lastsMs: number): SignedLink
  opens(url: URL): boolean
}

export function createSignedLinks(address: string, key: string, now: () => number): SignedLinks {
  const signatureOf = (path: string, until: string) =>
    createHmac('sha256', key).update(`${until} ${path}`).digest('base64url')

  return {
    sign(path, lastsMs) {
      const until = now() + lastsMs
      const url = new URL(path, address)
      url.search = `?until=${until}&signature=${signatureOf(url.pathname, String(until))}`
      return { url: url.href, expiresAt: new Date(until).toISOString() }
    },
    opens(url) {
      const until = url.searchParams.get('until') ?? ''
      const given = Buffer.from(url.searchParams.get('signature') ?? '')
      const right = Buffer.from(signatureOf(url.pathname, until))
      return given.length === right.length && timingSafeEqual(given, right) && Number(until) > now()
    },
  }
}

/** The key stays the same, so that links outlive a restart. */
export function signingKeyOf(store: Store): string {
  const known = store.find(signingKeys, {})
  if (known) return known.key
  const key = newToken()
  store.insert(signingKeys, { key })
  return key
}
