import { expect, test } from 'vitest'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { killRealProcesses } from '../torture/real-kills.ts'

test.skipIf(NO_PROCESS_LIST)(
  'a Post outlives kills of the making process and of the main process, and none of their programs does',
  async () => {
    const harm: string[] = []
    const figures = await killRealProcesses({ rounds: 1, seed: 0, log: line => harm.push(line) })
    expect(harm).toEqual([])
    expect(figures.makingKills).toBeGreaterThan(0)
  },
)
