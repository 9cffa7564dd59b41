import { mkdir, open } from 'node:fs/promises'
import { dirname } from 'node:path'
import { moveOver, remove } from '../files/move-and-remove.ts'
import { type Fetching, failure, networkFailure, statusFailure } from './download-failures.ts'
import { sha256Of, sizeOf } from './file-facts.ts'
import type { KitFilePin } from './kit-records.ts'

export type FileDownload = Fetching & {
  readonly fetch: typeof globalThis.fetch
  readonly log: (line: string) => void
  /** Called with the bytes that were added or, as a negative number, with those that no longer count. */
  readonly count: (bytes: number) => void
}

const TRIES = 3

/**
 * Gets a file to its place, where only checked files ever lie. It goes on from what an earlier time left, and starts
 * afresh when that turns out to be of no use.
 */
export async function fetchKitFile(file: KitFilePin, target: string, download: FileDownload): Promise<void> {
  await mkdir(dirname(target), { recursive: true })
  if (await isThere(file, target, download)) return
  const part = `${target}.part`
  let kept = await usableBytes(part, file)
  for (let tries = 1; (await tryToFetch(file, part, kept, download)) === 'start afresh'; tries++) {
    if (tries === TRIES) throw failure('offline', download)
    kept = 0
  }
  await moveOver(part, target, download.signal)
}

async function isThere(file: KitFilePin, target: string, { signal, count }: FileDownload): Promise<boolean> {
  const size = await sizeOf(target)
  if (size === undefined) return false
  const mayBeIt = file.bytes === undefined || file.bytes === size
  if (mayBeIt && (await sha256Of(target, signal)) === file.sha256) {
    count(size)
    return true
  }
  await remove(target)
  return false
}

/** How much an earlier time left; none when it is too much to be the file's. */
async function usableBytes(part: string, { bytes = Number.POSITIVE_INFINITY }: KitFilePin): Promise<number> {
  const size = (await sizeOf(part)) ?? 0
  return size > bytes ? 0 : size
}

/** Completes a part that has `kept` bytes already, and checks it. */
async function tryToFetch(
  file: KitFilePin,
  part: string,
  kept: number,
  download: FileDownload,
): Promise<'done' | 'start afresh'> {
  const { log, count } = download
  if (kept === 0) await remove(part)
  else count(kept)
  if (kept !== file.bytes && (await request(file, part, kept, download)) === 'start afresh') {
    count(-kept)
    return 'start afresh'
  }

  const size = (await sizeOf(part)) ?? 0
  const expected = file.bytes ?? size
  if (size < expected) {
    log(`the connection ended after ${size} of ${expected} bytes.`)
    throw failure('offline', download)
  }
  const fingerprint = size === expected ? await sha256Of(part, download.signal) : 'not looked at'
  if (fingerprint === file.sha256) return 'done'

  await remove(part)
  log(
    `refused. It has ${size} bytes (fingerprint ${fingerprint}), and the pin says ${file.bytes ?? 'any number of'} bytes (fingerprint ${file.sha256}).`,
  )
  if (kept === 0) throw failure('swapped', download)
  count(-size)
  return 'start afresh'
}

/** Asks for what is missing of a file, and adds what comes to its part. */
async function request(
  file: KitFilePin,
  part: string,
  kept: number,
  download: FileDownload,
): Promise<'ended' | 'start afresh'> {
  const stall = watchForStall(download)
  try {
    const response = await download.fetch(file.url, {
      signal: stall.signal,
      headers: kept > 0 ? { range: `bytes=${kept}-` } : {},
    })
    const start = startOf(response, kept, download)
    if (start === undefined) return 'start afresh'
    download.count(start - kept)
    refuseOtherSize(response, start, file, download)
    if (!response.body) throw failure('offline', download)
    await write(response.body, part, start, file, { ...download, renew: stall.renew })
    return 'ended'
  } catch (error) {
    throw networkFailure(error, download, stall.hasStalled())
  } finally {
    stall.end()
  }
}

/** The place in the file at which an answer starts; `undefined` when it does not go with what is kept. */
function startOf({ status, headers }: Response, kept: number, download: FileDownload): number | undefined {
  if (status === 416) return undefined
  if (status !== 200 && status !== 206) {
    download.log(`the site answered HTTP ${status}.`)
    throw failure(statusFailure(status), download)
  }
  if (kept === 0 || status === 200) return 0
  const range = /^bytes (\d+)-\d+\/(?:\d+|\*)$/i.exec(headers.get('content-range') ?? '')
  return Number(range?.[1]) === kept ? kept : undefined
}

function refuseOtherSize(
  { headers }: Response,
  start: number,
  file: KitFilePin,
  download: FileDownload,
): void {
  const announced = Number(headers.get('content-length'))
  const isKnown = file.bytes !== undefined && announced > 0 && !headers.has('content-encoding')
  if (!isKnown || announced === file.bytes - start) return
  const already = start > 0 ? ` (${start} already there)` : ''
  download.log(
    `refused before it was fetched. The site says it is ${announced} bytes, and the pin says ${file.bytes}${already}.`,
  )
  throw failure('swapped', download)
}

async function write(
  body: ReadableStream<Uint8Array>,
  part: string,
  start: number,
  { bytes = Number.POSITIVE_INFINITY }: KitFilePin,
  { count, renew }: FileDownload & { readonly renew: () => void },
): Promise<void> {
  const written = await open(part, start > 0 ? 'a' : 'w')
  let size = start
  try {
    renew()
    for await (const chunk of body) {
      await written.writeFile(chunk)
      renew()
      count(chunk.length)
      size += chunk.length
      // What is longer than it should be may have no end.
      if (size > bytes) break
    }
    // Nobody reads the bytes again to check them once the file is in its place.
    await written.sync()
  } finally {
    await written.close()
  }
}

/** Gives up a request that brings nothing new for too long. */
function watchForStall({ signal, stallMs }: FileDownload) {
  const request = new AbortController()
  let hasStalled = false
  const timer = setTimeout(() => {
    hasStalled = true
    request.abort()
  }, stallMs)
  return {
    signal: AbortSignal.any([signal, request.signal]),
    hasStalled: () => hasStalled,
    renew: () => void timer.refresh(),
    /** Also cancels a response that was not read to its end. */
    end() {
      clearTimeout(timer)
      request.abort()
    },
  }
}
