import type { LookupAddress } from 'node:dns'
import { lookup } from 'node:dns/promises'
import type { IncomingMessage } from 'node:http'
import { BlockList, isIP, type LookupFunction } from 'node:net'
import { addAbortSignal, pipeline, type Readable, type Transform } from 'node:stream'
import { createBrotliDecompress, createUnzip } from 'node:zlib'
import { sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { decodedText } from '../../files/decoded-text.ts'

export type PageLimits = { readonly timeoutMs: number; readonly maxBytes: number }

export type OpenedPage = {
  readonly status: number
  readonly ok: boolean
  /** Empty for a page that is not ok. */
  readonly text: () => Promise<string>
}

export type AddressesOf = (host: string) => Promise<readonly LookupAddress[]>

/** Sends one GET, to one of these addresses and no other, or through this computer's proxy. */
export type PageRequest = (
  url: URL,
  addresses: readonly LookupAddress[],
  signal: AbortSignal,
) => Promise<IncomingMessage>

const PAGE_LIMITS: PageLimits = { timeoutMs: 60_000, maxBytes: 20 * 1024 * 1024 }
const MOST_REDIRECTS = 20
const SENDS_ON = [301, 302, 303, 307, 308]
const PRIVATE_ADDRESS_WHY =
  "Vellora does not open a page that is on this computer or on a private address. Give the page's public web address."

/** What is not of the internet, after the IANA's registries of special-purpose addresses. */
const NOT_PUBLIC = blockList({
  ipv4: [
    ...['0.0.0.0/8', '10.0.0.0/8', '100.64.0.0/10', '127.0.0.0/8', '169.254.0.0/16', '172.16.0.0/12'],
    ...['192.0.0.0/24', '192.0.2.0/24', '192.88.99.0/24', '192.168.0.0/16', '198.18.0.0/15'],
    ...['198.51.100.0/24', '203.0.113.0/24', '224.0.0.0/3'],
  ],
  ipv6: [
    // These write an IPv4 address in another way: "::127.0.0.1", "::ffff:0:127.0.0.1", local NAT64, Teredo and 6to4.
    ...['::/96', '::ffff:0:0:0/96', '64:ff9b:1::/48', '2001::/23', '2002::/16'],
    ...['100::/32', '2001:db8::/32', '3fff::/20', '5f00::/16'],
    ...['fc00::/7', 'fe80::/10', 'fec0::/10', 'ff00::/8'],
  ],
})

const DECODERS: ReadonlyMap<string | undefined, () => Transform> = new Map([
  ['gzip', createUnzip],
  ['deflate', createUnzip],
  ['br', createBrotliDecompress],
])

/** How a page names its encoding, in a header or at its start. */
const CHARSET = /charset\s*=\s*["']?([\w-]+)/i

/** Opens a public web page. Every address on the way is checked first, and one time limit covers it all. */
export async function openPage(
  address: string,
  stop: AbortSignal,
  limits = PAGE_LIMITS,
  addressesOf: AddressesOf = host => lookup(host, { all: true }),
  request: PageRequest = requestPage,
): Promise<OpenedPage> {
  const timeLimit = AbortSignal.timeout(limits.timeoutMs)
  const signal = AbortSignal.any([stop, timeLimit])
  const explain = (error: unknown): never => {
    throw timeLimit.aborted && !stop.aborted
      ? new WordedError(sentence('The page {address} did not answer in time.', { address }))
      : error
  }

  async function follow(at: string, redirects: number): Promise<IncomingMessage> {
    const url = new URL(at)
    const answer = await request(url, await refusePrivate(at, addressesOf, redirects === 0), signal)
    const { location } = answer.headers
    if (!location || !SENDS_ON.includes(answer.statusCode ?? 0)) return answer
    answer.destroy()
    if (redirects === MOST_REDIRECTS) {
      throw new WordedError(
        sentence('The page {address} sends its visitors on too many times to open.', { address }),
      )
    }
    return follow(new URL(location, url).href, redirects + 1)
  }

  const page = await follow(address, 0).catch(explain)
  const status = page.statusCode ?? 0
  const ok = status >= 200 && status <= 299
  if (!ok) page.destroy()
  return { status, ok, text: async () => (ok ? readText(page, limits.maxBytes, signal).catch(explain) : '') }
}

/** The addresses that a page's host stands for. Fails unless all are public. Behind a proxy, none may be known. */
export async function refusePrivate(
  address: string,
  addressesOf: AddressesOf,
  typed: boolean,
): Promise<readonly LookupAddress[]> {
  const host = new URL(address).hostname.replace(/^\[(.*)\]$/, '$1')
  const found = await addressesOf(host).catch(() => [])
  if (found.every(isPublic)) return found
  // A name may lead somewhere else on the next try; a number never will.
  throw typed && isIP(host) ? new PermanentStepFailure(PRIVATE_ADDRESS_WHY) : new Error(PRIVATE_ADDRESS_WHY)
}

export async function requestPage(
  url: URL,
  addresses: readonly LookupAddress[],
  signal: AbortSignal,
): Promise<IncomingMessage> {
  // Loading them takes as long as Node.js itself, and most makings open no page.
  const client = await (url.protocol === 'https:' ? import('node:https') : import('node:http'))
  const options = {
    headers: { accept: 'text/html', 'accept-encoding': 'gzip, br', 'user-agent': 'Vellora' },
    ...onlyTo(addresses, url.href),
    // A user name in the address is not sent.
    auth: null,
    agent: new client.Agent({ proxyEnv: process.env }),
    signal,
  }
  return new Promise((resolve, reject) => {
    client.get(url, options, resolve).on('error', reject)
  })
}

/**
 * Options of a connection. A second look-up could give another answer than the one that was checked, so the client gets
 * that one.
 */
export function onlyTo(addresses: readonly LookupAddress[], page?: string) {
  const lookup: LookupFunction = (host, _options, found) => {
    const unknown = new WordedError(
      sentence('Vellora could not reach the page {address}: this computer did not find where it is.', {
        address: page ?? host,
      }),
    )
    found(addresses.length > 0 ? null : unknown, [...addresses])
  }
  return { lookup, autoSelectFamily: true }
}

async function readText(page: IncomingMessage, maxBytes: number, signal: AbortSignal): Promise<string> {
  const decoder = DECODERS.get(page.headers['content-encoding'])?.()
  const body: Readable = decoder ? pipeline(page, decoder, () => {}) : page
  const pieces: Buffer[] = []
  let size = 0
  for await (const piece of addAbortSignal(signal, body)) {
    pieces.push(piece)
    size += piece.length
    if (size >= maxBytes) break
  }
  const bytes = Buffer.concat(pieces).subarray(0, maxBytes)
  const [, encoding] =
    CHARSET.exec(page.headers['content-type'] ?? '') ?? CHARSET.exec(bytes.toString('latin1', 0, 1024)) ?? []
  return decodedText(bytes, { isCut: true, otherwise: encoding ?? 'utf-8' })
}

/** Whether an address is one of the internet, and not of this computer or its network. */
export function isPublic({ address }: LookupAddress): boolean {
  return !NOT_PUBLIC.check(address, isIP(address) === 6 ? 'ipv6' : 'ipv4')
}

/** An IPv4 range is also blocked as NAT64 writes it. The list knows the "::ffff:" form by itself. */
function blockList(ranges: Readonly<Record<'ipv4' | 'ipv6', readonly string[]>>): BlockList {
  const list = new BlockList()
  for (const family of ['ipv4', 'ipv6'] as const) {
    for (const [start = '', bits] of ranges[family].map(range => range.split('/'))) {
      list.addSubnet(start, Number(bits), family)
      if (family === 'ipv4') list.addSubnet(`64:ff9b::${start}`, 96 + Number(bits), 'ipv6')
    }
  }
  return list
}
