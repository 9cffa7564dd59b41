/*
 * Runs real browser windows on an X server and checks them from outside, through what the screen
 * shows, as well as from within their pages. The tests cover hiding and closing, zooming by keys,
 * and the colour of a window while it opens. Each one opens a screen first and ends it after the
 * window or browser, even when an expectation fails.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test as anyTest, expect, vi } from 'vitest'
import { createBrowser } from './browser.ts'
import { openScreen } from './fixtures/screen.ts'
import { openTestWindow } from './fixtures/test-window.ts'

const EMPTY_SCREEN = 0

/** The screen that shows it is an X server. */
const test = anyTest.runIf(process.platform === 'linux')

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
    // The text was added only to the live document, so a page that had been loaded anew would have
    // lost it.
    expect(await page.textContent('body')).toContain('Typed')

    const asked = vi.fn()
    const unsubscribe = window.onClose(close => {
      asked()
      close.cancel()
    })
    await screen.pressClose(shown)
    await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce())
    expect(await screen.windows()).toEqual([shown])
    // With the listener gone nothing cancels the closing, so the same button now ends the window.
    unsubscribe()
    await screen.pressClose(shown)
    await vi.waitFor(async () => expect(await screen.windows()).toHaveLength(0))
    expect(window.isDestroyed()).toBe(true)
  } finally {
    await end()
    await screen.end()
  }
})

test('Ctrl with + enlarges what the window shows, and it stays so', async () => {
  const screen = await openScreen()
  const { window, page: join, end } = await openTestWindow({ unseen: false })
  try {
    const page = await join()
    await page.bringToFront()
    const width = () => page.evaluate(() => innerWidth)
    expect(await width()).toBe(1000)
    await screen.press('control', '+')
    // One step enlarges to 110%, and 1000 / 1.1 leaves room for 909 CSS pixels in the same window.
    await vi.waitFor(async () => expect(await width()).toBe(909))
    window.reload('cached')
    await page.waitForEvent('load')
    expect(await width()).toBe(909)
    await screen.press('control', '0')
    await vi.waitFor(async () => expect(await width()).toBe(1000))
  } finally {
    await end()
    await screen.end()
  }
})

// Some 1 in 25 windows of the browser are white for an instant whatever their look is.
const ownFlash = { retry: 4 }

test('a window has its own colour from its first moment on', ownFlash, async () => {
  const screen = await openScreen()
  const profile = mkdtempSync(join(tmpdir(), 'vellora-dark-'))
  const browser = createBrowser(() => ({
    platform: 'linux',
    use: 'windows',
    profile,
    added: new Map(),
    look: 'dark',
  }))
  const seen: number[] = []
  try {
    // Not awaited here, so that the colour is already being sampled while the window opens.
    const opened = browser.openPage({ title: 'Dark', background: '#110f16', width: 1280, height: 900 })
    const shown = vi.waitFor(
      async () => {
        seen.push(await screen.colour())
        // Throws until the colour is right, which makes waitFor take another sample 5 ms later.
        expect(seen.at(-1)).toBe(0x110f16)
      },
      { timeout: 60_000, interval: 5 },
    )
    await Promise.all([opened, shown])
    // Looks at all the samples, not just the last: a white one between the empty screen and the
    // dark window fails the test.
    expect(seen.filter(colour => colour !== EMPTY_SCREEN && colour !== 0x110f16)).toEqual([])
  } finally {
    await browser.close()
    await screen.end()
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
  }
})
