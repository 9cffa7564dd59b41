import { spawnSync } from 'node:child_process'

/** Whether a process still does something. One that nobody has asked about since its end does not. */
export function isRunning(pid: number): boolean {
  const state = spawnSync('ps', ['-o', 'state=', '-p', String(pid)])
    .stdout.toString()
    .trim()
  return state !== '' && !state.startsWith('Z')
}
