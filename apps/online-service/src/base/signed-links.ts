import { createHmac, timingSafeEqual } from 'node:crypto'
import { type Store, table } from './database.ts'
import { newToken } from './secrets.ts'

const signingKeys = table('signingKeys', { key: 'text' })

export const SIGNING_TABLES = `
  CREATE TABLE signingKeys (key TEXT PRIMARY KEY) STRICT;
`

export type SignedLink = { readonly url: string; readonly expiresAt: string }

/** The Member that a link was made for: it ends when they leave the Page. */
export type LinkHolder = { readonly pageId: string; readonly personId: string }

/** Addresses that open one path for a while, without a token. */
export type SignedLinks = {
  sign(path: string, lastsMs: number, holder: LinkHolder): SignedLink
  /** Whom a link was made for; nobody when it is not ours, or its time is over. */
  holderOf(url: URL): LinkHolder | undefined
}

export function createSignedLinks(address: string, key: string, now: () => number): SignedLinks {
  const signatureOf = (path: string, until: string, { pageId, personId }: LinkHolder) =>
    createHmac('sha256', key)
      .update(JSON.stringify([until, pageId, personId, path]))
      .digest('base64url')

  return {
    sign(path, lastsMs, holder) {
      const until = String(now() + lastsMs)
      const url = new URL(path, address)
      const signature = signatureOf(url.pathname, until, holder)
      url.search = String(
        new URLSearchParams({ until, page: holder.pageId, person: holder.personId, signature }),
      )
      return { url: url.href, expiresAt: new Date(Number(until)).toISOString() }
    },
    holderOf(url) {
      const given = (name: string) => url.searchParams.get(name) ?? ''
      const until = given('until')
      const holder = { pageId: given('page'), personId: given('person') }
      const signature = Buffer.from(given('signature'))
      const right = Buffer.from(signatureOf(url.pathname, until, holder))
      const isOurs = signature.length === right.length && timingSafeEqual(signature, right)
      return isOurs && Number(until) > now() ? holder : undefined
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
