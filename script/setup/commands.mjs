import { spawn, spawnSync } from 'node:child_process'
import { accessSync, constants, statSync } from 'node:fs'
import { delimiter, join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'

// Node.js 18 has no import.meta.dirname.
export const ROOT = resolve(fileURLToPath(import.meta.url), '../../..')
export const IS_WINDOWS = process.platform === 'win32'

/** The open file by which script/with-node lets one start install at a time; on Windows there is none. */
export const SETUP_LOCK = Number(process.env.VELLORA_SETUP_LOCK) || undefined
delete process.env.VELLORA_SETUP_LOCK

export function say(words) {
  console.error(words)
}

export function fail(words) {
  say(words)
  process.exit(1)
}

/** Whether one of these programs is on the search path. A whole path counts too. */
export function hasProgram(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.some(name => isProgram(name) || folders.some(folder => isProgram(join(folder, name))))
}

function isProgram(path) {
  const file = IS_WINDOWS && !path.toLowerCase().endsWith('.exe') ? `${path}.exe` : path
  try {
    accessSync(file, constants.X_OK)
    return statSync(file).isFile()
  } catch {
    return false
  }
}

/**
 * Runs a command to its end, and says whether it went well. Its output goes to our error output; with `onLine` only
 * its errors count, and go to that. What stops us stops the command first, so that nothing goes on over the prompt:
 * `stopWith` in place of the signal that we got.
 */
export async function run(program, args, { env = {}, stopWith, onLine } = {}) {
  // An orphan keeps the lock: the next start waits for its end.
  const output = onLine ? ['ignore', 'pipe'] : [2, 2]
  const stdio = ['inherit', ...output, ...(SETUP_LOCK ? [SETUP_LOCK] : [])]
  const command = spawn(program, args, { cwd: ROOT, stdio, env: { ...process.env, ...env } })
  if (onLine) createInterface({ input: command.stderr }).on('line', onLine)
  let isStopped = false
  const stop = signal => {
    isStopped = true
    command.kill(stopWith ?? signal)
  }
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP']
  for (const signal of signals) process.on(signal, stop)
  const status = await new Promise(resolve => command.on('error', resolve).on('close', resolve))
  for (const signal of signals) process.off(signal, stop)
  if (isStopped) say('')
  if (isStopped || status === 130) process.exit(130)
  return status === 0
}

/** Shows how far something is, on a line that reads well in a log too. */
export function progressLine() {
  let tenths = 0
  return share => {
    while (tenths < Math.min(10, Math.floor(share * 10)))
      process.stderr.write(` ${++tenths}0%${tenths === 10 ? '\n' : ''}`)
  }
}

/** Runs a command whose output matters only when it fails: then its last lines are returned. */
export function runQuietly(program, args) {
  const options = { cwd: ROOT, encoding: 'utf8', stdio: ['inherit', 'pipe', 'pipe'], maxBuffer: 1e9 }
  const { status, stdout, stderr, error } = spawnSync(program, args, options)
  if (status === 0) return undefined
  const lines = `${stdout ?? ''}${stderr ?? ''}${error ? error.message : ''}`.trim().split('\n')
  return lines.slice(-5).join('\n')
}

/** So that no mark of finished work outlives a power cut that its files don't. */
export function flushToDisk() {
  if (!IS_WINDOWS) spawnSync('sync')
}
