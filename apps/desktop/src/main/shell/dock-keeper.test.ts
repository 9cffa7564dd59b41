import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createDockKeeper } from './dock-keeper.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the Dock icon is never hidden twice within 1.1 seconds, and never when the window is back', async () => {
  const done: string[] = []
  const keeper = createDockKeeper({ show: async () => void done.push('show'), hide: () => done.push('hide') })
  keeper.windowHidden()
  await vi.advanceTimersByTimeAsync(300)
  void keeper.windowShown()
  keeper.windowHidden()
  await vi.advanceTimersByTimeAsync(799)
  expect(done).toEqual(['hide', 'show'])
  await vi.advanceTimersByTimeAsync(1)
  expect(done).toEqual(['hide', 'show', 'hide'])
  void keeper.windowShown()
  keeper.windowHidden()
  void keeper.windowShown()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(done).toEqual(['hide', 'show', 'hide', 'show'])
})
