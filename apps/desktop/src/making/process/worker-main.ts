/** What a making process does. */
import { yieldToTheWindow } from '../../programs/process-priority.ts'
import { parentPort } from '../../runtime/processes.ts'
import { runMakingJob } from './making-job.ts'
import { serveWorker } from './worker.ts'

const port = parentPort()
yieldToTheWindow()
serveWorker(port, runMakingJob)
