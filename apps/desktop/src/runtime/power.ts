import { type ChildProcess, spawn } from 'node:child_process'
import { t } from '@vellora/records/core/words.ts'
import type { OperatingSystem, PowerCalls } from './runtime.ts'

/** Where the system has no such program, the computer may sleep. */
export function createPower(platform: OperatingSystem): PowerCalls {
  const keepers = new Map<number, ChildProcess>()
  let last = 0
  return {
    start() {
      const id = ++last
      const [program, ...args] = keeperOf(platform) ?? []
      if (!program) return id
      // Its input ends when we stop it, and when we are gone.
      const keeper = spawn(program, [...args, 'cat'], { stdio: ['pipe', 'ignore', 'ignore'] })
      keeper.on('error', () => {})
      keeper.stdin.on('error', () => {})
      keepers.set(id, keeper)
      return id
    },
    stop(id) {
      keepers.get(id)?.stdin?.end()
      keepers.delete(id)
    },
  }
}

/** A program that keeps the computer awake while the command given to it runs. */
function keeperOf(platform: OperatingSystem): readonly string[] | undefined {
  const keepers: Partial<Record<OperatingSystem, readonly string[]>> = {
    linux: ['systemd-inhibit', '--what=idle:sleep', '--who=Vellora', `--why=${t('Posts are being made')}`],
    darwin: ['caffeinate', '-i'],
  }
  return keepers[platform]
}
