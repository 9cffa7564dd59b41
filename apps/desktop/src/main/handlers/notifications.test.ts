/*
 * Checks that a missing, path-like or overlong id is refused before the bell's keeper is reached.
 * One spy stands for all the keeper's actions, so a single look at it at the end covers both
 * channels.
 */
import { expect, test, vi } from 'vitest'
import { NOTIFICATIONS_CHANNELS } from '../../notifications/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { notificationsHandlers } from './notifications.ts'

test.each([undefined, '../read-all', 'x'.repeat(65)])('%j is nothing in the bell to press', async id => {
  const press = vi.fn()
  const bell = {
    state: () => ({ phase: 'idle' }) as const,
    onChange: () => () => {},
    refresh: press,
    markRead: press,
    markAllRead: press,
    acceptInvitation: press,
    stop: () => {},
  }
  // Present only because the handlers are built from all three keepers at once.
  const bellSeen = { read: async () => [], keep: async () => {} }
  const ask = askHandlers(notificationsHandlers({ bell, bellSeen, presses: { take: () => null } }))
  for (const channel of [NOTIFICATIONS_CHANNELS.markRead, NOTIFICATIONS_CHANNELS.acceptInvitation]) {
    const message = "That is not something in Vellora's bell."
    expect(await ask(channel, id)).toEqual({ ok: false, message })
  }
  expect(press).not.toHaveBeenCalled()
})
