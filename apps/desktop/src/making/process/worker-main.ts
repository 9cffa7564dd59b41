/** What a making process does. */
import { HEBREW } from '@vellora/hebrew/he.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { yieldToTheWindow } from '../../programs/process-priority.ts'
import { parentPort } from '../../runtime/processes.ts'
import { runMakingJob } from './making-job.ts'
import { serveWorker } from './worker.ts'

// The Checks write what they find in Hebrew too, for the Members who read that.
addWords('he', HEBREW)
const port = parentPort()
yieldToTheWindow()
serveWorker(port, runMakingJob)
