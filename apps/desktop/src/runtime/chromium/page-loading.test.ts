/*
 * Drives `createPageLoading` through a real DevTools session whose two pipes the test holds,
 * playing the browser itself. Messages are JSON ended by a null character.
 */
import { PassThrough } from 'node:stream'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { openDevTools } from './devtools.ts'
import { createPageLoading } from './page-loading.ts'

const OURS = 'https://app.vellora.localhost/'

test('only a page that was stopped on its way loads again, not one that the opening page ended before', async () => {
  const [toBrowser, fromBrowser] = [new PassThrough({ encoding: 'utf8' }), new PassThrough()]
  const browser = openDevTools(toBrowser, fromBrowser)
  const load = vi.fn()
  const loading = createPageLoading({ load, onDocument: () => {}, onFirstPaint: () => {} })
  const say = (message: object) => fromBrowser.write(`${JSON.stringify(message)}\0`)
  const happens = (name: string) =>
    say({ method: `Page.${name}`, sessionId: 'page', params: { frameId: 'page' } })
  // The reload first waits for the page to answer an evaluation, so without these replies `load`
  // would not be called.
  toBrowser.on('data', text => say({ id: JSON.parse(text.slice(0, -1)).id, result: {} }))

  loading.begin(OURS)
  loading.follow({
    targetId: 'page',
    session: browser.session('page'),
    browser,
    systemName: { pid: 1, mark: 'window' },
  })
  // The first stop comes while nothing is loading and is ignored; the start after it makes the
  // next stop count.
  for (const name of ['loadEventFired', 'frameStoppedLoading', 'frameStartedLoading']) happens(name)
  // Gives a mistaken reload time to show up before the check.
  for (let turn = 0; turn < 5; turn += 1) await nextTurn()
  expect(load).not.toHaveBeenCalled()

  happens('frameStoppedLoading')
  await vi.waitFor(() => expect(load).toHaveBeenCalledExactlyOnceWith(OURS))
})
