import { expect, test, vi } from 'vitest'
import { openScreen } from './fixtures/screen.ts'
import { openTestWindow } from './fixtures/test-window.ts'

test('a window hides whole, comes back with its page as it was, and asks before its button closes it', async () => {
  const screen = await openScreen()
  const { window, page: join, end } = await openTestWindow({ unseen: false })
  try {
    const page = await join()
    await page.evaluate(() => document.body.append('Typed'))
    expect(await screen.windows()).toHaveLength(1)

    window.hide()
    await vi.waitFor(async () => expect(await screen.windows()).toHaveLength(0))
    window.show('focused')
    const shown = await vi.waitFor(async () => {
      const [back] = await screen.windows()
      if (!back) throw new Error('The window did not come back.')
      return back
    })
    expect(await page.textContent('body')).toContain('Typed')

    const asked = vi.fn()
    const letGo = window.onClose(close => {
      asked()
      close.hold()
    })
    await screen.pressClose(shown)
    await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce())
    expect(await screen.windows()).toEqual([shown])
    letGo()
    await screen.pressClose(shown)
    await vi.waitFor(async () => expect(await screen.windows()).toHaveLength(0))
    expect(window.isDestroyed()).toBe(true)
  } finally {
    await end()
    await screen.end()
  }
})
