import { join } from 'node:path'
import { jsonFile } from '../../files/json-file.ts'
import { neededFolder } from '../../runtime/data-folder.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import type { SessionKeeper } from '../../session/session-keeper.ts'
import { createComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import { COMPUTER_SETTINGS_FILE, type StartFacts } from '../before-ready.ts'
import { startedAtLogin, takeLoginItemAway } from '../shell/login-item.ts'
import { createQuitWork } from '../shell/quit-work.ts'
import { createShell, type Shell } from '../shell/shell.ts'
import { startedAfterUpdate, takeOpenAfterUpdateMark } from '../updates/update-restart.ts'
import { rendererPagePath } from '../window-calls/app-page.ts'
import { inWindowsWords } from '../window-calls/window-words.ts'
import { namedLogs } from './named-logs.ts'
import { settingsIntoEffect } from './settings-effect.ts'

/** The same page. It also names the files of the frame, which then come together with the first ones. */
const SIGNED_IN_DOCUMENT = 'signed-in.html'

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
  const wired = Promise.withResolvers<Pick<SessionKeeper, 'state'>>()
  const pageUrl = windows.servePage(rendererPagePath(applicationFolder), async () => {
    const session = await wired.promise
    return session.state().phase === 'signed_in' ? SIGNED_IN_DOCUMENT : 'index.html'
  })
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
  wired.resolve(
    wireAreas({ runtime, shell, computer, language, unseen, log, dataPath, dataFile, atQuit }, pageUrl),
  )
  return shell
}

function startLine({ arguments: [, ...args], version }: DesktopRuntime['application']): string {
  return `Vellora ${version} started${args.length > 0 ? ` (${args.join(' ')})` : ''}`
}
