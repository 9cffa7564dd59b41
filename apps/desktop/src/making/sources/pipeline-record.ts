import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { isFileLocked } from '../../base/error-code.ts'
import { type JsonFile, jsonFile } from '../../files/json-file.ts'

/** How long a record that another program holds, a virus scanner perhaps, is waited for. */
const HELD_WAITS_MS = [20, 100, 400]

/**
 * What this Computer remembers of a Pipeline's Posts. Its reading throws while the file cannot be read: taken for an
 * empty one, it would be written over.
 */
export function pipelineRecord(folder: string, pageId: string, pipelineId: string): JsonFile {
  const file = jsonFile(join(folder, pageId, `${pipelineId}.json`))

  async function read(): Promise<unknown> {
    for (const waitMs of HELD_WAITS_MS) {
      try {
        return await file.read()
      } catch (error) {
        if (!isFileLocked(error)) throw error
        await sleep(waitMs)
      }
    }
    return file.read()
  }

  return { read, write: file.write }
}
