import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'

/** An Add-on that the window can name and draw without reading the catalogue. */
export function knownAddon(id: string | null): AddonEntry | undefined {
  return DAY_ONE_ADDONS.find(addon => addon.id === id)
}
