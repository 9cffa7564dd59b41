import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import type { AiAccountStatus } from '@vellora/records/accounts/ai-account-status.ts'
import type { ToolAccountStatus } from '@vellora/records/accounts/tool-accounts.ts'
import { expect, test, vi } from 'vitest'
import { askHandlers } from '../main/fixtures/ask-handlers.ts'
import { computersHandlers } from '../main/handlers/computers.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { accountsReport } from './accounts-report.ts'
import { onlineComputers } from './computers-source.ts'
import { COMPUTERS_CHANNELS } from './window-calls.ts'

async function pageWithComputer() {
  const online = await testService()
  const ana = online.join('ana')
  const pageId = await online.makePage(ana, 'Bakery')
  const source = onlineComputers(signedInAt(online.address, ana.token))
  async function beat(status: AiAccountStatus, heygen: ToolAccountStatus = { state: 'signed_out' }) {
    const accounts = accountsReport({
      detect: async () => status,
      defaults: { read: async () => undefined },
      lookAtTool: async tool => (tool === 'heygen' ? heygen : { state: 'signed_out' }),
    })
    await source.heartbeat({ appVersion: '1.2.3', ...(await accounts()) })
  }
  return { online, pageId, source, beat }
}

test("the Page's Members see what a Computer reported, without whose sign-in it is", async () => {
  const { pageId, source, beat } = await pageWithComputer()
  expect(await source.read(pageId)).toMatchObject([
    { lastSeenAt: null, accounts: null, making: true, isThis: true },
  ])
  await beat({ state: 'connected', signedInAs: 'ana@home.example', plan: 'Pro' })
  const [computer] = await source.read(pageId)
  expect(computer).toMatchObject({ appVersion: '1.2.3', lastSeenAt: expect.any(String) })
  expect(computer?.accounts?.ai[0]).toEqual({
    account: 'claude',
    state: 'connected',
    default: true,
    model: 'opus',
    effort: 'high',
  })
  await expect(source.heartbeat({ appVersion: '', ai: [], tools: [] })).rejects.toMatchObject({
    detail: expect.stringContaining("answered 400 to this computer's heartbeat (`appVersion`"),
  })
})

test('an AI Account that loses its sign-in is told once, and settled when it is back', async () => {
  const { online, beat } = await pageWithComputer()
  const notified = () => online.service.store.list(notifications, { event: 'ai_account_signed_out' })
  for (const state of ['signed_out', 'connected', 'signed_out', 'signed_out'] as const) await beat({ state })
  expect(notified()).toMatchObject([{ settled: false }])
  await beat({ state: 'connected' })
  expect(notified()).toMatchObject([{ settled: true }])
})

test('a HeyGen key that is about to end is told of once, with the days left, and settled by a new key', async () => {
  const { online, beat } = await pageWithComputer()
  const notified = () => online.service.store.list(notifications, { event: 'tool_account_sign_in_expired' })
  const keyFor = (days: number) =>
    beat(
      { state: 'connected' },
      {
        state: 'connected',
        keyExpiresAt: new Date(online.service.now() + days * 86_400_000 - 1000).toISOString(),
      },
    )
  await keyFor(8)
  expect(notified()).toEqual([])
  await keyFor(7)
  await keyFor(1)
  await beat({ state: 'connected' }, { state: 'sign_in_ended' })
  expect(notified()).toMatchObject([{ settled: false, detail: expect.stringContaining('expires tomorrow') }])
  await keyFor(90)
  expect(notified()).toMatchObject([{ settled: true }])
})

test('the window switches making off and on, and Home reads again each time', async () => {
  const { pageId, source } = await pageWithComputer()
  const homeReads = vi.fn(() => Promise.reject(new Error('No harm done.')))
  const ask = askHandlers(computersHandlers(source, homeReads))
  for (const making of [false, false, true]) {
    expect(await ask(COMPUTERS_CHANNELS.setMaking, pageId, making)).toEqual({ ok: true, value: making })
    expect(await ask(COMPUTERS_CHANNELS.read, pageId)).toMatchObject({ value: [{ making }] })
  }
  expect(await ask(COMPUTERS_CHANNELS.setMaking, pageId, 'on')).toMatchObject({
    message: 'That is not on or off.',
  })
  expect(await ask(COMPUTERS_CHANNELS.read, '../x')).toMatchObject({
    message: "That is not a Page of Vellora's.",
  })
  expect(await ask(COMPUTERS_CHANNELS.read, 'gone')).toMatchObject({
    message: 'That Page is not there any more.',
  })
  expect(homeReads).toHaveBeenCalledTimes(3)
})
