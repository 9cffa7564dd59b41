import { win32 } from 'node:path'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'

const WINDOWS_FOLDERS = ['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA']
const WINDOWS_BROWSERS = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
]
const MAC_BROWSERS = ['Google Chrome', 'Microsoft Edge', 'Chromium']
/** The headless shell comes first: it draws a film in two thirds of the time. */
const LINUX_BROWSERS = [
  'chromium-headless-shell',
  'google-chrome',
  'google-chrome-stable',
  'chromium',
  'chromium-browser',
  'microsoft-edge',
]

export function findFilmBrowser(given?: string): string {
  const found = filmBrowserIfAny(given)
  if (found) return found
  throw new PermanentStepFailure(
    "Vellora could not find a browser (Chrome or Edge) on this computer to go through the film's page in, so the self-check cannot run. Installing Chrome or Edge puts one there.",
  )
}

export function filmBrowserIfAny(given?: string): string | undefined {
  return [...(given ? [given] : []), ...usualPlaces()].find(isFile)
}

function usualPlaces(): readonly string[] {
  switch (process.platform) {
    case 'win32':
      return WINDOWS_FOLDERS.flatMap(name => process.env[name] || []).flatMap(folder =>
        WINDOWS_BROWSERS.map(program => win32.join(folder, program)),
      )
    case 'darwin':
      return MAC_BROWSERS.map(name => `/Applications/${name}.app/Contents/MacOS/${name}`)
    default:
      return LINUX_BROWSERS.map(name => `/usr/bin/${name}`)
  }
}
