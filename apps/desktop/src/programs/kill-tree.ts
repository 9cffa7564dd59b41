import { type ChildProcess, spawn } from 'node:child_process'
import { join } from 'node:path'

/** Ends a started process and all it started, without waiting. It has to lead a group of its own. */
export function killTree(child: ChildProcess): void {
  const { pid } = child
  if (pid === undefined) return
  if (process.platform === 'win32') {
    killWindowsTree(child, pid)
    return
  }
  try {
    process.kill(-pid, 'SIGKILL')
  } catch {
    child.kill('SIGKILL')
  }
}

function killWindowsTree(child: ChildProcess, pid: number): void {
  const taskkill = join(process.env.SystemRoot || 'C:\\Windows', 'System32', 'taskkill.exe')
  spawn(taskkill, ['/T', '/F', '/PID', String(pid)], { windowsHide: true, stdio: 'ignore' })
    .on('error', () => child.kill())
    .on('exit', code => {
      if (code !== 0) child.kill()
    })
}
