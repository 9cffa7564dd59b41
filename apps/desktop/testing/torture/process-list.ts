import { execFileSync } from 'node:child_process'

export type ListedProcess = {
  readonly pid: number
  readonly parent: number
  /** The command, then the environment. */
  readonly line: string
}

/** The machine's processes, without those that have ended and only wait to be asked how. */
export function runningProcesses(): readonly ListedProcess[] {
  const listed = execFileSync('ps', ['axeww', '-o', 'pid=,ppid=,state=,command='], { maxBuffer: 1e9 })
  return [...listed.toString().matchAll(/^ *(\d+) +(\d+) +[^Z\s]\S* +(.*)$/gm)].map(
    ([, pid, parent, line = '']) => ({ pid: Number(pid), parent: Number(parent), line }),
  )
}

export function descendantsOf(pid: number | undefined, all: readonly ListedProcess[]): ListedProcess[] {
  const children = all.filter(({ parent }) => parent === pid)
  return children.flatMap(child => [child, ...descendantsOf(child.pid, all)])
}
