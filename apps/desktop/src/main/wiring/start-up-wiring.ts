import { join } from 'node:path'
import { jsonFile } from '../../files/json-file.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import { createComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import { COMPUTER_SETTINGS_FILE, type StartFacts } from '../before-ready.ts'
import { neededFolder } from '../needed-folder.ts'
import { startedAtLogin, takeLoginItemAway } from '../shell/login-item.ts'
import { createQuitWork } from '../shell/quit-work.ts'
import { createShell, type Shell } from '../shell/shell.ts'
import { startedAfterUpdate, takeOpenAfterUpdateMark } from '../updates/update-restart.ts'
import { rendererPagePath } from '../window-calls/app-page.ts'
import { inWindowsWords } from '../window-calls/window-words.ts'
import { namedLogs } from './named-logs.ts'
import { settingsIntoEffect } from './settings-effect.ts'

/**
 * Makes every long-lived part of the main process once, in this order. The window opens as soon as it can: the rest
 * of the application loads while the browser starts.
 */
export async function wireApplication(runtime: DesktopRuntime, start: StartFacts): Promise<Shell> {
  const { application, paths, windows } = runtime
  const atQuit = createQuitWork(application)
  const log = namedLogs(paths.folder('logs'))
  const dataPath = (name: string) => join(paths.folder('data'), name)
  const dataFile = (name: string) => jsonFile(dataPath(name))

  log('update').info(startLine(application))
  const logger = log('session')
  for (const problem of start.windowsProblems) logger.warn(problem)

  const computer = createComputerSettingsKeeper({
    store: dataFile(COMPUTER_SETTINGS_FILE),
    apply: settingsIntoEffect(runtime, logger.warn),
    logger,
  })
  await computer.start()
  // A run from source starts with the computer only while it runs: nobody would look for it later.
  if (!application.isPackaged && application.platform !== 'darwin') atQuit(() => takeLoginItemAway(runtime))
  inWindowsWords(() => neededFolder(paths.folder('data')))

  const applicationFolder = paths.folder('application')
  const pageReady = Promise.withResolvers<void>()
  const pageUrl = windows.servePage(rendererPagePath(applicationFolder), pageReady.promise)
  const shell = createShell({
    runtime,
    pageUrl,
    bridge: join(applicationFolder, 'dist', 'bridge.js'),
    language: start.language,
    keepsRunningInTray: () => computer.current().keepRunningInTray,
    unseen: start.unseen,
  })
  const wasRestartAsked = takeOpenAfterUpdateMark(paths.folder('data'))
  const isQuietUpdate = startedAfterUpdate(application.arguments) && !wasRestartAsked
  if (isQuietUpdate || (await startedAtLogin(runtime))) shell.stayInTray()
  else shell.openWindow()

  const { wireAreas } = await import('./wire-areas.ts')
  const { language, unseen } = start
  wireAreas({ runtime, shell, computer, language, unseen, log, dataPath, dataFile, atQuit }, pageUrl)
  pageReady.resolve()
  return shell
}

function startLine({ arguments: [, ...args], version }: DesktopRuntime['application']): string {
  return `Vellora ${version} started${args.length > 0 ? ` (${args.join(' ')})` : ''}`
}
