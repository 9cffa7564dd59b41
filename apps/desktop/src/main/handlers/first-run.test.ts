import { addChannel } from '@vellora/online-service/domain/channels.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { type TestPerson, testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test } from 'vitest'
import { onlineFirstRun } from '../../home/first-run-source.ts'
import { FIRST_RUN_CHANNELS } from '../../home/window-calls.ts'
import { signedInAt, startTestService } from '../../session/fixtures/test-service.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { type FirstRunDeps, firstRunHandlers } from './first-run.ts'

const { makePage, channels, connectChannel, makePipeline, getAiApp } = FIRST_RUN_CHANNELS

test("a Page is made in this Computer's zone, or in UTC when that is a fixed offset", async () => {
  const online = await testService()
  const ana = online.join('ana')
  for (const zone of ['Asia/Jerusalem', 'Etc/GMT+3']) {
    const { ask } = firstRun(online.address, ana, { timeZone: () => zone })
    expect(await ask(makePage, { name: ' Bakery ', colour: '#0B6B5F' })).toMatchObject({
      value: { name: 'Bakery', colour: '#0b6b5f', access: 'manager' },
    })
  }
  const zones = online.service.store.list(pages, {}, 'rowid').map(({ timeZone }) => timeZone)
  expect(zones).toEqual(['Asia/Jerusalem', 'UTC'])
})

test('the first Pipeline takes the Channels that are connected', async () => {
  const online = await testService()
  const ana = online.join('ana')
  const pageId = await online.makePage(ana, 'Bakery')
  const { ask, opened } = firstRun(online.address, ana, { loopback: online.address })
  addChannel(online.service, { pageId, platform: 'tiktok', name: 'old', state: 'login_expired' })

  await ask(connectChannel, pageId, 'x')
  await online.ask('POST', opened[0] ?? '', { form: { name: '@bakery' } })
  const listed = await ask(channels, pageId)
  expect(listed).toMatchObject({ value: [{ connected: false }, { name: 'bakery', connected: true }] })

  expect(await ask(makePipeline, pageId, { goal: ' daily bread, warm ' })).toMatchObject({
    value: { name: 'Daily bread', goal: 'daily bread, warm' },
  })
  const [made] = online.service.store.list(pipelines, {})
  expect(made?.channelIds).toEqual([listed.ok && listed.value[1]?.id])
})

test.each([
  ['http://platform.example/login', 'an address that Vellora does not open'],
  ['http://127.0.0.1:1/login', 'an address that Vellora does not open'],
  ['file:///etc/passwd', 'an address that Vellora does not open'],
  ['', 'the way to log in to YouTube this version of Vellora cannot read'],
])('the login address "%s" is not opened', async (authorizationUrl, words) => {
  const { address } = await startTestService(() => ({ status: 201, json: { authorizationUrl } }))
  const { ask, opened } = firstRun(address, { token: 'abc' }, { loopback: address })
  expect(await ask(connectChannel, 'page', 'youtube')).toMatchObject({
    message: expect.stringContaining(words),
    retryable: false,
  })
  expect(opened).toEqual([])
})

test.each([
  [makePage, [], 'Give the Page a name.'],
  [makePage, [{ name: 'Bakery', colour: 'red' }], 'Pick one of the colours.'],
  [channels, ['../users'], "That is not a Page of Vellora's."],
  [connectChannel, ['page', '../logo'], 'Vellora cannot connect that platform yet.'],
  [connectChannel, ['page', 'youtube'], 'so it cannot connect YouTube.'],
  [makePipeline, ['page', { goal: '  ' }], 'Say what the Page should post.'],
  [makePipeline, ['page', { goal: 'a'.repeat(501) }], 'That goal is too long.'],
  [getAiApp, ['constructor'], 'That is not an AI Account.'],
])('%s refuses %j', async (channel, args, words) => {
  const { ask } = firstRun('', { token: '' }, { source: undefined })
  expect(await ask<unknown>(channel, ...args)).toMatchObject({ message: expect.stringContaining(words) })
})

function firstRun(address: string, { token }: Pick<TestPerson, 'token'>, deps: Partial<FirstRunDeps>) {
  const opened: string[] = []
  const handlers = firstRunHandlers({
    keeper: { read: async () => undefined, keep: async () => {} },
    source: onlineFirstRun(signedInAt(address, token)),
    openExternal: async opening => void opened.push(opening),
    timeZone: () => 'UTC',
    ...deps,
  })
  return { ask: askHandlers(handlers), opened }
}
