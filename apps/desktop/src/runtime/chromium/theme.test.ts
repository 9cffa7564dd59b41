/*
 * Reads the commands that a theme sends to a page from a stream in memory, without a browser.
 */
import { PassThrough } from 'node:stream'
import { expect, test, vi } from 'vitest'
import { openDevTools } from './devtools.ts'
import { createTheme } from './theme.ts'

test("a browser that was started in the dark look still shows the desktop's own when that is chosen", async () => {
  const toBrowser = new PassThrough({ encoding: 'utf8' })
  const theme = createTheme(async () => false)
  theme.calls.set('dark')
  // From here on the browser takes dark for the system's look, so choosing the system must send an
  // explicit light, not an empty value.
  theme.browserStarted()
  theme.dress(openDevTools(toBrowser, new PassThrough()).session('page'))
  expect(String(toBrowser.read())).toContain('"value":"dark"')
  theme.calls.set('system')
  await vi.waitFor(() => expect(String(toBrowser.read())).toContain('"value":"light"'))
})
