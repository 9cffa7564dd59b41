import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { hasCode } from '../base/error-code.ts'
import { remove } from '../files/move-and-remove.ts'
import { JOURNAL_FILE } from '../runner/journal-file.ts'
import { BY_HAND_FILE } from './by-hand-marker.ts'
import { OLD_OK_FILE } from './job/pick-up-ok.ts'

/** The small files that let a Post be carried on. Everything else in its folder is a working file. */
const KEPT = [JOURNAL_FILE, BY_HAND_FILE, 'manual.json', OLD_OK_FILE]

/** Returns how many entries it deleted. One that cannot be deleted does not save the others; its failure is thrown. */
export async function deleteWorkingFiles(postFolder: string): Promise<number> {
  const names = await workingFilesIn(postFolder)
  const failures: unknown[] = []
  for (const name of names) {
    await remove(join(postFolder, name)).catch(error => failures.push(error))
  }
  if (failures.length > 0) throw failures[0]
  return names.length
}

/** A folder that cannot be listed counts as having some, so that the deletion reports it. */
export function hasWorkingFiles(postFolder: string): Promise<boolean> {
  return workingFilesIn(postFolder).then(
    names => names.length > 0,
    () => true,
  )
}

export function forgetWorkingFolder(postFolder: string): Promise<void> {
  return remove(postFolder)
}

async function workingFilesIn(postFolder: string): Promise<readonly string[]> {
  try {
    return (await readdir(postFolder)).filter(name => !KEPT.includes(name))
  } catch (error) {
    if (hasCode(error, 'ENOENT')) return []
    throw error
  }
}
