/*
 * Checks how pop-ups are asked for and shown, with a hand-set bell and a scripted service, and
 * then how a pressed pop-up is handed to a window. The first test runs through failure, retry and
 * a change of person in one go, so its steps depend on their order.
 */
import type { BellState, Notification } from '@vellora/records/notifications/notification-bell.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createObservable } from '../base/observable.ts'
import { startTestService } from '../session/fixtures/test-service.ts'
import { testSession } from '../session/fixtures/test-session.ts'
import { createPopUpKeeper } from './pop-up-keeper.ts'
import { createPopUpPresses } from './pop-up-presses.ts'

function failed(id: string, read = false): Notification {
  return {
    id,
    page: { id: 'page', name: 'Hollow Bakery', colour: '#5b3fd9', logo: null },
    event: 'post_failed',
    createdAt: '2026-05-04T09:00:00.000Z',
    read,
    settled: false,
    settledBy: null,
    post: null,
    channel: null,
    causedBy: null,
  }
}

function bellOf(...notifications: readonly Notification[]): BellState {
  return { phase: 'ready', pages: [], invitations: [], notifications }
}

test('the service is asked once for what is new, again after a failure, and anew for the next person', async () => {
  let isBroken = true
  const { address: baseUrl, calls } = await startTestService(() =>
    isBroken ? { status: 503 } : { status: 200, json: { popUps: [failed('a'), failed('b')] } },
  )
  // c is read already, so only a and b are news.
  const bell = createObservable(bellOf(failed('a'), failed('b'), failed('c', true)))
  const shown: string[] = []
  const warn = vi.fn()
  const { stop } = createPopUpKeeper({
    baseUrl,
    session: testSession(),
    bell,
    // One pop-up that cannot be shown must not stop the next, so b still appears after a throws.
    show({ id }) {
      if (id === 'a') throw new Error('no room')
      shown.push(id)
    },
    language: () => 'en',
    logger: { warn },
    retryAfterMs: 20,
  })
  onTestFinished(stop)
  await vi.waitFor(() => expect(calls.length).toBeGreaterThan(1))
  isBroken = false
  await vi.waitFor(() => expect(shown).toEqual(['b']))
  // At least two requests got a 503, yet it is logged once, because a repeated reason is not
  // logged again.
  expect(warn.mock.calls).toEqual([
    ['Could not ask for the pop-ups to show: the online service answered 503'],
    ['Could not show a pop-up: Error: no room'],
  ])

  const asked = calls.length
  // The same two ids again ask nothing. Going idle forgets them, so a is asked about once more.
  // The service answers with both as before, which is why b is shown a second time.
  bell.set(bellOf(failed('a'), failed('b')))
  bell.set({ phase: 'idle' })
  bell.set(bellOf(failed('a')))
  await vi.waitFor(() => expect(shown).toEqual(['b', 'b']))
  expect(calls).toHaveLength(asked + 1)
})

test('the pop-up pressed last is handed over once, and only to the person it was shown to', () => {
  const onPress = vi.fn()
  const presses = createPopUpPresses(onPress)
  const [a, b] = ['a', 'b'].map(id => presses.of({ id, pageId: 'page', postId: null, title: '', body: '' }))
  a?.()
  b?.()
  expect(onPress).toHaveBeenCalledTimes(2)
  expect(presses.take()).toEqual({ notificationId: 'b', pageId: 'page', postId: null })
  expect(presses.take()).toBeNull()
  // The handler of a was made for the person before this call, so pressing it now leaves nothing
  // to take.
  presses.forget()
  a?.()
  expect(presses.take()).toBeNull()
})
