import { hostname } from 'node:os'
import { defaultComputerName } from '@vellora/records/people/session.ts'
import type { JsonFile } from '../runner/programs/json-file.ts'
import type { DesktopRuntime } from '../runtime/runtime.ts'
import { credentialService, onlineAddress } from '../session/online-address.ts'
import { createSessionKeeper } from '../session/session-keeper.ts'
import type { ComputerSettingsKeeper } from '../settings/computer-settings-keeper.ts'
import { systemCredentialStore } from '../tool-accounts/credential-store.ts'
import type { WarningLog } from '../warnings.ts'
import { serveLeave } from './handlers/leave.ts'
import { onlineSources } from './online-sources.ts'
import type { AtQuit } from './quit-work.ts'
import { restartForLanguage } from './restart-for-language.ts'
import type { Shell } from './shell.ts'
import { relaunchArgs } from './update-restart.ts'
import { linkWindows } from './window-calls.ts'
import { wireScreens } from './wire-screens.ts'

export type AnsweringParts = {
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
export function answerWindow(parts: AnsweringParts): void {
  const { runtime, shell, computer, logger } = parts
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
  parts.atQuit(session.stop)

  const link = linkWindows(runtime, parts.pageUrl)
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
    dataFile: parts.dataFile,
    logger,
    atQuit: parts.atQuit,
    openWindow: shell.openWindow,
    unseen: parts.unseen,
    restartForLanguage: restartForLanguage(() =>
      shell.askAndQuit(() => application.relaunch(relaunchArgs(application.arguments))),
    ),
  })
  void session.start()
}
