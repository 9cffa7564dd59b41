import { checkComputerSettingsChange } from '@vellora/records/accounts/computer-settings.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { SETTINGS_CHANNELS } from '../../settings/channels.ts'
import type { ComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import { answeringOnlyTo, type WindowHandlers } from '../window-calls/app-page.ts'
import { reading } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export type SettingsDeps = {
  readonly computer: Pick<ComputerSettingsKeeper, 'read' | 'change'>
  /** Called once another language has been saved. */
  readonly onLanguageChanged: () => void
}

export function serveSettings(link: WindowLink, deps: SettingsDeps): void {
  link.handleWindowCalls(settingsHandlers(deps, link.pageUrl))
}

export function settingsHandlers(
  { computer, onLanguageChanged }: SettingsDeps,
  pageUrl: string,
): WindowHandlers {
  const fromAppPage = answeringOnlyTo(pageUrl)
  return {
    [SETTINGS_CHANNELS.computer]: fromAppPage(() => reading("read this computer's settings", computer.read)),
    [SETTINGS_CHANNELS.changeComputer]: fromAppPage(asked =>
      reading("save this computer's settings", async () => {
        const change = checkComputerSettingsChange(asked)
        if (!change.ok) throw new LibraryCacheError('That is not a setting of this computer.', false)
        const before = await computer.read()
        const settings = await computer.change(change.value)
        if (settings.language !== before.language) onLanguageChanged()
        return settings
      }),
    ),
  }
}
