import { readPicture } from './pictures.ts'
import type { ShellCalls } from './runtime.ts'

export function createShellCalls(tray: Pick<ShellCalls, 'makeTray' | 'hasTray'>): ShellCalls {
  return {
    readPicture,
    ...tray,
    // The menu bar of macOS belongs to the browser.
    setApplicationMenu: () => {},
  }
}
