import { type AddonEntry, isDownload, isPinned } from './addon-entry.ts'

/** The versions that an update of an installed Add-on leads from and to. */
export type AddonUpdate = { readonly from: string; readonly to: string }

const DOTTED_NUMBER = /(?<!\d)\d+(?:\.\d+)+/

/**
 * Whether the version that the catalogue pins counts as newer than the installed one. Two versions that cannot be
 * compared are taken for an update, since the catalogue's is the one that is wanted.
 */
export function isNewerVersion(installed: string, pinned: string): boolean {
  if (installed === pinned) return false
  const from = numbersOf(installed)
  const to = numbersOf(pinned)
  if (!from || !to) return true
  for (let place = 0; place < Math.max(from.length, to.length); place += 1) {
    const [now = 0, next = 0] = [from[place], to[place]]
    if (now !== next) return next > now
  }
  return true
}

/** The update that an installed Add-on can have. */
export function updateOf(entry: AddonEntry, installed: string): AddonUpdate | undefined {
  const { status, download, version } = entry
  if (status.state !== 'listed' || !isDownload(entry) || !download || !isPinned(entry)) return undefined
  return isNewerVersion(installed, version) ? { from: installed, to: version } : undefined
}

function numbersOf(version: string): readonly number[] | undefined {
  return DOTTED_NUMBER.exec(version)?.[0].split('.').map(Number)
}
