import { mkdtempSync, rmSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { discard, remove } from './move-and-remove.ts'

const scratchFolders = new Set<string>()

// A quit doesn't wait for the work in them.
process.on('exit', () => scratchFolders.forEach(discardNow))

/** Runs work in a new temporary folder and removes it afterwards, unless another program keeps holding it. */
export async function inScratchFolder<Result>(
  prefix: string,
  work: (folder: string) => Promise<Result>,
): Promise<Result> {
  const folder = mkdtempSync(join(tmpdir(), prefix))
  scratchFolders.add(folder)
  try {
    return await work(folder)
  } finally {
    await discard(folder)
    scratchFolders.delete(folder)
  }
}

/** Fills a folder completely or not at all: when the work fails, the folder is removed. */
export async function fillFolder(folder: string, work: () => Promise<void>): Promise<void> {
  try {
    await mkdir(folder, { recursive: true })
    await work()
  } catch (error) {
    await discard(folder)
    throw error
  }
}

export async function emptyFolder(folder: string): Promise<void> {
  await remove(folder)
  await mkdir(folder, { recursive: true })
}

function discardNow(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true })
  } catch {
    // Another program holds it.
  }
}
