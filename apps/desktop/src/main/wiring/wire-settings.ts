import { onlineSettings } from '../../settings/settings-source.ts'
import { serveMacAccess } from '../handlers/mac-access.ts'
import { serveSettings } from '../handlers/settings.ts'
import { restartForLanguage } from '../restart-for-language.ts'
import { relaunchArgs } from '../updates/update-restart.ts'
import type { UpdateControl } from '../updates/updates.ts'
import type { WiringContext } from './context.ts'

export function wireSettings(
  { runtime, link, shell, computer, session, fromOnline, onlineOrigin }: WiringContext,
  restartApp: UpdateControl['restartApp'],
): void {
  const { application } = runtime
  const restart = () => shell.askAndQuit(() => application.relaunch(relaunchArgs(application.arguments)))
  serveSettings(link, {
    source: fromOnline(onlineSettings),
    onlineOrigin,
    onPhoneAddress: runtime.addresses.expectPhone,
    hasTray: runtime.shell.hasTray,
    computer,
    onProfileChanged: session.retry,
    onLanguageChanged: restartForLanguage(() => restartApp(restart)),
  })
  serveMacAccess(link, runtime)
}
