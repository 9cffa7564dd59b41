/** Looks up the fingerprint of a download that has none. */
import { createHash } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import {
  type LookedUpPin,
  MODEL_HOST,
  NEWEST_REVISION,
  RAW_FILE_HOST,
} from '@vellora/records/addons/catalogue/pin-addresses.ts'
import { fieldsOf, isNumber, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { sha256Of, sizeOf } from '../apps/desktop/src/first-use/file-facts.ts'
import { extractZip } from '../apps/desktop/src/first-use/zip-reader.ts'

export type Wanted = { readonly url: string; readonly bytes?: number | undefined; readonly isWheel?: boolean }

/** Where each host tells the commit that a repository's newest revision is. */
const REVISION_LOOKUPS = [
  {
    host: MODEL_HOST,
    address: (repository: string) => `${MODEL_HOST}/api/models/${repository}/revision/${NEWEST_REVISION}`,
  },
  {
    host: RAW_FILE_HOST,
    address: (repository: string) => `https://api.github.com/repos/${repository}/commits/${NEWEST_REVISION}`,
  },
]

/** The wheels that the private Python takes, in pip's order of preference. */
const WHEEL_TAGS = [
  /-cp313-cp313-win_amd64/,
  /-cp3(?:\d|1[0-3])-abi3-win_amd64/,
  /py3-none-win_amd64/,
  /py3-none-any/,
]

export function createPinFinder(fetch: (address: string) => Promise<Response>) {
  // One commit for all files of a repository.
  const commits = new Map<string, string>()

  async function get(address: string): Promise<Response> {
    const answer = await fetch(address)
    if (!answer.ok) throw new Error(`${address} answered ${answer.status}.`)
    return answer
  }

  async function atFixedRevision(url: string): Promise<string> {
    const lookup = REVISION_LOOKUPS.find(({ host }) => url.startsWith(`${host}/`))
    if (!lookup || !url.includes(`/${NEWEST_REVISION}/`)) return url
    const address = lookup.address(new URL(url).pathname.split('/').slice(1, 3).join('/'))
    const commit = commits.get(address) ?? fieldsOf(await (await get(address)).json()).sha
    if (!isText(commit)) throw new Error(`${address} names no commit.`)
    commits.set(address, commit)
    return url.replace(`/${NEWEST_REVISION}/`, `/${commit}/`)
  }

  async function wheelAt(listing: string): Promise<Wanted> {
    const wheels = recordsIn(fieldsOf(await (await get(listing)).json()).urls)
    const [wheel] = WHEEL_TAGS.flatMap(tag => wheels.filter(({ filename }) => tag.test(String(filename))))
    if (!isText(wheel?.url) || !isNumber(wheel.size))
      throw new Error('There is no wheel for the private Python.')
    return { url: wheel.url, bytes: wheel.size }
  }

  /** Hashes the file as it arrives; nothing of it is kept. */
  return async (wanted: Wanted): Promise<LookedUpPin> => {
    const file = wanted.isWheel ? await wheelAt(wanted.url) : wanted
    const url = await atFixedRevision(file.url)
    const hash = createHash('sha256')
    let bytes = 0
    for await (const piece of (await get(url)).body ?? []) {
      hash.update(piece)
      bytes += piece.length
    }
    if (bytes === 0 || bytes !== (file.bytes ?? bytes)) {
      throw new Error(`It has ${bytes} bytes, and should have ${file.bytes ?? 'some'}.`)
    }
    return { url, sha256: hash.digest('hex'), bytes }
  }
}

/** The fingerprints of files inside a zip, which is fetched once for all of them. */
export async function findEntryPins(
  fetch: (address: string) => Promise<Response>,
  zip: { readonly url: string; readonly sha256: string },
  entries: readonly { readonly from: string; readonly bytes: number }[],
): Promise<readonly LookedUpPin[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-pins-'))
  try {
    const archive = join(folder, 'archive.zip')
    const answer = await fetch(zip.url)
    if (!answer.ok || !answer.body) throw new Error(`${zip.url} answered ${answer.status}.`)
    await pipeline(answer.body, createWriteStream(archive))
    if ((await sha256Of(archive)) !== zip.sha256) throw new Error(`${zip.url} is not the pinned zip.`)
    await extractZip(archive, join(folder, 'files'))
    return await Promise.all(
      entries.map(async ({ from, bytes }) => {
        const file = join(folder, 'files', from)
        const size = await sizeOf(file)
        if (size !== bytes) throw new Error(`${from} has ${size ?? 'no'} bytes, and should have ${bytes}.`)
        return { sha256: await sha256Of(file), bytes }
      }),
    )
  } finally {
    await rm(folder, { recursive: true, force: true, maxRetries: 3 })
  }
}
