/*
 * Drives the read loop with fake timers and with reads that stay open until the test answers them.
 * `loopOver` records each callback as a word in `events`, so the tests compare the order of
 * sign-ins, reads, failures and releases. `answer` ends the oldest open read, and `session.set`
 * moves the session while a read may still be running.
 */
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createObservable } from '../base/observable.ts'
import { SIGNED_IN } from '../session/fixtures/test-session.ts'
import { createReadLoop } from './read-loop.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // A timer left over fails the test, so each one has to stop its loop.
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

/** A loop whose reads end when the test answers them. */
function loopOver(first: SessionState) {
  const session = createObservable(first)
  const events: string[] = []
  const answers: ((answer: number | undefined | Error) => void)[] = []
  const loop = createReadLoop({
    session,
    retryAfterMs: 30,
    read: hasSignedOut => {
      events.push('read')
      return new Promise((resolve, reject) =>
        answers.push(answer => {
          // Asked when the answer arrives, not when the read began, so a sign-out in between shows
          // up as "dropped".
          if (hasSignedOut()) events.push('dropped')
          if (answer instanceof Error) reject(answer)
          else resolve(answer)
        }),
      )
    },
    failed: () => events.push('failed'),
    signedIn: () => events.push('signed in'),
    release: () => events.push('let go'),
    signedOut: () => events.push('signed out'),
  })
  async function answer(given: number | undefined | Error) {
    // The loop starts a read a microtask late, so this lets it begin and queue its answer; the
    // second advance lets the loop handle the result and set its timer.
    await vi.advanceTimersByTimeAsync(0)
    answers.shift()?.(given)
    await vi.advanceTimersByTimeAsync(0)
  }
  return { loop, session, events, answer }
}

test('reads follow a sign-in, the clock, and sooner after a failure', async () => {
  const { loop, session, events, answer } = loopOver({ phase: 'starting' })
  await loop.refresh()
  session.set(SIGNED_IN)
  await answer(100)
  await vi.advanceTimersByTimeAsync(99)
  expect(events).toEqual(['signed in', 'read'])
  await vi.advanceTimersByTimeAsync(1)
  await answer(new Error('no'))
  await vi.advanceTimersByTimeAsync(30)
  expect(events).toEqual(['signed in', 'read', 'read', 'failed', 'read'])
  loop.stop()
  await answer(100)
})

test('what is asked during a read becomes one more read, and whoever asked sees its end', async () => {
  const { loop, events, answer } = loopOver(SIGNED_IN)
  await vi.advanceTimersByTimeAsync(0)
  // All three join the read under way and ask for one more, hence two reads and not four.
  const asked = Promise.all([loop.refresh(), loop.refresh(), loop.refresh()])
  await answer(100)
  await answer(undefined)
  await asked
  expect(events).toEqual(['signed in', 'read', 'read'])
  loop.stop()
})

test('an answer for a person who has gone is dropped, and the next person is read for', async () => {
  const { loop, session, events, answer } = loopOver(SIGNED_IN)
  await vi.advanceTimersByTimeAsync(0)
  // An unreachable service does not count as a sign-out, so only the next change lets go.
  session.set({ phase: 'unreachable' })
  session.set({ phase: 'signed_out' })
  session.set(SIGNED_IN)
  await answer(new Error('late'))
  expect(events).toEqual(['signed in', 'read', 'let go', 'signed out', 'signed in', 'dropped', 'read'])
  loop.stop()
  await answer(100)
  // Stopping releases what was kept but reports no sign-out.
  expect(events.slice(7)).toEqual(['let go', 'dropped'])
})
