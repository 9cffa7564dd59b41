/** What a process and all that it started take from the machine. Linux only. */
import { readdirSync, readFileSync } from 'node:fs'

/** A tick of the kernel's count of processor time. */
const TICK_MS = 10

/** Each shared page is counted by its share. */
export function memoryOfTree(pid: number): number {
  const kib = membersOf(pid).map(member =>
    Number(/^Pss:\s+(\d+)/m.exec(readOrNothing(`/proc/${member}/smaps_rollup`))?.[1] ?? 0),
  )
  return kib.reduce((sum, one) => sum + one, 0) / 1024
}

export function processorMsOfTree(pid: number): number {
  const ticks = membersOf(pid).map(member => {
    const [user, system] = statOf(member).slice(11, 13)
    return Number(user ?? 0) + Number(system ?? 0)
  })
  return ticks.reduce((sum, one) => sum + one, 0) * TICK_MS
}

function membersOf(pid: number): readonly number[] {
  const pids = readdirSync('/proc').filter(name => /^\d+$/.test(name))
  const parents = new Map(pids.map(name => [Number(name), Number(statOf(Number(name))[1] ?? 0)]))
  const isOfTree = (candidate: number): boolean =>
    candidate === pid || (candidate > 1 && isOfTree(parents.get(candidate) ?? 0))
  return [...parents.keys()].filter(isOfTree)
}

/** The fields after the program's name, from the state on. */
function statOf(pid: number): readonly string[] {
  return /\) (.*)/.exec(readOrNothing(`/proc/${pid}/stat`))?.[1]?.split(' ') ?? []
}

function readOrNothing(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}
