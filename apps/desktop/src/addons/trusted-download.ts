import type { AddonDownload } from '@vellora/records/addons/addon-download.ts'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { isNewerVersion } from '@vellora/records/addons/addon-update.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import type { Updater } from '../runtime/runtime.ts'

/**
 * An entry as the online service sent it, but with nothing to download that Vellora doesn't vouch for: what is not
 * signed comes as Vellora's own list has it, and an Add-on that isn't in there has no files.
 */
export function withTrustedDownload(entry: AddonEntry, isSigned: Updater['isSigned']): AddonEntry {
  const { id, version, download, signature = '' } = entry
  if (!download) return entry
  const own = DAY_ONE_ADDONS.find(addon => addon.id === id)
  const isOutdated = own !== undefined && isNewerVersion(version, own.version)
  if (!isOutdated && isSigned(signedDownload(id, version, download), signature)) return entry
  if (own) return { ...entry, kind: own.kind, version: own.version, download: own.download }
  const { when, mb, python, base } = download
  return { ...entry, download: { when, mb, python, base, files: [] } }
}

/** It names the Add-on and its version, so that one Add-on's files cannot pass as another's. */
export function signedDownload(
  id: string,
  version: string,
  { python, base, files, pip }: AddonDownload,
): Buffer {
  const pins = files.map(({ url, sha256, bytes = null, path = null }) => [url, sha256, bytes, path])
  return Buffer.from(
    JSON.stringify(['Vellora Add-on', id, version, python, base, pins, pip?.requirements ?? null]),
  )
}
