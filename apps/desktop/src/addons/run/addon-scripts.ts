import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { writeWhole } from '../../files/write-atomically.ts'
import { SCRIPTS_FOLDER } from './addon-python.ts'

/** Puts one of Vellora's scripts into an Add-on's folder, unless it is there already, and returns its path. */
export async function writeScript(folder: string, name: string, text: string): Promise<string> {
  const path = join(folder, SCRIPTS_FOLDER, name)
  const present = await readFile(path, 'utf8').catch(() => undefined)
  if (present !== text) await writeWhole(path, text)
  return path
}
