import { checkComputerSettingsChange } from '@vellora/records/accounts/computer-settings.ts'
import { SETTINGS_CHANNELS } from '../../settings/channels.ts'
import type { ComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import { checked } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answering } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export type SettingsDeps = {
  readonly computer: Pick<ComputerSettingsKeeper, 'read' | 'change'>
  /** Called once another language has been saved. */
  readonly onLanguageChanged: () => void
}

export function serveSettings(link: WindowLink, deps: SettingsDeps): void {
  link.handleWindowCalls(settingsHandlers(deps))
}

export function settingsHandlers({ computer, onLanguageChanged }: SettingsDeps): WindowHandlers {
  return handlersOf(SETTINGS_CHANNELS, {
    computer: answering("read this computer's settings", computer.read),
    changeComputer: answering("save this computer's settings", async asked => {
      const change = checked(checkComputerSettingsChange(asked), 'That is not a setting of this computer.')
      const before = await computer.read()
      const settings = await computer.change(change)
      if (settings.language !== before.language) onLanguageChanged()
      return settings
    }),
  })
}
