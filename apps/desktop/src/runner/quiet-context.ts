import { join } from 'node:path'
import type { StepContext } from './run-types.ts'

const keepNothing = async () => {}

/** The context of an AI step that runs outside any Post: it has no past, and nothing it records is kept. */
export function quietContext(folder: string, signal: AbortSignal): StepContext {
  return {
    postFolder: folder,
    inputs: [],
    output: join(folder, 'answer.json'),
    signal,
    earlierJobs: [],
    spentBefore: {},
    fixes: [],
    recordJob: keepNothing,
    recordOrdering: keepNothing,
    clearOrdering: keepNothing,
    recordGrok: keepNothing,
    recordNote: keepNothing,
    recordAssets: keepNothing,
    recordSize: keepNothing,
    recordAiUse: keepNothing,
    reportProgress() {},
  }
}
