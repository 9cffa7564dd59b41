/*
 * Starts a named Vellora that keeps running, and sends scripts to it through a socket in
 * `dist/driven`. `start` forks a detached keeper and waits for its word; any other command is
 * itself the script, read from standard input when none is given.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, openSync, readFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { json, text } from 'node:stream/consumers'
import { fieldsOf } from '@vellora/records/core/parsed.ts'

const [name = '', command, options = '{}'] = process.argv.slice(2)
const desktop = join(import.meta.dirname, '../apps/desktop')
// Whoever reaches the socket runs code as this account.
const folder = join(desktop, 'dist/driven')
mkdirSync(folder, { recursive: true, mode: 0o700 })
/**
 * Encoding keeps the name to a single file: `a/b` becomes `a%2Fb`.
 */
const socket = join(folder, encodeURIComponent(name))
const log = `${socket}.log`

if (command === 'start') await start()
else if (!(await send(command ?? (await text(process.stdin))))) {
  console.error(`No Vellora runs as "${name}". Start one: script/drive ${name} start`)
  process.exitCode = 1
}

async function start(): Promise<void> {
  await send('end')
  // Drops the failure that the answer to `end` may have set.
  process.exitCode = 0
  const output = openSync(log, 'w')
  const keeper = fork(join(desktop, 'testing/journeys/launcher/keep-running.ts'), [socket, options], {
    detached: true,
    stdio: ['ignore', output, output, 'ipc'],
  })
  // Whichever comes first: a message, or the exit code of a keeper that gave up.
  const [said] = await Promise.race([once(keeper, 'message'), once(keeper, 'exit')])
  if (said === 'up') console.log(`Vellora runs as "${name}" (process ${keeper.pid}). Its output: ${log}`)
  else console.error(readFileSync(log, 'utf8'))
  // The open channel to the keeper would otherwise hold this process.
  process.exit(said === 'up' ? 0 : 1)
}

/** False when nobody listens. */
async function send(script: string): Promise<boolean> {
  // Ending our side marks the end of the script. A refused connection and an answer that is not
  // JSON both count as nobody.
  const answer = await json(connect(socket).end(script)).catch(() => undefined)
  if (answer === undefined) return false
  const { output, failed } = fieldsOf(answer)
  if (output) console.log(output)
  if (failed) process.exitCode = 1
  return true
}
