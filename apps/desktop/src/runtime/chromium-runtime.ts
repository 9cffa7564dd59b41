import { createAddresses } from './addresses.ts'
import { createApplication, readSwitches } from './application.ts'
import { createChromiumGroups } from './chromium/chromium-groups.ts'
import { createCredentials } from './credentials.ts'
import { createLogin } from './login.ts'
import { createNetwork } from './network.ts'
import { createNotifications } from './notifications.ts'
import { createPaths } from './paths.ts'
import { createIconForDesktop } from './pictures.ts'
import { createPower } from './power.ts'
import { createProcesses } from './processes.ts'
import type { DesktopRuntime, OperatingSystem } from './runtime.ts'
import { openSessionBus } from './session-bus.ts'
import { createShellCalls } from './shell.ts'
import { followTray } from './tray.ts'
import { createUpdater } from './updates.ts'

export type ApplicationFacts = {
  readonly name: string
  readonly version: string
  /** An installed copy, not a run from source. */
  readonly isPackaged: boolean
  /** Where package.json, the sources and the resources lie. */
  readonly folder: string
}

/** The desktop runtime over the Chromium, Chrome or Edge of this computer. Made once, by the main process. */
export function chromiumRuntime({ name, version, isPackaged, folder }: ApplicationFacts): DesktopRuntime {
  const platform = thisSystem()
  const switches = readSwitches(process.argv.slice(2))
  const bus = platform === 'linux' ? openSessionBus() : undefined
  const paths = createPaths({
    platform,
    name,
    applicationFolder: folder,
    chosenDataFolder: switches.value('user-data-dir'),
  })
  const iconForDesktop = createIconForDesktop(() => paths.folder('session data'))
  const { whenReady, closeWindows, close, ...chromium } = createChromiumGroups({
    platform,
    sessionFolder: () => paths.folder('session data'),
    switches: switches.added,
    unseen: !isPackaged && switches.has('vellora-quiet-window'),
    hasTray: followTray(bus),
  })
  return {
    ...chromium,
    application: createApplication({
      platform,
      isPackaged,
      name,
      version,
      switches,
      dataFolder: () => paths.folder('data'),
      whenReady,
      closeWindows,
      close,
    }),
    paths,
    shell: createShellCalls(bus, iconForDesktop),
    notifications: createNotifications(name, bus, iconForDesktop),
    processes: createProcesses(),
    power: createPower(platform),
    login: createLogin(platform),
    updates: createUpdater(),
    credentials: createCredentials(),
    addresses: createAddresses(platform, bus),
    network: createNetwork(),
  }
}

/** Other Unix systems have the desktops of Linux. */
function thisSystem(): OperatingSystem {
  return process.platform === 'win32' || process.platform === 'darwin' ? process.platform : 'linux'
}
