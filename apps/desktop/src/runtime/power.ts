import { type ChildProcess, spawn } from 'node:child_process'
import { t } from '@vellora/records/core/words.ts'
import type { OperatingSystem, PowerCalls } from './runtime.ts'

const LAST_WORDS = 600

/** Windows has a call for it, `keepSystemAwake`; the others a program that keeps the computer awake while it runs. */
export function createPower(
  platform: OperatingSystem,
  keepSystemAwake?: (isWanted: boolean) => void,
): PowerCalls {
  return keepSystemAwake ? powerByCall(keepSystemAwake) : powerByProgram(platform)
}

function powerByCall(keepSystemAwake: (isWanted: boolean) => void): PowerCalls {
  const held = new Set<number>()
  let last = 0
  return {
    start() {
      keepSystemAwake(true)
      held.add(++last)
      return last
    },
    stop(id) {
      if (held.delete(id) && held.size === 0) keepSystemAwake(false)
    },
  }
}

function powerByProgram(platform: OperatingSystem): PowerCalls {
  const keepers = new Map<number, ChildProcess>()
  let last = 0
  return {
    start(_kind, onFailure) {
      const id = ++last
      const [program = '', ...args] = keeperOf(platform)
      // Its input ends when we stop it, and when we are gone.
      const keeper = spawn(program, [...args, 'cat'], { stdio: ['pipe', 'ignore', 'pipe'] })
      let said = ''
      keeper.stderr.setEncoding('utf8').on('data', words => {
        said = (said + words).slice(-LAST_WORDS)
      })
      keeper.stdin.on('error', () => {})
      keeper.on('error', onFailure)
      keeper.on('close', code => {
        if (keepers.delete(id) && keeper.pid) {
          onFailure(new Error(said.trim() || `${program} ended with ${code}.`))
        }
      })
      keepers.set(id, keeper)
      return id
    },
    stop(id) {
      keepers.get(id)?.stdin?.end()
      keepers.delete(id)
    },
  }
}

function keeperOf(platform: OperatingSystem): readonly string[] {
  return platform === 'darwin'
    ? ['caffeinate', '-i']
    : ['systemd-inhibit', '--what=idle:sleep', '--who=Vellora', `--why=${t('Posts are being made')}`]
}
