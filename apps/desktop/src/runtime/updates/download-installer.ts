/*
 * Fetches a release's installer and puts it in place only once its SHA-256 matches the release.
 * The bytes go to a ".partial" file beside the target, counted on the way, then are hashed again
 * from disk. So `path` is not touched by a download that breaks off or does not match.
 */
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { discard, moveOver } from '../../files/move-and-remove.ts'
import type { Release } from './release.ts'

/** Afterwards `path` holds exactly the signed installer. One left there by an earlier run is not fetched again. */
export async function downloadInstaller(
  release: Release,
  path: string,
  request: () => Promise<Response>,
): Promise<void> {
  // A file that is missing or can't be read counts as no match, so it is fetched.
  if ((await sha256Of(path).catch(() => undefined)) === release.sha256) return
  const { ok, status, body } = await request()
  if (!ok || !body) throw new Error(`The installer's address answered ${status}.`)
  const partial = `${path}.partial`
  try {
    await mkdir(dirname(path), { recursive: true, mode: 0o700 })
    await writeFile(partial, atMost(release.size, body), { mode: 0o700, flush: true })
    if ((await sha256Of(partial)) !== release.sha256) throw new Error('The installer is not the signed one.')
    await moveOver(partial, path)
  } finally {
    await discard(partial)
  }
}

/**
 * Ends an answer that runs past the expected size before the excess is written; a shorter one is
 * left for the hash to catch.
 */
async function* atMost(size: number, chunks: AsyncIterable<Uint8Array>) {
  let received = 0
  for await (const chunk of chunks) {
    received += chunk.length
    if (received > size) throw new Error('The installer is larger than the signed one.')
    yield chunk
  }
}

async function sha256Of(path: string): Promise<string> {
  const hash = createHash('sha256')
  for await (const chunk of createReadStream(path)) hash.update(chunk)
  return hash.digest('hex')
}
