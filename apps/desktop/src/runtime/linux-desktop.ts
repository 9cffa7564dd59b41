import { isDesktopDark } from './desktop-look.ts'
import { createNotifications } from './notifications.ts'
import type { IconForDesktop } from './pictures.ts'
import type { ShellCalls } from './runtime.ts'
import { openSessionBus } from './session-bus.ts'
import { THIS_SYSTEM } from './this-system.ts'
import { followTray, makeBusTray } from './tray.ts'

/** What a Linux desktop does for Vellora over its session bus. Without a bus, it does none of it. */
export function joinDesktop(applicationName: string, iconForDesktop: IconForDesktop) {
  const bus = THIS_SYSTEM === 'linux' ? openSessionBus() : undefined
  return {
    bus,
    hasTray: followTray(bus),
    makeTray({ icon, ...settings }: Parameters<ShellCalls['makeTray']>[0]) {
      if (!bus) return { setMenu: () => {}, remove: () => {} }
      return makeBusTray(bus, { ...settings, iconPath: iconForDesktop(icon.path) })
    },
    notifications: createNotifications(applicationName, bus, iconForDesktop),
    isDark: () => isDesktopDark(bus),
  }
}
