import { execFileSync } from 'node:child_process'
import { rmSync, statfsSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** A way to have a process find no room for its files. */
export type SmallDisk = {
  readonly fill: (pid: number) => void
  readonly free: (pid: number) => void
  readonly remove: () => void
}

const DISK_MIB = 64

/** A disk of its own for a folder where that is allowed, else a limit on the size of a process's files. */
export function smallDisk(folder: string): SmallDisk {
  try {
    execFileSync('mount', ['-t', 'tmpfs', '-o', `size=${DISK_MIB}m`, 'tmpfs', folder], { stdio: 'ignore' })
  } catch {
    return limitedFiles()
  }
  const filler = join(folder, 'filler')
  return {
    fill() {
      const { bavail, bsize } = statfsSync(folder)
      try {
        writeFileSync(filler, Buffer.alloc(bavail * bsize))
      } catch {
        // The making took the last of it.
      }
    },
    free: () => rmSync(filler, { force: true }),
    remove: () => void execFileSync('umount', ['-l', folder]),
  }
}

function limitedFiles(): SmallDisk {
  const limit = (pid: number, most: string) => {
    try {
      execFileSync('prlimit', ['--pid', String(pid), `--fsize=${most}:unlimited`], { stdio: 'ignore' })
    } catch {
      // The process has ended.
    }
  }
  return { fill: pid => limit(pid, '0'), free: pid => limit(pid, 'unlimited'), remove: () => {} }
}
