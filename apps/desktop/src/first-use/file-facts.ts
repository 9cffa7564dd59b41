import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, stat, statfs } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'

/** A file's size in bytes; nothing when there is no such file. */
export async function sizeOf(path: string): Promise<number | undefined> {
  const entry = await stat(path).catch(() => undefined)
  return entry?.isFile() ? entry.size : undefined
}

/** The SHA-256 of a file's bytes, as lower-case hex digits. */
export async function sha256Of(path: string, signal?: AbortSignal): Promise<string> {
  const hash = createHash('sha256')
  await pipeline(createReadStream(path), hash, { signal })
  return hash.digest('hex')
}

/** What this user may still write on the drive of a folder, which is made; nothing where that can't be told. */
export async function bytesFreeOn(folder: string): Promise<number | undefined> {
  try {
    await mkdir(folder, { recursive: true })
    const { bavail, bsize } = await statfs(folder)
    return bavail * bsize
  } catch {
    return undefined
  }
}
