/*
 * Walks down from given paths of a Post's folder and collects the plain files with their sizes,
 * which callers can then send or compare.
 */
import { lstat, readdir } from 'node:fs/promises'
import { isHidden, isWorkingFileName, type StepFile } from '@vellora/records/making/step-files.ts'
import { hasCode } from '../../base/error-code.ts'
import { inPostFolder } from '../run-step.ts'

/** The files at and under some paths of a Post's folder, without links, hidden files and those still being written. */
export async function scanStepFiles(
  postFolder: string,
  roots: readonly string[],
): Promise<readonly StepFile[]> {
  // Keyed by path because roots may overlap: `plates` and `plates/one` would otherwise list the
  // same file twice.
  const sizes = new Map<string, number>()
  for (const root of roots) {
    for (const { path, size } of await filesUnder(postFolder, root)) sizes.set(path, size)
  }
  return [...sizes].map(([path, size]) => ({ path, size }))
}

export async function filesUnder(postFolder: string, path: string): Promise<readonly StepFile[]> {
  const place = inPostFolder(postFolder, path)
  // Does not follow links, so a link is neither file nor folder below and adds nothing. A missing
  // path gives an empty list.
  const found = await lstat(place).catch((error: unknown) => {
    if (hasCode(error, 'ENOENT', 'ENOTDIR')) return undefined
    throw error
  })
  if (found?.isFile()) return isWorkingFileName(path) || isHidden(path) ? [] : [{ path, size: found.size }]
  if (!found?.isDirectory()) return []
  const files: StepFile[] = []
  for (const name of await readdir(place)) files.push(...(await filesUnder(postFolder, `${path}/${name}`)))
  return files
}
