/*
 * Asks a private session bus whether the desktop is dark, with one connection playing the settings
 * portal and another asking. At first nobody owns the portal's name, so the call fails and counts
 * as light. Later `scheme` is read anew at each call: 1 gives dark, 2 light.
 */
import { Variant } from '@jellybrick/dbus-next'
import { test as anyTest, expect } from 'vitest'
import { isDesktopDark } from './desktop-look.ts'
import { startPrivateBus } from './fixtures/private-bus.ts'

/** The session bus is Linux's. */
const test = anyTest.runIf(process.platform === 'linux')

test('a desktop says whether it is dark, and one that does not say is light', async () => {
  const { connect, stop } = await startPrivateBus()
  const desktop = connect()
  const bus = connect()
  let scheme = 1
  try {
    expect(await isDesktopDark(bus)).toBe(false)
    // The reply nests one variant in another, so both must be unwrapped before the number shows.
    desktop.serve('/org/freedesktop/portal/desktop', 'org.freedesktop.portal.Settings', {
      properties: {},
      methods: { Read: ['ss', 'v', () => new Variant('v', new Variant('u', scheme))] },
    })
    await desktop.takeName('org.freedesktop.portal.Desktop')
    expect(await isDesktopDark(bus)).toBe(true)
    scheme = 2
    expect(await isDesktopDark(bus)).toBe(false)
  } finally {
    await stop()
  }
})
