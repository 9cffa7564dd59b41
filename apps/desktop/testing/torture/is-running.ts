import { spawnSync } from 'node:child_process'

/** Whether a process still does something. One that nobody has asked about since its end does not. */
export function isRunning(pid: number): boolean {
  if (process.platform === 'win32') return isThere(pid)
  const state = spawnSync('ps', ['-o', 'state=', '-p', String(pid)])
    .stdout.toString()
    .trim()
  return state !== '' && !state.startsWith('Z')
}

function isThere(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}
