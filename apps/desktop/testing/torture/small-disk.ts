import { execFileSync } from 'node:child_process'
import { appendFileSync, rmSync, statfsSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** A way to have a process find no room for its files. */
export type SmallDisk = {
  /** Leaves so many bytes. */
  readonly fill: (pid: number | undefined, room?: number) => void
  readonly free: (pid: number | undefined) => void
  readonly remove: () => void
}

/** Room for all uploads that a full disk cuts off: the service keeps them for a while. */
const DISK_MIB = 256

/** A disk of its own for a folder where that is allowed, else a limit on the size of a process's files. */
export function smallDisk(folder: string): SmallDisk {
  try {
    execFileSync('mount', ['-t', 'tmpfs', '-o', `size=${DISK_MIB}m`, 'tmpfs', folder], { stdio: 'ignore' })
  } catch {
    return limitedFiles()
  }
  const filler = join(folder, 'filler')
  return {
    fill(_, room = 0) {
      const { bavail, bsize } = statfsSync(folder)
      try {
        writeFileSync(filler, Buffer.alloc(Math.max(0, bavail * bsize - room)))
        // A little more is free than the system says.
        while (room === 0) appendFileSync(filler, Buffer.alloc(bsize))
      } catch {
        // Somebody else took the last of it.
      }
    },
    free: () => rmSync(filler, { force: true }),
    remove: () => void execFileSync('umount', ['-l', folder]),
  }
}

let isReplaced = false

function limitedFiles(): SmallDisk {
  if (!isReplaced)
    console.warn('No small disk can be mounted here: files that may not grow stand for a full one.')
  isReplaced = true
  return {
    fill: pid => limitFiles(pid, '0'),
    free: pid => limitFiles(pid, 'unlimited'),
    remove: () => {},
  }
}

export function limitFiles(pid: number | undefined, most: string): void {
  try {
    execFileSync('prlimit', ['--pid', String(pid), `--fsize=${most}:unlimited`], { stdio: 'ignore' })
  } catch {
    // The process has ended.
  }
}
