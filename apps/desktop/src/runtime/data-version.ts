import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { t } from '@vellora/records/core/words.ts'
import { readJsonFileNow } from '../files/json-file.ts'
import { inDataFolder } from './data-folder.ts'

/**
 * Raised by every change after which an older Vellora would misread, drop or overwrite what the data folder keeps. The
 * online service's database counts its own changes.
 */
const DATA_VERSION = 2

const VERSION_FILE = 'data-version.json'

/** Notes the version of the data that this Vellora writes. Throws as `refuseNewerData` does. */
export function claimData(folder: string): void {
  refuseNewerData(folder)
  if (versionIn(folder) === DATA_VERSION) return
  inDataFolder(folder, () => {
    mkdirSync(folder, { recursive: true })
    writeFileSync(join(folder, VERSION_FILE), `${DATA_VERSION}\n`)
  })
}

/** Throws a sentence for the person when a newer Vellora keeps data in the folder that this one would misread. */
export function refuseNewerData(folder: string): void {
  if (versionIn(folder) > DATA_VERSION) throw new Error(t(NEWER_DATA))
}

/** 0 for a folder without one. */
function versionIn(folder: string): number {
  return Number(readJsonFileNow(join(folder, VERSION_FILE)) ?? 0)
}

const NEWER_DATA = 'This data was used by a newer Vellora. Update first.'
