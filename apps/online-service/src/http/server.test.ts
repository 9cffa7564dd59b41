import { once } from 'node:events'
import { connect } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { newToken } from '../base/secrets.ts'
import { testService } from '../fixtures/test-service.ts'

test('the log tells of a fault, but not the secret in its address', async () => {
  const { ask, service } = await testService()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fault = new Error('The disk is gone.')
  const broken = vi.spyOn(service.store, 'find').mockImplementation(() => {
    throw fault
  })
  onTestFinished(() => {
    log.mockRestore()
    broken.mockRestore()
  })
  expect(await ask('GET', `/forgot-password/${newToken()}`)).toMatchObject({ status: 500 })
  expect(log.mock.calls).toEqual([['GET /forgot-password/...', fault]])
})

test('a refused upgrade whose connection is reset does not end the service', async () => {
  const { address, ask } = await testService()
  const socket = connect(Number(new URL(address).port), '127.0.0.1')
  socket.write('GET /nowhere HTTP/1.1\r\nhost: here\r\nconnection: Upgrade\r\nupgrade: websocket\r\n\r\n')
  await once(socket, 'data')
  await once(socket.resetAndDestroy(), 'close')
  expect(await ask('GET', '/sign-up/status')).toMatchObject({ status: 200 })
})
