/*
 * Turns the runtime and the facts gathered before it was ready into a running shell. Logs and
 * computer settings come first, because the later parts write to the one and read the other. The
 * vault is shared by the session and the online sources, and the screens are wired to both before
 * the session starts. The shell comes last and either opens a window or stays in the tray. Work
 * that has to happen on leaving is handed to `atQuit` along the way.
 */
import { hostname } from 'node:os'
import { join } from 'node:path'
import { defaultComputerName } from '@vellora/records/people/session.ts'
import { jsonFile } from '../runner/programs/json-file.ts'
import type { DesktopRuntime } from '../runtime/runtime.ts'
import { credentialService, onlineAddress } from '../session/online-address.ts'
import { createSessionKeeper } from '../session/session-keeper.ts'
import { createComputerSettingsKeeper } from '../settings/computer-settings-keeper.ts'
import { systemCredentialStore } from '../tool-accounts/credential-store.ts'
import { COMPUTER_SETTINGS_FILE, type StartFacts } from './before-ready.ts'
import { fileLogger } from './file-logger.ts'
import { serveLeave } from './handlers/leave.ts'
import { startedAtLogin, takeLoginItemAway } from './login-item.ts'
import { neededFolder } from './needed-folder.ts'
import { onlineSources } from './online-sources.ts'
import { createQuitWork } from './quit-work.ts'
import { restartForLanguage } from './restart-for-language.ts'
import { settingsIntoEffect } from './settings-effect.ts'
import { createShell, type Shell } from './shell.ts'
import { relaunchArgs } from './update-restart.ts'
import { linkWindows } from './window-calls.ts'
import { inWindowsWords } from './window-words.ts'
import { wireScreens } from './wire-screens.ts'

/**
 * Makes every long-lived part of the main process once, in this order. What follows the session is made before
 * the session is looked at, so that nobody misses who is signed in.
 */
export async function wireApplication(runtime: DesktopRuntime, start: StartFacts): Promise<Shell> {
  const { application, network, paths, windows } = runtime
  const { isPackaged } = application
  const atQuit = createQuitWork(application)
  const log = (file: string) => fileLogger(join(paths.folder('logs'), file))
  const dataFile = (file: string) => jsonFile(join(paths.folder('data'), file))

  log('update.log').info(startLine(application))
  const logger = log('session.log')
  // These problems were found before this log was opened, so they travel in the start facts and
  // are written here.
  for (const problem of start.windowsProblems) logger.warn(problem)

  const computer = createComputerSettingsKeeper({
    store: dataFile(COMPUTER_SETTINGS_FILE),
    apply: settingsIntoEffect(runtime, logger.warn),
    logger,
  })
  // Awaited before anything below asks for `computer.current()`.
  await computer.start()
  // A run from source starts with the computer only while it runs: nobody would look for it later.
  if (!isPackaged && application.platform !== 'darwin') atQuit(() => takeLoginItemAway(runtime))
  inWindowsWords(() => neededFolder(paths.folder('data')))

  // The address and the vault's service name both depend on `isPackaged` and the environment, so a
  // run from source can differ from an installed copy in both.
  const onlineOrigin = onlineAddress(isPackaged, process.env)
  const vault = systemCredentialStore({
    credentials: runtime.credentials,
    logger,
    service: credentialService(isPackaged, process.env, application.name),
  })
  const session = createSessionKeeper({
    baseUrl: onlineOrigin,
    vault,
    computerName: defaultComputerName(hostname()),
    // A function, so that a language changed later is seen without making the session again.
    language: () => computer.current().language,
    fetch: network.fetch,
    logger,
  })
  atQuit(session.stop)

  const applicationFolder = paths.folder('application')
  const pageUrl = windows.servePage(join(applicationFolder, 'dist', 'renderer'))
  const link = linkWindows(runtime, pageUrl)
  // `shell` is declared further down, so the restart reaches it through an arrow function that
  // reads it when called. Passing `shell.askAndQuit` directly would throw here, before the
  // constant has its value.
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
    dataFile,
    logger,
    restartForLanguage: restartForLanguage(() =>
      shell.askAndQuit(() => application.relaunch(relaunchArgs(application.arguments))),
    ),
  })

  // Not awaited, so the window does not wait for the session to be looked at.
  void session.start()
  const shell = createShell({
    runtime,
    pageUrl,
    bridge: join(applicationFolder, 'dist', 'bridge.js'),
    language: start.language,
    // Read at each call, unlike `language` above, which stays as it was at the start.
    keepsRunningInTray: () => computer.current().keepRunningInTray,
    unseen: start.unseen,
  })
  serveLeave(link, shell.leaving)

  if (await startedAtLogin(runtime)) shell.stayInTray()
  else shell.openWindow()
  return shell
}

/**
 * The first argument is the program itself and is left out: `['vellora', '--updated']` at version
 * 1.2.0 gives "Vellora 1.2.0 started (--updated)", and no further arguments give no brackets.
 */
function startLine({ arguments: [, ...args], version }: DesktopRuntime['application']): string {
  return `Vellora ${version} started${args.length > 0 ? ` (${args.join(' ')})` : ''}`
}
