import { hostname } from 'node:os'
import { defaultComputerName } from '@vellora/records/people/session.ts'
import type { WarningLog } from '../../base/warnings.ts'
import type { JsonFile } from '../../files/json-file.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import { systemCredentialStore } from '../../session/credential-store.ts'
import { credentialService, onlineAddress } from '../../session/online-address.ts'
import { createSessionKeeper } from '../../session/session-keeper.ts'
import type { ComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import { serveLeave } from '../handlers/leave.ts'
import { restartForLanguage } from '../restart-for-language.ts'
import type { AtQuit } from '../shell/quit-work.ts'
import type { Shell } from '../shell/shell.ts'
import { relaunchArgs } from '../updates/update-restart.ts'
import { onlineSources } from '../wiring/online-sources.ts'
import { wireScreens } from '../wiring/wire-screens.ts'
import { linkWindows } from './window-calls.ts'

export type AnsweringDeps = {
  readonly runtime: DesktopRuntime
  readonly pageUrl: string
  readonly shell: Shell
  readonly computer: ComputerSettingsKeeper
  /** A file of the data folder. */
  readonly dataFile: (name: string) => JsonFile
  readonly logger: WarningLog
  readonly atQuit: AtQuit
  readonly unseen: boolean
}

/**
 * Makes the session and all that answers the window. What follows the session is made before the session is looked
 * at, so that nobody misses who is signed in.
 */
export function answerWindow(deps: AnsweringDeps): void {
  const { runtime, shell, computer, logger } = deps
  const { application, network } = runtime
  const onlineOrigin = onlineAddress(application.isPackaged, process.env)
  const vault = systemCredentialStore({
    credentials: runtime.credentials,
    logger,
    service: credentialService(application.isPackaged, process.env, application.name),
  })
  const session = createSessionKeeper({
    baseUrl: onlineOrigin,
    vault,
    computerName: defaultComputerName(hostname()),
    language: () => computer.current().language,
    fetch: network.fetch,
    logger,
  })
  deps.atQuit(session.stop)

  const link = linkWindows(runtime, deps.pageUrl)
  serveLeave(link, shell.leaving)
  wireScreens({
    runtime,
    link,
    session,
    computer,
    onlineOrigin,
    fromOnline: onlineSources({
      baseUrl: onlineOrigin,
      fetch: network.fetch,
      vault,
      onSessionEnded: session.retry,
    }),
    dataFile: deps.dataFile,
    logger,
    atQuit: deps.atQuit,
    openWindow: shell.openWindow,
    unseen: deps.unseen,
    restartForLanguage: restartForLanguage(() =>
      shell.askAndQuit(() => application.relaunch(relaunchArgs(application.arguments))),
    ),
  })
  void session.start()
}
