import type { IconForDesktop } from './pictures.ts'
import type { NotificationCalls, ShellCalls } from './runtime.ts'
import type { SessionBus } from './session-bus.ts'

export type DesktopAfterWindow = Pick<ShellCalls, 'makeTray' | 'hasTray'> & {
  readonly notifications: NotificationCalls
  readonly isDark: () => Promise<boolean>
  readonly bus: () => Promise<SessionBus | undefined>
}

/**
 * The Linux desktop, joined as soon as the window has been asked for: the code for its bus takes as long to load as all
 * that the window waits for.
 */
export function joinDesktopAfterWindow(
  applicationName: string,
  iconForDesktop: IconForDesktop,
): DesktopAfterWindow {
  const { promise: isWanted, resolve: join } = Promise.withResolvers<void>()
  const joining = isWanted.then(async () => {
    const { joinDesktop } = await import('./linux-desktop.ts')
    return joinDesktop(applicationName, iconForDesktop)
  })
  let joined: Awaited<typeof joining> | undefined
  void joining.then(desktop => {
    joined = desktop
  })

  return {
    makeTray(settings) {
      // A start makes the tray icon and then, in the same turn, the window, or leaves it closed.
      setImmediate(join)
      const tray = joining.then(desktop => desktop.makeTray(settings))
      return {
        setMenu: items => void tray.then(made => made.setMenu(items)),
        remove: () => void tray.then(made => made.remove()),
      }
    },
    hasTray: () => joined?.hasTray() === true,
    notifications: {
      areSupported: () => joined?.notifications.areSupported() === true,
      show: (what, on) => void joining.then(desktop => desktop.notifications.show(what, on)),
    },
    isDark: async () => (await joining).isDark(),
    bus: async () => (await joining).bus,
  }
}
