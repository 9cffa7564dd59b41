import type { AddonInstaller } from '../../addons/addon-installer.ts'
import { READ_ADDONS } from '../../addons/addons-source.ts'
import type { CatalogueKeeper } from '../../addons/catalogue-keeper.ts'
import { ADDON_INSTALLS_CHANNELS, ADDONS_CHANNELS } from '../../addons/window-calls.ts'
import type { NotNowKeeper } from '../../keepers/not-now-keeper.ts'
import { longWorkWhile } from '../shell/long-work.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

type VulkanAnswer = () => Promise<boolean | undefined>

export function serveAddons(
  link: WindowLink,
  catalogue: CatalogueKeeper | undefined,
  notNow: NotNowKeeper,
  vulkan: VulkanAnswer,
): void {
  link.handleWindowCalls(addonsHandlers(catalogue, notNow, vulkan))
}

export function serveAddonInstalls(link: WindowLink, installer: AddonInstaller): void {
  const setLongWork = longWorkWhile('addon')
  link.handleWindowCalls(addonInstallsHandlers(installer))
  installer.onChange(state => {
    setLongWork(Object.keys(state.working).length > 0)
    link.tellEveryWindow(ADDON_INSTALLS_CHANNELS.changed, state)
  })
}

export function addonsHandlers(
  catalogue: CatalogueKeeper | undefined,
  notNow: NotNowKeeper,
  vulkan: VulkanAnswer,
): WindowHandlers {
  const online = answeringFrom(catalogue, READ_ADDONS)
  return handlersOf(ADDONS_CHANNELS, {
    catalogue: online(READ_ADDONS, keeper => keeper.open()),
    ...passingOnTo(catalogue, READ_ADDONS)({ copy: ['read the Add-ons kept on this computer'] }),
    vulkan: async () => (await vulkan()) ?? null,
    notNow: notNow.read,
    sayNotNow: notNow.say,
  })
}

export function addonInstallsHandlers({
  state,
  install,
  update,
  remove,
  cancel,
}: AddonInstaller): WindowHandlers {
  return handlersOf(ADDON_INSTALLS_CHANNELS, { state, install, update, remove, cancel })
}
