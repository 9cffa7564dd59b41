import { win32 } from 'node:path'
import { messageOf } from '../../base/error-message.ts'
import type { DesktopRuntime, LoginCalls, Shortcut, WindowsTaskbarDetails } from '../../runtime/runtime.ts'

/** The name by which Windows groups the windows, the pop-ups and the shortcut. */
const APP_USER_MODEL_ID = 'app.vellora.desktop'
const DEV_APP_USER_MODEL_ID = `${APP_USER_MODEL_ID}.dev`

/**
 * Windows keeps pop-ups in its notification centre only for a shortcut with a class id. Nothing is registered under it:
 * presses reach the tray icon. The installer gives the shortcut of an installed copy the same one.
 */
const TOAST_ACTIVATOR = '{6A0F8F0B-9D55-4B0C-8B53-2E7C1F5B7A41}'
const DEV_TOAST_ACTIVATOR = '{B7C41E52-3D0A-4E6F-9A27-58D1C0E6F3B9}'

type WindowsCalls = NonNullable<LoginCalls['windows']>
type RegistrationDeps = Pick<DesktopRuntime, 'application' | 'login' | 'paths'>

type WantedShortcut = Pick<Shortcut, 'target' | 'applicationId' | 'toastActivator'> &
  Partial<Pick<Shortcut, 'args' | 'description' | 'icon'>> & {
    readonly path: string
    readonly replacesOthers: boolean
  }

/**
 * Without these, pop-ups may not show or may not open Vellora. Windows only.
 * Gives a line for each that failed; none of them stops the start.
 */
export function registerWithWindows({ application, login, paths }: RegistrationDeps): readonly string[] {
  const { windows } = login
  if (!windows) return []
  const shortcut = wantedShortcut({ application, paths })
  return [
    ...keepShortcut(windows, shortcut),
    ...problemOf(
      () => windows.setApplicationId(shortcut.applicationId),
      message =>
        `Could not set the app's id for Windows (${message}), so its taskbar button and pop-ups may not be Vellora's`,
    ),
  ]
}

/** Starts a run from source, with the online service that it needs, and without a terminal window. */
export function windowsStart(paths: DesktopRuntime['paths']) {
  const script = (...path: string[]) => win32.join(paths.folder('application'), '..', '..', 'script', ...path)
  return {
    program: win32.join(process.env.SystemRoot || 'C:\\Windows', 'System32', 'wscript.exe'),
    args: [script('setup', 'unseen.js'), paths.program, script('start.mjs')],
  }
}

/** How the taskbar of Windows starts a run from source again. */
export function developmentWindowDetails({
  application,
  paths,
}: Pick<DesktopRuntime, 'application' | 'paths'>): WindowsTaskbarDetails | undefined {
  if (application.platform !== 'win32' || application.isPackaged) return undefined
  const { program, args } = windowsStart(paths)
  return {
    applicationId: DEV_APP_USER_MODEL_ID,
    icon: developmentIcon(paths),
    relaunchCommand: quoted([program, ...args]),
    relaunchName: 'Vellora (dev)',
  }
}

/** What has to be written so that the shortcut opens this copy and carries its ids. */
export function shortcutToWrite(
  wanted: WantedShortcut,
  found: Partial<Shortcut> | undefined,
): 'create' | 'update' | undefined {
  if (!found) return 'create'
  if (!isSamePath(found.target, wanted.target)) return wanted.replacesOthers ? 'create' : undefined
  if (wanted.args !== undefined && !isSameText(found.args, wanted.args)) return 'create'
  const isRight =
    isSameText(found.applicationId, wanted.applicationId) &&
    isSameText(found.toastActivator, wanted.toastActivator) &&
    (wanted.icon === undefined || isSamePath(found.icon, wanted.icon))
  return isRight ? undefined : 'update'
}

function keepShortcut(windows: WindowsCalls, wanted: WantedShortcut): readonly string[] {
  const how = shortcutToWrite(wanted, readShortcut(windows, wanted.path))
  if (!how) return []
  const { target, applicationId, toastActivator, args, description, icon } = wanted
  const shortcut: Partial<Shortcut> = {
    target,
    applicationId,
    toastActivator,
    ...(icon !== undefined && { icon, iconIndex: 0 }),
    ...(how === 'create' && {
      folder: win32.dirname(target),
      ...(args !== undefined && { args }),
      ...(description !== undefined && { description }),
    }),
  }
  const effect = 'so pop-ups may not show or may not open Vellora'
  let isWritten = true
  const problems = problemOf(
    () => {
      isWritten = windows.writeShortcut(wanted.path, how, shortcut)
    },
    message => `Could not ${how} the Start menu shortcut ${wanted.path} (${message}), ${effect}`,
  )
  return isWritten ? problems : [`Windows did not ${how} the Start menu shortcut ${wanted.path}, ${effect}`]
}

function wantedShortcut({
  application,
  paths,
}: Pick<DesktopRuntime, 'application' | 'paths'>): WantedShortcut {
  const startMenu = win32.join(paths.folder('app data'), 'Microsoft', 'Windows', 'Start Menu', 'Programs')
  if (application.isPackaged) {
    return {
      path: win32.join(startMenu, `${application.name}.lnk`),
      target: paths.program,
      applicationId: APP_USER_MODEL_ID,
      toastActivator: TOAST_ACTIVATOR,
      replacesOthers: false,
    }
  }
  const { program, args } = windowsStart(paths)
  return {
    path: win32.join(startMenu, 'Vellora (dev).lnk'),
    target: program,
    args: quoted(args),
    description: 'Vellora, started from this checkout',
    icon: developmentIcon(paths),
    applicationId: DEV_APP_USER_MODEL_ID,
    toastActivator: DEV_TOAST_ACTIVATOR,
    replacesOthers: true,
  }
}

/** Paths hold no quotes on Windows. */
function quoted(words: readonly string[]): string {
  return words.map(word => `"${word}"`).join(' ')
}

function developmentIcon(paths: DesktopRuntime['paths']): string {
  return win32.join(paths.folder('resources'), 'icon.ico')
}

function readShortcut(windows: WindowsCalls, path: string): Shortcut | undefined {
  try {
    return windows.readShortcut(path)
  } catch {
    return undefined
  }
}

function problemOf(work: () => void, line: (message: string) => string): readonly string[] {
  try {
    work()
    return []
  } catch (error) {
    return [line(messageOf(error))]
  }
}

function isSamePath(one = '', other: string): boolean {
  return isSameText(win32.normalize(one), win32.normalize(other))
}

function isSameText(one = '', other: string): boolean {
  return one.toLowerCase() === other.toLowerCase()
}
