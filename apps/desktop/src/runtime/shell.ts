import { type IconForDesktop, readPicture } from './pictures.ts'
import type { ShellCalls } from './runtime.ts'
import type { SessionBus } from './session-bus.ts'
import { followTray, makeBusTray } from './tray.ts'

type TrayCalls = Pick<ShellCalls, 'makeTray' | 'hasTray'>

export function createShellCalls(tray: TrayCalls): ShellCalls {
  return {
    readPicture,
    ...tray,
    // The menu bar of macOS belongs to the browser.
    setApplicationMenu: () => {},
  }
}

/** The tray of Linux desktops. Without a bus the icon does not show. */
export function createBusTray(bus: SessionBus | undefined, iconForDesktop: IconForDesktop): TrayCalls {
  return {
    makeTray({ icon, ...settings }) {
      if (!bus) return { setMenu: () => {}, remove: () => {} }
      return makeBusTray(bus, { ...settings, iconPath: iconForDesktop(icon.path) })
    },
    hasTray: followTray(bus),
  }
}
