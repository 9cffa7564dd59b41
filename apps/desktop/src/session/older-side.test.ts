import { OLDER_SIDE_TEXTS, ONLINE_VERSION, VERSION_HEADER } from '@vellora/records/core/online-version.ts'
import { sideToUpdate } from '@vellora/records/people/session-state.ts'
import { expect, onTestFinished, test } from 'vitest'
import { startTestService } from './fixtures/test-service.ts'
import { SIGNED_IN } from './fixtures/test-session.ts'
import { onlineAsker } from './online-asker.ts'
import { onlineService } from './online-service.ts'
import { createSessionKeeper } from './session-keeper.ts'

test('while the online service says another number, or none, nothing is begun, and reading goes on', async () => {
  const { user, computer } = SIGNED_IN
  let says: Readonly<Record<string, string>> = { [VERSION_HEADER]: `${ONLINE_VERSION}` }
  const { address: baseUrl, calls } = await startTestService(({ route }, response) => {
    const isAway = route === 'GET /away'
    response.writeHead(isAway ? 502 : 200, says).end(isAway ? 'Busy' : JSON.stringify({ user, computer }))
    return undefined
  })
  const vault = { get: async () => 't1', set: async () => {}, delete: async () => {} }
  const session = createSessionKeeper({ baseUrl, vault, computerName: 'Desk' })
  onTestFinished(session.stop)
  await session.start()
  const older = () => sideToUpdate(session.state())
  const { heardVersion } = session
  const service = onlineService({ baseUrl, timeoutMs: 5000, heardVersion })
  const ask = onlineAsker({ service, vault, sideToUpdate: older })
  const read = (path = '/home') => ask({ method: 'GET', path, what: 'read Home' }).catch(() => {})
  const pickUp = () => ask({ method: 'POST', path: '/pick-up', what: 'pick it up', startsMaking: true })
  const pickedUp = () => calls.filter(({ route }) => route === 'POST /pick-up').length

  await pickUp()
  expect([older(), calls[0]?.headers[VERSION_HEADER]]).toEqual([undefined, `${ONLINE_VERSION}`])
  for (const [side, next] of [
    ['service', {}],
    ['application', { [VERSION_HEADER]: `${ONLINE_VERSION + 1}` }],
  ] as const) {
    says = next
    await read()
    expect(older()).toBe(side)
    await expect(pickUp()).rejects.toThrow(OLDER_SIDE_TEXTS[side])
  }
  expect(pickedUp()).toBe(1)

  says = { [VERSION_HEADER]: `${ONLINE_VERSION}` }
  await read()
  says = {}
  await read('/away')
  expect(older()).toBeUndefined()
  await pickUp()
  expect(pickedUp()).toBe(2)
})
