import { spawnSync } from 'node:child_process'
import { accessSync, constants, statSync } from 'node:fs'
import { delimiter, join, resolve } from 'node:path'

export const ROOT = resolve(import.meta.dirname ?? new URL('.', import.meta.url).pathname, '../..')
export const IS_WINDOWS = process.platform === 'win32'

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

/** Runs a command to its end, with its output on our error output, and says whether it went well. */
export function run(program, args, { env = {}, input = 'inherit' } = {}) {
  const { status } = spawnSync(program, args, {
    cwd: ROOT,
    stdio: [input, 2, 2],
    env: { ...process.env, ...env },
  })
  return status === 0
}

/** Runs a command whose output matters only when it fails: then its last lines are returned. */
export function runQuietly(program, args) {
  const options = { cwd: ROOT, encoding: 'utf8', stdio: ['inherit', 'pipe', 'pipe'], maxBuffer: 1e9 }
  const { status, stdout, stderr, error } = spawnSync(program, args, options)
  if (status === 0) return undefined
  const lines = `${stdout ?? ''}${stderr ?? ''}${error ? error.message : ''}`.trim().split('\n')
  return lines.slice(-5).join('\n')
}
