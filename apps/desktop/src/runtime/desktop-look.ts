import { Variant } from '@jellybrick/dbus-next'
import type { BusObject, SessionBus } from './session-bus.ts'

const SETTINGS: BusObject = {
  name: 'org.freedesktop.portal.Desktop',
  path: '/org/freedesktop/portal/desktop',
  interface: 'org.freedesktop.portal.Settings',
}
const PREFERS_DARK = 1

/** Whether a Linux desktop is set to dark colours; false where it does not say. */
export async function isDesktopDark(bus: SessionBus | undefined): Promise<boolean> {
  const asked = ['org.freedesktop.appearance', 'color-scheme']
  const [answer] = (await bus?.call(SETTINGS, 'Read', 'ss', asked).catch(() => undefined)) ?? []
  return unwrapped(answer) === PREFERS_DARK
}

function unwrapped(value: unknown): unknown {
  return value instanceof Variant ? unwrapped(value.value) : value
}
