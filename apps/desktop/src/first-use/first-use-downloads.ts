/*
 * Lists the name and size of each download still to come, for steps or for kits.
 */
import type { FirstUseDownload } from '@vellora/records/costs/cost-ok.ts'
import { type FirstUseKit, kitBytes, missingKits } from './kit-records.ts'
import { type KitStep, kitName, kitsOf } from './kits-of-steps.ts'
import { standInFolder } from './step-kits.ts'

/** What making these steps will download, for the receipt that asks for an OK. */
export async function firstUseDownloadsOf(
  root: string,
  steps: readonly KitStep[],
): Promise<readonly FirstUseDownload[]> {
  // Steps may share a kit; the set keeps it once, at its first use.
  return missingDownloads(root, [...new Set(steps.flatMap(kitsOf))])
}

export async function missingDownloads(
  root: string,
  wanted: readonly FirstUseKit[],
): Promise<readonly FirstUseDownload[]> {
  const kits = wanted.filter(kit => !standInFolder(kit))
  const missing = await missingKits(root, kits)
  const downloads = missing.kits.map(kit => ({ name: kitName(kit), bytes: kitBytes(kit) }))
  // A kit with no known sizes adds up to 0 and is left out.
  return downloads.filter(({ bytes }) => bytes > 0)
}
