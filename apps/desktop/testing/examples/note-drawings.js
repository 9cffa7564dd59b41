// Runs first in every Node program of a making, and notes what each drawing of a video is given. Node takes longer to
// start where it has to read TypeScript.
import { appendFileSync, readFileSync } from 'node:fs'
import { isMainThread } from 'node:worker_threads'

const FLAG = '--props='

const props = process.argv.find(argument => argument.startsWith(FLAG))
const { VELLORA_TEST_DRAWINGS: notes } = process.env
if (props && notes && isMainThread)
  appendFileSync(notes, `${readFileSync(props.slice(FLAG.length), 'utf8')}\n`)
