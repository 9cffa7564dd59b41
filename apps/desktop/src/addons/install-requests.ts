import { ADDON_BASES } from '@vellora/records/addons/addon-download.ts'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { updateOf } from '@vellora/records/addons/addon-update.ts'
import type { InstallLimits } from '@vellora/records/addons/install-limits.ts'
import type { InstalledAddon } from '@vellora/records/addons/install-standings.ts'
import { type SentenceValues, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { type JobDeps, type JobNews, runInstall, runRemove, runUpdate } from './install-jobs.ts'
import { folderVersion, type InstallPlan, planInstall } from './install-plan.ts'
import type { AddonBases, PieceNeeds } from './shared-pieces.ts'

/** How one Add-on stands at the moment something is asked for it. */
export type RequestFacts = {
  readonly entry: AddonEntry | undefined
  readonly installed: InstalledAddon | undefined
  readonly isWorking: boolean
  readonly limits: InstallLimits
  readonly bases: AddonBases
}

export type AcceptedJob = {
  readonly kind: 'install' | 'update' | 'remove'
  readonly name: string
  /** Shown until its first step, unless it has to wait for another job. */
  readonly label: Wording
  readonly needs: PieceNeeds
  readonly run: (deps: JobDeps) => Promise<JobNews>
}

/** The job, or the sentence that says why there is none. */
export type Decision = AcceptedJob | { readonly refused: Wording }

const NOT_IN_LIST =
  'This Computer does not have that Add-on in its list. Open the Add-ons page again to get the list, then try again. Nothing was changed.'

export function decideInstall({ entry, installed, isWorking, limits, bases }: RequestFacts): Decision {
  if (!entry) return refused(NOT_IN_LIST)
  const { name } = entry
  if (installed) return refused('{name} is already installed on this Computer.', { name })
  if (isWorking) return refused('{name} is already on its way.', { name })
  const planned = planInstall(entry, limits)
  if (!planned.ok) return { refused: planned.words }
  const { plan } = planned
  const run = (deps: JobDeps) => runInstall(plan, deps)
  return (
    missingBase(plan, bases, 'installed') ?? {
      kind: 'install',
      name,
      label: sentence('Getting {name} ready', { name }),
      needs: plan,
      run,
    }
  )
}

export function decideUpdate({ entry, installed, isWorking, limits, bases }: RequestFacts): Decision {
  if (!installed) {
    return refused(
      isWorking
        ? 'It is still being installed. Wait until it is done.'
        : 'That Add-on is not installed on this Computer, so there is nothing to update. Nothing was changed.',
    )
  }
  if (isWorking) return refused('{name} is already on its way.', { name: installed.name })
  if (!entry) return refused(NOT_IN_LIST)
  const { name } = entry
  const planned = planInstall(entry, limits)
  if (!planned.ok) return { refused: planned.words }
  const { plan } = planned
  if (!updateOf(entry, installed.version)) {
    return refused('{name} is already at the version Vellora pins, {version}. Nothing was changed.', {
      name,
      version: installed.version,
    })
  }
  // On Windows, names that differ only in case are one folder.
  if (plan.kit.version.toLowerCase() === folderVersion(installed.version).toLowerCase()) {
    return refused(
      '{name} cannot be updated in this version of Vellora yet: the new version would be kept in the same place as the one on this Computer. Nothing was changed.',
      { name },
    )
  }
  const run = (deps: JobDeps) => runUpdate(plan, installed, deps)
  return (
    missingBase(plan, bases, 'updated') ?? {
      kind: 'update',
      name,
      label: sentence('Updating {name}', { name }),
      needs: plan,
      run,
    }
  )
}

export function decideRemove({ installed, isWorking }: RequestFacts): Decision {
  if (!installed) {
    return refused(
      isWorking
        ? 'It is still being installed. Wait until it is done, then remove it.'
        : 'That Add-on is not installed on this Computer. Nothing was changed.',
    )
  }
  const { name } = installed
  if (isWorking) return refused('{name} is busy. Wait until it is done.', { name })
  const run = (deps: JobDeps) => runRemove(installed, deps)
  return {
    kind: 'remove',
    name,
    label: sentence('Removing {name}', { name }),
    needs: { python: false, base: null },
    run,
  }
}

function missingBase({ entry, base }: InstallPlan, bases: AddonBases, done: 'installed' | 'updated') {
  if (base === null || bases[base]) return undefined
  const form =
    done === 'installed'
      ? '{name} cannot be installed in this version of Vellora yet: the {base} it comes with is not part of it yet. Nothing was changed.'
      : '{name} cannot be updated in this version of Vellora yet: the {base} it comes with is not part of it yet. Nothing was changed.'
  return refused(form, { name: entry.name, base: ADDON_BASES[base].name })
}

function refused(form: string, values?: SentenceValues) {
  return { refused: values ? sentence(form, values) : form }
}
