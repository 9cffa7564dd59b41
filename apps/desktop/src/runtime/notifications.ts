import { pathToFileURL } from 'node:url'
import type { IconForDesktop } from './pictures.ts'
import type { NotificationCalls } from './runtime.ts'
import { BUS_DAEMON, type BusObject, type SessionBus } from './session-bus.ts'

const SERVICE: BusObject = {
  name: 'org.freedesktop.Notifications',
  path: '/org/freedesktop/Notifications',
  interface: 'org.freedesktop.Notifications',
}
const USUAL_TIME = -1

type Shown = Parameters<NotificationCalls['show']>[1]

/** Notifications of the Linux desktop. Without its service, and on other systems, none are supported. */
export function createNotifications(
  applicationName: string,
  bus: SessionBus | undefined,
  iconForDesktop: IconForDesktop,
): NotificationCalls {
  if (!bus) return { areSupported: () => false, show: (_what, on) => on.gone() }
  const shown = new Map<unknown, Shown>()
  let isThere = false
  let startsWhenAsked = false

  bus.followName(SERVICE.name, now => {
    isThere = now
  })
  void startableNames(bus).then(names => {
    startsWhenAsked = names.includes(SERVICE.name)
  })
  bus.onSignal(SERVICE, (member, [id]) => {
    const on = shown.get(id)
    if (member !== 'ActionInvoked' && member !== 'NotificationClosed') return
    shown.delete(id)
    if (member === 'ActionInvoked') on?.press()
    else on?.gone()
  })

  async function put(bus: SessionBus, { title, body, icon }: Parameters<NotificationCalls['show']>[0]) {
    const [abilities] = await bus.call(SERVICE, 'GetCapabilities')
    const readsMarkup = Array.isArray(abilities) && abilities.includes('body-markup')
    const image = icon === undefined ? '' : pathToFileURL(iconForDesktop(icon)).href
    const text = readsMarkup ? escapeMarkup(body) : body
    const [id] = await bus.call(SERVICE, 'Notify', 'susssasa{sv}i', [
      applicationName,
      0,
      image,
      title,
      text,
      ['default', ''],
      {},
      USUAL_TIME,
    ])
    return id
  }

  return {
    areSupported: () => isThere || startsWhenAsked,
    show: (what, on) => {
      put(bus, what).then(id => shown.set(id, on), on.gone)
    },
  }
}

/** The programs that the bus starts when somebody calls them. */
async function startableNames(bus: SessionBus): Promise<readonly unknown[]> {
  const [names] = await bus.call(BUS_DAEMON, 'ListActivatableNames').catch(() => [])
  return Array.isArray(names) ? names : []
}

function escapeMarkup(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
}
