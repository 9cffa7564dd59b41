/*
 * Plays the desktop's notification service on a private bus, then checks what reaches it and which
 * callbacks its signals set off. Support is false until the service has taken its name, and the
 * change is waited for because it arrives over the bus.
 */
import { pathToFileURL } from 'node:url'
import { afterAll, test as anyTest, beforeAll, expect, vi } from 'vitest'
import { type PrivateBus, startPrivateBus } from './fixtures/private-bus.ts'
import { createNotifications } from './notifications.ts'

/** The session bus is Linux's. */
const test = anyTest.runIf(process.platform === 'linux')

const NAME = 'org.freedesktop.Notifications'
const PATH = '/org/freedesktop/Notifications'
let bus: PrivateBus

beforeAll(async () => {
  bus = await startPrivateBus()
})
afterAll(() => bus.stop())

test('a press comes back to its own notification, and words from outside are no markup', async () => {
  const notifications = createNotifications('Vellora', bus.connect(), path => path)
  expect(notifications.areSupported()).toBe(false)

  const desktop = bus.connect()
  const shown: unknown[][] = []
  // `push` returns the new length, which serves as the notification's id: 1 for "One", 2 for
  // "Two". The signals further down use these ids.
  desktop.serve(PATH, NAME, {
    properties: {},
    methods: {
      GetCapabilities: ['', 'as', () => ['body', 'actions', 'body-markup']],
      Notify: ['susssasa{sv}i', 'u', (...notification: readonly unknown[]) => shown.push([...notification])],
    },
  })
  await desktop.takeName(NAME)
  await vi.waitFor(() => expect(notifications.areSupported()).toBe(true))

  const events: string[] = []
  for (const title of ['One', 'Two']) {
    notifications.show(
      { title, body: 'Café <b>& Co</b>: failed', icon: '/icons/a b.ico' },
      { press: () => events.push(`${title} pressed`), gone: () => events.push(`${title} gone`) },
    )
    // Waiting for each title before showing the next keeps the order, and so the ids, certain.
    await vi.waitFor(() => expect(shown.at(-1)?.[3]).toBe(title))
  }
  // The icon's path turns into a file address, and the body is escaped because this service
  // announces "body-markup".
  expect(shown[0]?.slice(0, 6)).toEqual([
    ...['Vellora', 0, pathToFileURL('/icons/a b.ico').href, 'One'],
    ...['Café &lt;b&gt;&amp; Co&lt;/b&gt;: failed', ['default', '']],
  ])

  desktop.signal(PATH, NAME, 'ActionInvoked', 'us', [2, 'default'])
  // Closing a notification that was already pressed reports nothing more: "Two gone" would
  // otherwise stand before "One gone".
  desktop.signal(PATH, NAME, 'NotificationClosed', 'uu', [2, 2])
  desktop.signal(PATH, NAME, 'NotificationClosed', 'uu', [1, 1])
  await vi.waitFor(() => expect(events).toEqual(['Two pressed', 'One gone']))
})

test('without a session bus nothing is supported, and what is shown all the same is gone at once', () => {
  const notifications = createNotifications('Vellora', undefined, path => path)
  const gone = vi.fn()
  notifications.show({ title: 'One', body: '' }, { press: () => {}, gone })
  expect(notifications.areSupported()).toBe(false)
  // Checked without waiting, so `gone` has to be called before `show` returns.
  expect(gone).toHaveBeenCalledOnce()
})
