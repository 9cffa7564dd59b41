import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { api } from '../../bridge/api.ts'
import { runtimeRecord } from '../fixtures/runtime-record.ts'
import { startVellora } from '../start.ts'

// These walk the real wiring and the real bridge, so a new family is covered without a test of its own.

const folder = mkdtempSync(join(tmpdir(), 'vellora-wiring-'))
const { runtime, answers, done } = runtimeRecord({
  folder,
  arguments: ['--hidden', `--user-data-dir=${join(folder, 'data')}`],
})

beforeAll(async () => {
  await startVellora(runtime)
  expect(done.filter(line => line.startsWith('error'))).toEqual([])
})
afterAll(async () => {
  runtime.application.quit()
  await vi.waitFor(() => expect(done).toContain('quit'))
  rmSync(folder, { recursive: true, maxRetries: 3 })
})

test('every registered channel refuses a foreign sender', async () => {
  expect(answers.size).toBeGreaterThan(0)
  for (const [channel, answer] of answers) {
    await expect(async () => answer({ frameAddress: 'https://elsewhere.example/' }), channel).rejects.toThrow(
      "Only Vellora's own window may ask this.",
    )
  }
})

test('every call of the bridge has a handler', () => {
  const asked: string[] = []
  const bridge = api({
    platform: 'linux',
    pageArguments: [],
    invoke: async channel => void asked.push(channel),
    listen: () => () => {},
    pathOfFile: () => '',
    expose: () => {},
  })
  callEveryFunction(bridge)
  expect(asked).toContain('session:state')
  expect(asked.filter(channel => !answers.has(channel))).toEqual([])
})

function callEveryFunction(member: unknown): void {
  if (typeof member === 'function') member()
  else if (typeof member === 'object' && member !== null) Object.values(member).forEach(callEveryFunction)
}
