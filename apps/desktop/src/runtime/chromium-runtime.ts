import { join } from 'node:path'
import { createAddresses } from './addresses.ts'
import { createApplication, readSwitches } from './application.ts'
import { createChromiumGroups } from './chromium/chromium-groups.ts'
import { createProfile } from './chromium/profile.ts'
import { createCredentials } from './credentials.ts'
import { joinDesktopAfterWindow } from './desktop-after-window.ts'
import { createLogin } from './login.ts'
import { createNetwork } from './network.ts'
import { createPaths } from './paths.ts'
import { createIconForDesktop } from './pictures.ts'
import { createPower } from './power.ts'
import { createProcesses } from './processes.ts'
import type { ApplicationCalls, DesktopRuntime } from './runtime.ts'
import { createShellCalls } from './shell.ts'
import { THIS_SYSTEM } from './this-system.ts'
import type { UpdateFeed } from './updates/release.ts'
import { createUpdater } from './updates/updater.ts'

const windows =
  process.platform === 'win32' ? (await import('./windows/windows-runtime.ts')).windowsRuntime() : undefined

export type ApplicationFacts = {
  readonly name: string
  readonly version: string
  /** An installed copy, not a run from source. */
  readonly isPackaged: boolean
  /** Where package.json, the sources and the resources lie. */
  readonly folder: string
  readonly feed?: UpdateFeed
}

/** The desktop runtime over the Chromium, Chrome or Edge of this computer. Made once, by the main process. */
export function chromiumRuntime({
  name,
  version,
  isPackaged,
  folder,
  feed,
}: ApplicationFacts): DesktopRuntime {
  const platform = THIS_SYSTEM
  const switches = readSwitches(process.argv.slice(2))
  // For tests alone: every account of this computer can use the window through that port.
  if (!isPackaged && switches.has('vellora-debugging-port')) switches.add('remote-debugging-port', '0')
  const paths = createPaths({
    platform,
    name,
    applicationFolder: folder,
    chosenDataFolder: switches.value('user-data-dir'),
  })
  const iconForDesktop = createIconForDesktop(() => paths.folder('session data'))
  const desktop = joinDesktopAfterWindow(name, iconForDesktop)
  const shell = createShellCalls(windows?.tray ?? desktop)
  const profile = createProfile(() => paths.folder('session data'))
  const { whenReady, closeWindows, close, ...chromium } = createChromiumGroups({
    platform,
    sessionFolder: profile.folder,
    switches: switches.added,
    unseen: !isPackaged && switches.has('vellora-quiet-window'),
    hasTray: shell.hasTray,
    systemWindows: windows?.appWindows,
    isDesktopDark: desktop.isDark,
  })
  const network = createNetwork()
  const credentials = createCredentials()
  const { onQuitForUpdate, installerAtEnd, ...updates } = createUpdater({
    feed,
    version,
    folder: () => join(paths.folder('data'), 'updates'),
    fetch: network.fetch,
    application: () => application,
  })
  const application: ApplicationCalls = createApplication({
    platform,
    isPackaged,
    name,
    version,
    switches,
    dataFolder: () => paths.folder('data'),
    onOnlyInstance: profile.takeOver,
    whenReady,
    closeWindows,
    close: () => close().then(profile.discardPassing),
    onQuitForUpdate,
    installerAtEnd,
    blocksExit: credentials.areBusy,
  })
  return {
    ...chromium,
    application,
    paths,
    shell,
    notifications: windows?.tray.notifications ?? desktop.notifications,
    processes: createProcesses(),
    power: createPower(platform, windows?.keepSystemAwake),
    login: windows?.login ?? createLogin(platform),
    updates,
    credentials,
    addresses: createAddresses(platform, desktop.bus, () => paths.folder('data')),
    network,
  }
}
