import { constants } from 'node:fs'
import { mkdir, open } from 'node:fs/promises'
import { dirname } from 'node:path'
import { discard, moveOver } from './move-and-remove.ts'

/**
 * Writes a file atomically and durably: to a temporary file first, which is synced and then renamed into
 * place. A write that fails leaves the old file as it was. Writes of one file must not overlap in a process.
 */
export async function writeWhole(file: string, content: string | Uint8Array): Promise<void> {
  await mkdir(dirname(file), { recursive: true })
  const partial = `${file}.${process.pid}.partial`
  try {
    await writeAndSync(partial, content)
    await moveOver(partial, file)
  } catch (error) {
    await discard(partial)
    throw error
  }
}

/** Writes and fsyncs a file. An existing one is overwritten in place, so that a full disk can reuse its blocks. */
export async function writeAndSync(file: string, content: string | Uint8Array): Promise<void> {
  const handle = await open(file, constants.O_RDWR | constants.O_CREAT)
  try {
    await handle.writeFile(content)
    await handle.truncate(Buffer.byteLength(content))
    await handle.sync()
  } finally {
    await handle.close()
  }
}

/** Makes renames in a folder survive a power cut. Best effort: not every system can sync a folder. */
export async function fsyncFolder(folder: string): Promise<void> {
  const handle = await open(folder, 'r').catch(() => undefined)
  await handle?.sync().catch(() => {})
  await handle?.close()
}
