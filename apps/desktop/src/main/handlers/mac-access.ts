import type { DesktopRuntime } from '../../runtime/runtime.ts'
import { loginItemNeedsApproval } from '../shell/login-item.ts'
import { refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answering } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { MAC_ACCESS_CHANNELS, type SystemSettingsPane } from '../window-calls.ts'

const SYSTEM_SETTINGS_ADDRESSES: ReadonlyMap<unknown, string> = new Map<SystemSettingsPane, string>([
  ['login-items', 'x-apple.systempreferences:com.apple.LoginItems-Settings.extension'],
  ['files-and-folders', 'x-apple.systempreferences:com.apple.preference.security?Privacy_FilesAndFolders'],
])

export function serveMacAccess(link: WindowLink, runtime: DesktopRuntime): void {
  link.handleWindowCalls(macAccessHandlers(runtime))
}

export function macAccessHandlers(
  runtime: Pick<DesktopRuntime, 'addresses' | 'application' | 'login' | 'paths'>,
): WindowHandlers {
  return handlersOf(MAC_ACCESS_CHANNELS, {
    loginItemNeedsApproval: answering('ask macOS about the login item', () =>
      loginItemNeedsApproval(runtime),
    ),
    openSystemSettings: answering('open System Settings', async pane => {
      const address =
        SYSTEM_SETTINGS_ADDRESSES.get(pane) ??
        refuse('That is not a page of System Settings that Vellora opens.')
      await runtime.addresses.open(address)
      return null
    }),
  })
}
