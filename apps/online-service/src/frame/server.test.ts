import { expect, onTestFinished, test, vi } from 'vitest'
import { testService } from '../fixtures/test-service.ts'
import { newToken } from '../store/secrets.ts'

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
