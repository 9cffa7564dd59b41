import { PassThrough } from 'node:stream'
import { expect, onTestFinished, test, vi } from 'vitest'
import { THIS_SYSTEM } from '../this-system.ts'
import { createAppWindow } from './app-window.ts'
import { openDevTools } from './devtools.ts'
import { createPageRequests } from './page-requests.ts'
import { createRequests } from './requests.ts'
import { createTheme } from './theme.ts'

test('a browser that ends while the window opens is told once, so that one window comes back', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  const toBrowser = new PassThrough({ encoding: 'utf8' })
  const fromBrowser = new PassThrough()
  const browser = openDevTools(toBrowser, fromBrowser)
  const page = { targetId: 't', session: browser.session('s'), browser, systemName: { pid: 1, mark: '' } }
  const settings = { width: 1, height: 1, minWidth: 1, minHeight: 1, title: '', background: '#ffffff' }
  const { window } = createAppWindow(
    {
      ...settings,
      titleBar: 'plain',
      bridge: import.meta.filename,
      pageArguments: [],
      unseen: true,
      mayShow: () => true,
    },
    {
      platform: THIS_SYSTEM,
      browser: { openPage: async () => page, onStart: () => () => {}, close: async () => {} },
      pageRequests: createPageRequests(),
      requests: createRequests(),
      theme: createTheme(async () => false),
      systemWindows: undefined,
    },
  )
  const gone = vi.fn()
  window.onPageGone(gone)
  window.load('https://app.vellora.localhost/')
  await vi.waitFor(() => expect(String(toBrowser.read())).toContain('Page.enable'))
  fromBrowser.destroy()
  await vi.waitFor(() => expect(gone).toHaveBeenCalled())
  await new Promise(resolve => setImmediate(resolve))
  expect(gone).toHaveBeenCalledOnce()
})
