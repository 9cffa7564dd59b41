import { randomUUID } from 'node:crypto'
import { readdir, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { discard } from '../files/move-and-remove.ts'

const SYSTEM_FILE = /^system-[0-9a-f-]{36}\.txt$/

/** Lends a system text to Claude Code as a file, which exists only while the work runs. */
export async function withSystemFile<Result>(
  folder: string,
  text: string,
  work: (file: string) => Promise<Result>,
): Promise<Result> {
  const file = join(folder, `system-${randomUUID()}.txt`)
  try {
    await writeFile(file, text, { mode: 0o600, flag: 'wx' })
    return await work(file)
  } finally {
    await discard(file)
  }
}

/** Removes what a killed run left behind. Newer files may belong to a turn of another runner. */
export async function sweepSystemFiles(folder: string): Promise<void> {
  const names = await readdir(folder).catch(() => [])
  for (const file of names.filter(name => SYSTEM_FILE.test(name)).map(name => join(folder, name))) {
    const entry = await stat(file).catch(() => undefined)
    if (entry && entry.mtimeMs < performance.timeOrigin) await discard(file)
  }
}
