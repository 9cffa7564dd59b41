import { execFile, execFileSync } from 'node:child_process'
import { promisify } from 'node:util'

export type ListedProcess = {
  readonly pid: number
  readonly parent: number
  /** The command, then the environment. */
  readonly line: string
}

const PS_ARGUMENTS = ['axeww', '-o', 'pid=,ppid=,state=,command=']
const PS_OPTIONS = { maxBuffer: 1e9, encoding: 'utf8' } as const

/** The machine's processes, without those that have ended and only wait to be asked how. */
export function runningProcesses(): readonly ListedProcess[] {
  return readList(execFileSync('ps', PS_ARGUMENTS, PS_OPTIONS))
}

/** The same for whoever asks again and again: on a busy machine the other would hold this process up. */
export async function listProcesses(): Promise<readonly ListedProcess[]> {
  return readList((await promisify(execFile)('ps', PS_ARGUMENTS, PS_OPTIONS)).stdout)
}

export function descendantsOf(pid: number | undefined, all: readonly ListedProcess[]): ListedProcess[] {
  const children = all.filter(({ parent }) => parent === pid)
  return children.flatMap(child => [child, ...descendantsOf(child.pid, all)])
}

function readList(listed: string): readonly ListedProcess[] {
  return [...listed.matchAll(/^ *(\d+) +(\d+) +[^Z\s]\S* +(.*)$/gm)].map(([, pid, parent, line = '']) => ({
    pid: Number(pid),
    parent: Number(parent),
    line,
  }))
}
