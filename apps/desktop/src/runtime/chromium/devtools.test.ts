/*
 * Writes two zero-terminated messages in one chunk, where the first one's listener throws, and
 * expects the second to settle its command anyway.
 */
import { PassThrough } from 'node:stream'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openDevTools } from './devtools.ts'

test('a listener that fails costs no other message', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  const fromBrowser = new PassThrough()
  const browser = openDevTools(new PassThrough(), fromBrowser)
  browser.on('Target.targetDestroyed', () => {
    throw new Error('no')
  })
  // The first command gets id 1, the id that the second message below carries, so it must be
  // pending before the write.
  const answer = browser.ask('Target.createTarget', { url: 'about:blank', newWindow: true })
  const messages = [
    { method: 'Target.targetDestroyed', params: {} },
    { id: 1, result: { targetId: 't' } },
  ]
  fromBrowser.write(messages.map(message => `${JSON.stringify(message)}\0`).join(''))
  expect(await answer).toEqual({ targetId: 't' })
  expect(logged).toHaveBeenCalledOnce()
})
