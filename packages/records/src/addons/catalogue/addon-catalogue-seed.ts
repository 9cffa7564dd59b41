import type { AddonEntry } from '../addon-entry.ts'
import { ACCOUNT_ADDONS } from './seed-accounts.ts'
import { BUILT_IN_ADDONS } from './seed-built-in.ts'
import { DOWNLOAD_ADDONS, LATER_ADDONS } from './seed-downloads.ts'

/**
 * The first content of the Add-ons catalogue. The online service sends it; the application takes from here what its
 * Add-ons download.
 */
export const DAY_ONE_ADDONS: readonly AddonEntry[] = [
  ...BUILT_IN_ADDONS,
  ...DOWNLOAD_ADDONS,
  ...ACCOUNT_ADDONS,
  ...LATER_ADDONS,
]
