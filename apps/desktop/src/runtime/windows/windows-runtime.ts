import { registryLogin } from '../registry-login.ts'
import type { LoginCalls } from '../runtime.ts'
import { createWindowsHiding } from './app-windows.ts'
import { keepSystemAwake } from './execution-state.ts'
import { personalRegistry } from './registry.ts'
import { readShortcut, setApplicationId, writeShortcut } from './shell-link.ts'
import { createWindowsTray } from './tray.ts'

/** What takes calls to Windows itself. These modules load its libraries, so no other system may import them. */
export function windowsRuntime() {
  const tray = createWindowsTray()
  const login: LoginCalls = {
    ...registryLogin(personalRegistry),
    windows: { readShortcut, writeShortcut, setApplicationId },
  }
  return { tray, login, keepSystemAwake, appWindows: createWindowsHiding(tray.hasTray) }
}
