import type { RouterWorld } from '@vellora/records/addons/routing/router-candidates.ts'
import type { LackingTools } from '@vellora/records/addons/routing/stand-in-making.ts'
import { type AddonInstaller, createAddonInstaller } from '../../addons/addon-installer.ts'
import { onlineAddons } from '../../addons/addons-source.ts'
import { type CatalogueKeeper, createCatalogueKeeper } from '../../addons/catalogue-keeper.ts'
import { comfyUiBase } from '../../addons/comfyui-base.ts'
import { computerLacks } from '../../addons/computer-lacks.ts'
import { lyricTimingReady } from '../../addons/lyric-timing-ready.ts'
import { playedComputer } from '../../addons/played-computer.ts'
import { routerWorld } from '../../addons/router-world.ts'
import { addonFoldersOf } from '../../addons/run/addon-python.ts'
import { addonSelfChecks } from '../../addons/run/self-checks.ts'
import { ONNXRUNTIME_KIT } from '../../first-use/kits.ts'
import { builtInsThatCannotRun } from '../../first-use/kits-of-steps.ts'
import { createNotNowKeeper, createOfferKeeper, type NotNowKeeper } from '../../keepers/not-now-keeper.ts'
import type { WorkerHostDeps } from '../../making/worker-host.ts'
import { readVulkanAnswer, VULKAN_ANSWER_FILE } from '../../programs/vulkan-answer.ts'
import { serveAddonInstalls, serveAddons } from '../handlers/addons.ts'
import type { WiringContext } from './context.ts'
import type { WiredAccounts } from './wire-accounts.ts'

export type WiredAddons = {
  readonly installer: AddonInstaller
  /** All that decides which tool makes a step; `undefined` without a copy of the catalogue. */
  readonly world: () => Promise<RouterWorld | undefined>
  readonly lacking: () => Promise<LackingTools>
  /** The switch offers that were answered. */
  readonly offers: NotNowKeeper
  /** The installed Add-ons, for a making job that is about to start. */
  readonly folders: NonNullable<WorkerHostDeps['addons']>
}

const ADDONS_FOLDER = 'Addons'
const REFRESH_BEFORE_WORK = { maxAgeMs: 15 * 60_000, waitMs: 4_000 }

/** The Add-ons catalogue, the installer, and the world in which steps get their tools. */
export function wireAddons(context: WiringContext, accounts: WiredAccounts): WiredAddons {
  const { link, session, dataFile, dataPath } = context
  const logger = context.log('session')
  const catalogue = startCatalogue(context)
  const installer = startInstaller(context, accounts, catalogue)
  serveAddonInstalls(link, installer)
  const notNow = createNotNowKeeper({
    session,
    store: dataFile('addon-not-now.json'),
    logger,
    what: "The Add-ons suggestions' Not now",
  })
  const vulkan = () => readVulkanAnswer(dataPath(VULKAN_ANSWER_FILE))
  serveAddons(link, catalogue, notNow, vulkan)

  const world = () =>
    routerWorld({
      catalogue: async () => (await catalogue?.copy()) ?? undefined,
      async toolAccounts() {
        const { keeper } = accounts.tools
        if (keeper.state().phase === 'looking') await keeper.refresh()
        return keeper.state()
      },
      installs: () => installer.checked().then(installer.state),
      graphicsCard: accounts.graphicsCard.kept,
      vulkan,
    })
  const refreshCatalogue = async () => catalogue?.refresh(REFRESH_BEFORE_WORK)

  return {
    installer,
    world,
    lacking: computerLacks({ world, refreshCatalogue, log: logger.warn }),
    offers: createOfferKeeper({ session, store: dataFile('addon-offers.json'), logger }),
    async folders(post, signal) {
      await lyricTimingReady(installer, post, signal, context.log('making').warn)
      return addonFoldersOf(dataPath(ADDONS_FOLDER), (await installer.state()).installed)
    },
  }
}

function startCatalogue({ runtime, session, fromOnline, dataFile, log, atQuit }: WiringContext) {
  const source = fromOnline(onlineAddons)
  if (!source) return undefined
  const store = dataFile('addons-catalogue.json')
  const { isSigned } = runtime.updates
  const catalogue = createCatalogueKeeper({ source, store, session, isSigned, logger: log('session') })
  catalogue.start()
  atQuit(catalogue.stop)
  return catalogue
}

function startInstaller(
  { runtime, fetch, dataFile, dataPath, log, atQuit }: WiringContext,
  { heartbeat }: WiredAccounts,
  catalogue: CatalogueKeeper | undefined,
): AddonInstaller {
  const root = dataPath(ADDONS_FOLDER)
  const installer = createAddonInstaller({
    root,
    entries: async () => (await catalogue?.copy())?.entries ?? [],
    store: dataFile('installed-addons.json'),
    bases: {
      onnxruntime: { root: dataPath('FirstUse'), kit: ONNXRUNTIME_KIT, removeWhenUnused: false },
      comfyui: comfyUiBase(root),
    },
    checks: addonSelfChecks(root),
    builtInsLacking: builtInsThatCannotRun,
    download: { fetch },
    log: log('session').warn,
    onInstalledChanged: () => void heartbeat?.beatNow(),
    ...playedComputer(runtime.application.isPackaged, process.env),
  })
  atQuit(installer.stop)
  return installer
}
