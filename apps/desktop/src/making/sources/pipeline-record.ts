import { join } from 'node:path'
import { type JsonFile, jsonFile } from '../../files/json-file.ts'
import { whenUnlocked } from '../../files/when-unlocked.ts'

const LOCKED_WAITS_MS = [20, 100, 400]

/**
 * What this Computer remembers of a Pipeline's Posts. Its reading throws while the file cannot be read: taken for an
 * empty one, it would be written over.
 */
export function pipelineRecord(folder: string, pageId: string, pipelineId: string): JsonFile {
  const file = jsonFile(join(folder, pageId, `${pipelineId}.json`))

  return { read: () => whenUnlocked(file.read, LOCKED_WAITS_MS), write: file.write }
}
