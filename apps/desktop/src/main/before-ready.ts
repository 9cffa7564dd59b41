import { join } from 'node:path'
import { readComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import { addWords, type Language } from '@vellora/records/core/words.ts'
import { readJsonFileNow } from '../files/json-file.ts'
import type { DesktopRuntime } from '../runtime/runtime.ts'
import { fileLogger } from './file-logger.ts'
import { widenPathForMac } from './mac-path.ts'
import { registerManualMediaScheme } from './media/media-scheme.ts'
import { staysUnseen } from './shell/quiet-window.ts'
import { windowLanguage } from './shell/window-chrome.ts'
import { registerWithWindows } from './shell/windows-registration.ts'
import { STAND_IN_TRUST_FILE, standInTrustSwitch } from './stand-in-trust.ts'
import { keepGoingAfterUncaughtErrors } from './uncaught-errors.ts'
import { windowSpeaks } from './window-calls/window-words.ts'

/** Facts that are decided at start and hold for the whole run. */
export type StartFacts = {
  /** The window stays hidden and muted. */
  readonly unseen: boolean
  readonly language: Language
  /** Lines for a log that is not there yet. */
  readonly windowsProblems: readonly string[]
}

/** The set-up that must happen before the runtime is ready. Its order matters. */
export async function prepareStart(runtime: DesktopRuntime): Promise<StartFacts> {
  widenPathForMac(process.env, process.platform)
  const { application, paths } = runtime
  const unseen = staysUnseen(application)
  if (unseen) keepUnseenWindowAwake(application)
  if (!application.isPackaged && !application.hasSwitch('user-data-dir')) {
    paths.setDataFolder(join(paths.folder('app data'), 'VelloraDev'))
  }
  trustStandIns(runtime)
  registerManualMediaScheme(runtime.scheme)
  keepGoingAfterUncaughtErrors(process, fileLogger(join(paths.folder('logs'), 'main.log')))
  const language = await setWindowLanguage(runtime)
  return { unseen, language, windowsProblems: registerWithWindows(runtime) }
}

function keepUnseenWindowAwake({ addSwitch }: DesktopRuntime['application']) {
  addSwitch('disable-features', 'CalculateNativeWinOcclusion')
  addSwitch('disable-backgrounding-occluded-windows')
  addSwitch('mute-audio')
}

function trustStandIns({ application, paths }: DesktopRuntime) {
  if (application.isPackaged) return
  const file = readJsonFileNow(join(paths.folder('data'), STAND_IN_TRUST_FILE))
  const keys = standInTrustSwitch(application.isPackaged, file)
  if (keys) application.addSwitch('ignore-certificate-errors-spki-list', keys)
}

/** Another language takes effect by a restart, so this one holds for the run. */
async function setWindowLanguage({ application, paths }: DesktopRuntime): Promise<Language> {
  const { language } = readComputerSettings(
    readJsonFileNow(join(paths.folder('data'), COMPUTER_SETTINGS_FILE)),
  )
  application.addSwitch('lang', windowLanguage(language))
  // The tables are many files, and an English start is quicker without them.
  if (language === 'he') addWords('he', (await import('@vellora/hebrew/he.ts')).HEBREW)
  windowSpeaks(language)
  return language
}

export const COMPUTER_SETTINGS_FILE = 'computer-settings.json'
