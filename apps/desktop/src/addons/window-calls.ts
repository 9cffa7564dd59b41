import type { CatalogueView } from '@vellora/records/addons/addon-entry.ts'
import type { AddonInstalls, InstallAnswer } from '@vellora/records/addons/install-standings.ts'
import type { NotNowRecord } from '@vellora/records/people/not-now.ts'
import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

/** The window's calls about the Add-ons catalogue. */
export const ADDONS_CHANNELS = {
  /** As the online service has it now, else this Computer's copy. */
  catalogue: tryCall<[], CatalogueView>('addons:catalogue'),
  copy: tryCall<[], CatalogueView | null>('addons:copy'),
  /** Whether the graphics card ran the installer's tools; null until a making has tried. */
  vulkan: call<[], boolean | null>('addons:vulkan'),
  notNow: call<[], NotNowRecord>('addons:not-now'),
  sayNotNow: call<[pageId: string, addonId: string], NotNowRecord>('addons:say-not-now'),
}

/**
 * The window's calls to the installer. It sends only an id: addresses and fingerprints come from the main process's
 * copy of the catalogue.
 */
export const ADDON_INSTALLS_CHANNELS = {
  state: call<[], AddonInstalls>('addons:installs'),
  install: call<[addonId: string], InstallAnswer>('addons:install'),
  update: call<[addonId: string], InstallAnswer>('addons:update'),
  remove: call<[addonId: string], InstallAnswer>('addons:remove'),
  cancel: call<[addonId: string], boolean>('addons:cancel'),
  changed: push<AddonInstalls>('addons:installs-changed'),
}
