/** Loaded into a making process: notes from when until when each program ran that it started. */
import { ChildProcess } from 'node:child_process'
import { subscribe } from 'node:diagnostics_channel'
import { appendFileSync } from 'node:fs'
import { fieldsOf } from '@vellora/records/core/parsed.ts'

const file = process.env.BENCH_PROGRAMS_FILE
// The programs themselves are not to load this.
delete process.env.NODE_OPTIONS

subscribe('child_process', message => {
  const child = fieldsOf(message).process
  const from = Date.now()
  if (file && child instanceof ChildProcess)
    child.once('exit', () => appendFileSync(file, `${from} ${Date.now()}\n`))
})
