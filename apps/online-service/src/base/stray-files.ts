import { existsSync, mkdirSync, readdirSync, renameSync, rmdirSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import type { DataFolder } from './data-folder.ts'
import type { Store } from './database.ts'
import { storedFiles } from './files.ts'
import { uploads } from './uploads.ts'

const KEPT_DAYS = 90
const DAY_FOLDER = /^\d{4}-\d\d-\d\d$/

/**
 * Sets aside the files that the database doesn't list. A service that was ended in the middle of a write leaves some, but
 * the database may also be an older one that was put back: once it lists them again, they return.
 */
export function sortStrayFiles({ files, aside }: DataFolder, store: Store, now: number): void {
  const isListed = (id: string) => store.count(storedFiles, { id }) + store.count(uploads, { id }) > 0
  for (const day of readdirSync(aside).filter(name => DAY_FOLDER.test(name))) {
    const folder = join(aside, day)
    for (const name of readdirSync(folder)) {
      if (!existsSync(join(files, name)) && isListed(name)) renameSync(join(folder, name), join(files, name))
    }
    if (readdirSync(folder).length === 0) rmdirSync(folder)
    else if (now - Date.parse(day) > KEPT_DAYS * DAY_MS) rmSync(folder, { recursive: true })
  }

  const today = join(aside, new Date(now).toISOString().slice(0, 10))
  let strays = 0
  for (const name of readdirSync(files).filter(id => !isListed(id))) {
    const path = join(files, name)
    if (name.endsWith('.half') || statSync(path).size === 0) {
      rmSync(path, { force: true })
      continue
    }
    mkdirSync(today, { recursive: true })
    renameSync(path, join(today, name))
    strays += 1
  }
  if (strays > 0) console.error(asideWords(strays, today))
}

function asideWords(count: number, folder: string): string {
  const found = count === 1 ? '1 file was' : `${count} files were`
  return [
    `${found} not listed in the online service's database, and lie${count === 1 ? 's' : ''} in ${folder} for ${KEPT_DAYS} days.`,
    'If the database is an older one: with the newer one back in its place, they return at the next start.',
  ].join('\n')
}
