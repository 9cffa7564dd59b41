import { type IconForDesktop, readPicture } from './pictures.ts'
import type { ShellCalls } from './runtime.ts'
import type { SessionBus } from './session-bus.ts'
import { followTray, makeBusTray } from './tray.ts'

/** Only Linux has a tray here. Elsewhere the icon does not show. */
export function createShellCalls(bus: SessionBus | undefined, iconForDesktop: IconForDesktop): ShellCalls {
  return {
    readPicture,
    makeTray({ icon, ...settings }) {
      if (!bus) return { setMenu: () => {}, remove: () => {} }
      return makeBusTray(bus, { ...settings, iconPath: iconForDesktop(icon.path) })
    },
    hasTray: followTray(bus),
    // The menu bar of macOS belongs to the browser.
    setApplicationMenu: () => {},
  }
}
