import type { Phone } from '@vellora/records/people/phone.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { CODE_PERIOD_MS, createPhonesKeeper, PHONES_POLL_MS } from './phones-keeper.ts'

const PHONE: Phone = { id: 'a', name: 'iPhone', platform: 'iphone', way: 'qr', addedAt: '', lastUsedAt: '' }

test('the code is renewed when it is old or used, a double removal is sent once, and a stop ends it all', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let codes = 0
  let phones: Phone[] = []
  const removePhone = vi.fn(async () => ({ ok: true, value: null }) as const)
  const keeper = createPhonesKeeper({
    phoneCode: async () => ({ ok: true, value: { address: `code ${++codes}`, expiresAt: '' } }),
    phones: async () => ({ ok: true, value: phones }),
    removePhone,
  })

  keeper.start()
  keeper.stop()
  await vi.advanceTimersByTimeAsync(0)
  expect(keeper.state().code).toBeUndefined()

  keeper.start()
  await vi.advanceTimersByTimeAsync(CODE_PERIOD_MS)
  expect(keeper.state().code?.address).toBe('code 3')
  phones = [PHONE]
  await vi.advanceTimersByTimeAsync(3 * PHONES_POLL_MS)
  expect(keeper.state()).toMatchObject({ code: { address: 'code 4' }, phones })

  await Promise.all([keeper.remove('a'), keeper.remove('a')])
  expect(removePhone).toHaveBeenCalledOnce()
  expect(keeper.state()).toMatchObject({ phones: [], removing: [] })
  keeper.stop()
  expect(vi.getTimerCount()).toBe(0)
})
