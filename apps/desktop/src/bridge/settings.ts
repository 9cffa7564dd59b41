import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import type { WindowCallAnswer } from '@vellora/records/core/window-call.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { SETTINGS_CHANNELS } from '../settings/channels.ts'
import { operation } from './frame.ts'

/** This Computer's own settings. */
export const settingsApi = (host: BridgeHost) => ({
  computer: operation<[], WindowCallAnswer<ComputerSettings>>(host, SETTINGS_CHANNELS.computer),
  /** A new language takes effect by a restart, a moment after the answer. */
  changeComputer: operation<[change: Partial<ComputerSettings>], WindowCallAnswer<ComputerSettings>>(
    host,
    SETTINGS_CHANNELS.changeComputer,
  ),
})
