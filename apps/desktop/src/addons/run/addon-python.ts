import type { InstalledAddon } from '@vellora/records/addons/install-standings.ts'
import { programEnvironment } from '../../first-use/program-environment.ts'
import { addonFolderOf } from '../install-plan.ts'
import { ADDON_SITE_VARIABLE, addonSiteFolder } from '../private-python.ts'

/** The installed Add-ons as a making job gets them: their root, and the folder of each by its id. */
export type AddonFolders = { readonly root: string; readonly folders: Readonly<Record<string, string>> }

/** The folder inside an Add-on's into which Vellora writes its own scripts. */
export const SCRIPTS_FOLDER = 'vellora'

/** Keeps the model libraries from fetching anything during a run. */
export const OFFLINE_MODELS = { HF_HUB_OFFLINE: '1', TRANSFORMERS_OFFLINE: '1' } as const

export function addonFoldersOf(
  root: string,
  installed: readonly Pick<InstalledAddon, 'id' | 'version'>[],
): AddonFolders {
  return { root, folders: Object.fromEntries(installed.map(addon => [addon.id, addonFolderOf(root, addon)])) }
}

/** The whole environment of a Python run of the Add-on in `folder`. */
export function pythonEnv(
  folder: string,
  settings: Readonly<Record<string, string>> = {},
  environment: NodeJS.ProcessEnv = process.env,
): Record<string, string> {
  return programEnvironment(environment, { [ADDON_SITE_VARIABLE]: addonSiteFolder(folder), ...settings })
}
