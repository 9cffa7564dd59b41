import type { AddonBase } from './addon-download.ts'
import { type AddonEntry, isDownload, isPinned } from './addon-entry.ts'

/** Why an Add-on cannot be had here: it is built for another system, could not be checked, or is built in and lacks a part. */
export type InstallBlock = 'other_system' | 'not_pinned' | 'lacks_part'

/** What this version of Vellora cannot fetch or run on this Computer, whatever the catalogue offers. */
export type InstallLimits = {
  /** Every download Add-on is a Windows x64 build. */
  readonly otherSystem: boolean
  /** The shared pieces that have no fingerprints. */
  readonly unpinned: readonly ('python' | AddonBase)[]
  /** The built-in Add-ons whose first-use downloads cannot be had. */
  readonly builtIn: readonly string[]
}

export const NO_LIMITS: InstallLimits = { otherSystem: false, unpinned: [], builtIn: [] }

/** Why an Add-on can't be fetched here; `undefined` when it can, or while the limits are not known. */
export function installBlock(entry: AddonEntry, limits: InstallLimits | undefined): InstallBlock | undefined {
  const { id, download } = entry
  if (!limits || !download) return undefined
  if (!isDownload(entry)) return limits.builtIn.includes(id) ? 'lacks_part' : undefined
  if (limits.otherSystem) return 'other_system'
  const lacksPiece = limits.unpinned.some(piece =>
    piece === 'python' ? download.python : piece === download.base,
  )
  return lacksPiece || !isPinned(entry) ? 'not_pinned' : undefined
}
