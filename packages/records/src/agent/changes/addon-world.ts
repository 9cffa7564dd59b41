/*
 * Describes the Add-ons and this Computer together, and words one Add-on's standing as a line for
 * the agent. The same test of what can be installed decides both whether that line offers
 * install_addon and, for a removal elsewhere, whether it can be undone. Nothing here changes an
 * install; it only reads the world it is given.
 */
import { type AddonEntry, isDownload, isPinned } from '../../addons/addon-entry.ts'
import { updateOf } from '../../addons/addon-update.ts'
import { type ComputerFacts, downloadTotalWords } from '../../addons/addons-page.ts'
import { installBlock } from '../../addons/install-limits.ts'
import type { AddonInstalls, InstalledAddon } from '../../addons/install-standings.ts'
import { canRunHere } from '../../addons/routing/router-candidates.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { ownValue } from '../../core/own-value.ts'
import { isText } from '../../core/parsed.ts'

/** What there is to install, and how this Computer stands. */
export type AddonWorld = {
  /**
   * Pulled Add-ons may be among them, so being in this list does not mean being offered.
   */
  readonly entries: readonly AddonEntry[]
  readonly installs: Pick<AddonInstalls, 'working' | 'failed' | 'cannotStart'> & {
    readonly installed: readonly Pick<InstalledAddon, 'id' | 'name' | 'version'>[]
  }
  readonly computer: ComputerFacts
}

/** Whether an Add-on can be downloaded and used here. */
export function isInstallable(entry: AddonEntry, computer: ComputerFacts): boolean {
  // Every condition must hold; a pulled Add-on fails at the first, even where it is still
  // installed.
  const { status, download } = entry
  return (
    status.state === 'listed' &&
    isDownload(entry) &&
    download !== null &&
    isPinned(entry) &&
    !installBlock(entry, computer.limits) &&
    canRunHere(entry, computer)
  )
}

/** An Add-on and how it stands here, as the agent reads it. */
export function addonLine(entry: AddonEntry, { installs, computer }: AddonWorld): string {
  const { id, name, oneLine } = entry
  const installed = installs.installed.find(addon => addon.id === id)
  const update = installed && updateOf(entry, installed.version)
  const size = downloadTotalWords(entry, computer)
  // ownValue keeps an id such as constructor from finding what every object inherits, which would
  // look like a running job.
  const job = ownValue(installs.working, id)
  const failed = ownValue(installs.failed, id)
  // Parts that do not apply come out as false or undefined and are filtered away, so several can
  // stand side by side: a tool may be not installed, 42% done and failed on its last try.
  const parts = [
    installed && `installed, version ${quoted(installed.version)}`,
    update &&
      `an update is ready: ${quoted(update.to)}${size === undefined ? '' : `, a download of ${size}`} (update_addon)`,
    !installed &&
      (isInstallable(entry, computer)
        ? `not installed; a download of ${size} (install_addon)`
        : 'not offered on this Computer (its graphics card cannot run it, or its download is not ready)'),
    job && `being ${doingWord(job, installed !== undefined)} now${percentDone(job)}`,
    failed && `its last try did not work: ${quoted(failed)}`,
    ownValue(installs.cannotStart, id) !== undefined &&
      'installed but cannot start on this Computer, so Vellora uses its Stand-in',
  ].filter(isText)
  return `- ${id}: ${name} (${oneLine})${parts.length === 0 ? '' : ` - ${parts.join('; ')}`}`
}

type Job = AddonWorld['installs']['working'][string]

/**
 * A job only says whether it is an update. For the others the present state tells the direction:
 * work on an installed Add-on is its removal, on a missing one its install.
 */
function doingWord({ update }: Job, isInstalled: boolean): string {
  if (update) return 'updated'
  return isInstalled ? 'removed' : 'installed'
}

function percentDone({ fraction }: Job): string {
  // A null fraction means that the progress is not known, so no number is given; 0.424 reads as
  // 42% done.
  return fraction === null ? '' : `, ${Math.round(fraction * 100)}% done`
}
