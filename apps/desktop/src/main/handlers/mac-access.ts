import type { DesktopRuntime } from '../../runtime/runtime.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { MAC_ACCESS_CHANNELS, type SystemSettingsPane } from '../channels.ts'
import { loginItemNeedsApproval } from '../shell/login-item.ts'
import { answeringOnlyTo, type WindowHandlers } from '../window-calls/app-page.ts'
import { reading } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const SYSTEM_SETTINGS_ADDRESSES: ReadonlyMap<unknown, string> = new Map<SystemSettingsPane, string>([
  ['login-items', 'x-apple.systempreferences:com.apple.LoginItems-Settings.extension'],
  ['files-and-folders', 'x-apple.systempreferences:com.apple.preference.security?Privacy_FilesAndFolders'],
])

export function serveMacAccess(link: WindowLink, runtime: DesktopRuntime): void {
  link.handleWindowCalls(macAccessHandlers(runtime, link.pageUrl))
}

export function macAccessHandlers(
  runtime: Pick<DesktopRuntime, 'addresses' | 'application' | 'login' | 'paths'>,
  pageUrl: string,
): WindowHandlers {
  const fromAppPage = answeringOnlyTo(pageUrl)
  return {
    [MAC_ACCESS_CHANNELS.loginItemNeedsApproval]: fromAppPage(() =>
      reading('ask macOS about the login item', () => loginItemNeedsApproval(runtime)),
    ),
    [MAC_ACCESS_CHANNELS.openSystemSettings]: fromAppPage(pane =>
      reading('open System Settings', async () => {
        const address = SYSTEM_SETTINGS_ADDRESSES.get(pane)
        if (!address) {
          throw new LibraryCacheError('That is not a page of System Settings that Vellora opens.', false)
        }
        await runtime.addresses.open(address)
        return null
      }),
    ),
  }
}
