/*
 * Looks for an installed browser by building a list of candidate paths for the system and taking
 * the first that exists. The order of the lists is thus the order of preference, and `undefined`
 * means that no candidate was there.
 */
import { existsSync } from 'node:fs'
import { posix, win32 } from 'node:path'
import type { OperatingSystem } from '../runtime.ts'

export type Environment = Readonly<Record<string, string | undefined>>

/** The Chromium, Chrome or Edge of this computer. `VELLORA_CHROMIUM` names another one. */
export function findBrowser(
  platform: OperatingSystem,
  environment: Environment,
  isThere: (path: string) => boolean = existsSync,
): string | undefined {
  // An empty override counts as unset. Any other is returned without asking `isThere`, so a wrong
  // path only shows when it is used.
  return environment.VELLORA_CHROMIUM || PLACES[platform](environment).find(isThere)
}

const PLACES: Readonly<Record<OperatingSystem, (environment: Environment) => readonly string[]>> = {
  // Names come before folders: `chromium` is tried in each folder of PATH before
  // `chromium-browser` is tried in the first.
  linux: ({ PATH = '' }) => [
    ...LINUX_NAMES.flatMap(name => PATH.split(':').map(folder => posix.join(folder || '.', name))),
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
    '/snap/bin/chromium',
  ],
  win32: environment =>
    WINDOWS_FILES.flatMap(file =>
      WINDOWS_FOLDERS.flatMap(name => {
        // A variable that is unset or empty adds no candidates.
        const folder = environment[name]
        return folder ? [win32.join(folder, file)] : []
      }),
    ),
  darwin: ({ HOME = '/' }) =>
    MAC_NAMES.flatMap(name =>
      ['/Applications', posix.join(HOME, 'Applications')].map(folder =>
        posix.join(folder, `${name}.app`, 'Contents/MacOS', name),
      ),
    ),
}

const LINUX_NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
]
const WINDOWS_FILES = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
  'Chromium\\Application\\chrome.exe',
]
const WINDOWS_FOLDERS = ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA']
const MAC_NAMES = ['Google Chrome', 'Microsoft Edge', 'Chromium']
