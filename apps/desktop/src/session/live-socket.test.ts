import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { followPages, type LiveSocketHandlers, liveUrl } from './live-socket.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

/** Sockets that open, speak and close as the test says. */
function followByHand() {
  const sockets: (LiveSocketHandlers & { readonly address: string })[] = []
  const events: string[] = []
  const pages = followPages({
    baseUrl: 'http://127.0.0.1:8080',
    session: { token: async () => 'abc' },
    random: () => 1,
    listen(address, _token, handlers) {
      sockets.push({ address, ...handlers })
      return {
        close() {
          events.push(`closed ${address.at(-6)}`)
          handlers.onClose()
        },
      }
    },
    opened: pageId => events.push(`opened ${pageId}`),
    changed: ({ change }) => events.push(change),
    failed: (_, why) => events.push(why),
  })
  return { ...pages, sockets, events }
}

test('each Page listed has a socket, and keeps it while it is listed', async () => {
  const { follow, stop, sockets, events } = followByHand()
  follow(['a', 'b'])
  await vi.advanceTimersByTimeAsync(0)
  follow(['b', 'c'])
  await vi.advanceTimersByTimeAsync(0)
  expect(sockets.map(({ address }) => address)).toEqual(
    ['a', 'b', 'c'].map(page => `ws://127.0.0.1:8080/pages/${page}/live`),
  )
  sockets[1]?.onClose()
  stop()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(sockets).toHaveLength(3)
  expect(events).toEqual(['closed a', 'it ended before it opened', 'closed c'])
})

test('a Page that cannot be heard is tried at longer and longer times, and told of once', async () => {
  const { follow, stop, sockets, events } = followByHand()
  follow(['a'])
  for (const wait of [10_000, 20_000, 40_000]) {
    await vi.advanceTimersByTimeAsync(0)
    const tries = sockets.length
    sockets.at(-1)?.onClose()
    await vi.advanceTimersByTimeAsync(wait - 1)
    expect(sockets).toHaveLength(tries)
    await vi.advanceTimersByTimeAsync(1)
    expect(sockets).toHaveLength(tries + 1)
  }
  sockets.at(-1)?.onOpen()
  sockets.at(-1)?.onMessage('news')
  sockets.at(-1)?.onMessage('{"type":"page_changed","pageId":"a","change":"library"}')
  sockets.at(-1)?.onClose()
  await vi.advanceTimersByTimeAsync(10_000)
  sockets.at(-1)?.onClose()
  stop()
  const ended = 'it ended before it opened'
  expect(events).toEqual([ended, 'opened a', 'library', ended])
})

test('a live address is as safe as its service', () => {
  expect(liveUrl('https://online.example', 'a/b')).toBe('wss://online.example/pages/a%2Fb/live')
})
