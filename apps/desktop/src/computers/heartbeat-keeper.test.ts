import type { ToolAccount, ToolAccountStatus } from '@vellora/records/accounts/tool-accounts.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testSession } from '../session/fixtures/test-session.ts'
import { accountsReport } from './accounts-report.ts'
import { createHeartbeatKeeper } from './heartbeat-keeper.ts'

const defaults = { read: async () => undefined }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function beating() {
  const session = testSession()
  const detect = vi.fn(async () => ({ state: 'could_not_check', reason: 'It said: /home/ann' }) as const)
  const send = vi.fn()
  const warn = vi.fn()
  const keeper = createHeartbeatKeeper({
    session,
    send,
    logger: { warn },
    appVersion: '1.0.0',
    graphicsCard: () => ({ vendor: 'nvidia', memoryGb: 12 }),
    vulkan: async () => false,
    language: () => 'he',
    accounts: accountsReport({ detect, defaults }),
  })
  keeper.start()
  return { session, detect, send, warn, keeper }
}

test('it beats every minute while somebody is signed in, and asks the AI tools only every fifth', async () => {
  const { session, detect, send, keeper } = beating()
  await Promise.all([keeper.beatNow(), keeper.beatNow()])
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS)
  expect([send.mock.calls.length, detect.mock.calls.length]).toEqual([6, 4])
  expect(send.mock.lastCall?.[0]).toMatchObject({ language: 'he', vulkan: false, graphicsCard: 'nvidia:12' })
  expect(JSON.stringify(send.mock.lastCall)).not.toContain('/home/ann')

  session.signOut()
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS)
  expect(send).toHaveBeenCalledTimes(6)
  session.signIn()
  keeper.stop()
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS)
  expect([send.mock.calls.length, vi.getTimerCount()]).toEqual([7, 0])
})

test('beats go on through a failure, which is logged once', async () => {
  const { send, warn } = beating()
  send.mockRejectedValue(new Error('offline'))
  await vi.advanceTimersByTimeAsync(3 * MINUTE_MS)
  expect([send.mock.calls.length, warn.mock.calls.length]).toEqual([4, 1])
})

test('only Tool Accounts with something to say are reported', async () => {
  const keyExpiresAt = '2030-01-01T00:00:00.000Z'
  const statuses: Partial<Record<ToolAccount, ToolAccountStatus>> = {
    higgsfield: { state: 'signed_out' },
    fal: { state: 'signed_out' },
    runway: { state: 'sign_in_ended' },
    canva: { state: 'closed' },
    heygen: { state: 'connected', keyExpiresAt, plan: 'Pro' },
  }
  const report = accountsReport({
    defaults,
    detect: async () => ({ state: 'signed_out' }),
    lookAtTool: async tool => statuses[tool] ?? Promise.reject(new Error('The store is locked.')),
  })
  expect((await report()).tools).toEqual([
    { tool: 'higgsfield', state: 'signed_out' },
    { tool: 'runway', state: 'sign_in_ended' },
    { tool: 'heygen', state: 'connected', keyExpiresAt },
  ])
})

test('a credential store that waits for its password is asked once, and holds up no beat', async () => {
  const unlocked = Promise.withResolvers<ToolAccountStatus>()
  const lookAtTool = vi.fn((tool: ToolAccount) =>
    tool === 'higgsfield' ? unlocked.promise : Promise.resolve({ state: 'connected' } as const),
  )
  const report = accountsReport({ defaults, detect: async () => ({ state: 'signed_out' }), lookAtTool })
  const toolsOf = async () => {
    const [{ tools }] = await Promise.all([report(), vi.advanceTimersByTimeAsync(MINUTE_MS)])
    return tools.map(({ tool }) => tool)
  }
  expect(await toolsOf()).not.toContain('higgsfield')
  expect(await toolsOf()).toContain('elevenlabs')
  expect(lookAtTool.mock.calls.filter(([tool]) => tool === 'higgsfield')).toHaveLength(1)
  unlocked.resolve({ state: 'connected' })
  expect(await toolsOf()).toContain('higgsfield')
})
