import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { parsedJson } from '@vellora/records/core/parsed.ts'
import {
  EMPTY_MANUAL_RECORD,
  type ManualRecord,
  manualRecordDamaged,
  parseManualRecord,
} from '@vellora/records/making/manual/manual-record.ts'
import { hasCode } from '../base/error-code.ts'
import { jsonFile, withoutBom } from '../files/json-file.ts'

const RECORD_FILE = 'manual.json'

export async function readManualRecord(
  postFolder: string,
): Promise<{ readonly record: ManualRecord; readonly damaged: boolean; readonly missing?: boolean }> {
  try {
    const value = parsedJson(withoutBom(await readFile(join(postFolder, RECORD_FILE), 'utf8')))
    return { record: parseManualRecord(value), damaged: manualRecordDamaged(value) }
  } catch (error) {
    const missing = hasCode(error, 'ENOENT')
    return { record: EMPTY_MANUAL_RECORD, damaged: !missing, missing }
  }
}

/** The copy in memory changes only once the file has. */
export async function writeManualRecord(
  post: { readonly folder: string; record: ManualRecord },
  record: ManualRecord,
): Promise<void> {
  await jsonFile(join(post.folder, RECORD_FILE)).write(record)
  post.record = record
}
