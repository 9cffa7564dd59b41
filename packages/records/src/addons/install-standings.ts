import { ownValue } from '../core/own-value.ts'
import type { AddonBase } from './addon-download.ts'
import type { AddonProgress, AddonStanding, AddonStandings, ComputerFacts } from './addons-page.ts'
import type { InstallLimits } from './install-limits.ts'
import { UNKNOWN_COMPUTER } from './routing/router-candidates.ts'

/** An Add-on that is on this Computer. */
export type InstalledAddon = {
  readonly id: string
  readonly name: string
  readonly version: string
  readonly installedAt: string
  /** Whether it runs on Vellora's own Python. */
  readonly python: boolean
  readonly base: AddonBase | null
}

/** How the Add-on installer of this Computer stands; its records are by the Add-ons' ids. */
export type AddonInstalls = {
  readonly installed: readonly InstalledAddon[]
  /** The jobs that run or wait for their turn. */
  readonly working: Readonly<Record<string, AddonProgress & { readonly update?: true }>>
  /** Why the last job failed. */
  readonly failed: Readonly<Record<string, string>>
  /** Why an installed Add-on does not start. */
  readonly cannotStart?: Readonly<Record<string, string>>
  readonly pythonReady: boolean
  readonly basesReady: readonly AddonBase[]
  readonly limits?: InstallLimits
  /** The last job that ended, and how many had by then. */
  readonly news: {
    readonly seq: number
    readonly id: string
    readonly kind: 'installed' | 'updated' | 'removed' | 'failed'
    readonly title: string
    readonly words: string
  } | null
}

/** Whether a job was accepted. How it ends is told by the installer's state. */
export type InstallAnswer = { readonly began: true } | { readonly began: false; readonly words: string }

type Installs = Pick<AddonInstalls, 'working' | 'cannotStart'> & {
  readonly installed: readonly Pick<InstalledAddon, 'id' | 'version'>[]
}

export function standingsFromInstalls(installs: Installs | undefined): AddonStandings {
  if (!installs) return {}
  const ready = installs.installed.map(addon => [addon.id, readyStanding(addon, installs)] as const)
  const isInstalled = new Set(ready.map(([id]) => id))
  const working = Object.entries(installs.working)
    .filter(([id, { update }]) => !(update && isInstalled.has(id)))
    .map(([id, job]) => [id, { state: 'working', ...progressOf(job) }] as const)
  return Object.fromEntries<AddonStanding>([...ready, ...working])
}

/** What the installer knows of this Computer, laid over what else is known. */
export function computerFromInstalls(
  installs: Pick<AddonInstalls, 'pythonReady' | 'basesReady' | 'limits'> | undefined,
  known: ComputerFacts = UNKNOWN_COMPUTER,
): ComputerFacts {
  if (!installs) return known
  const { pythonReady, basesReady, limits } = installs
  return { ...known, pythonReady, basesReady, ...(limits && { limits }) }
}

function progressOf({ update: _, ...progress }: AddonInstalls['working'][string]): AddonProgress {
  return progress
}

function readyStanding({ id, version }: Installs['installed'][number], installs: Installs): AddonStanding {
  const job = ownValue(installs.working, id)
  return {
    state: 'ready',
    version,
    ...(job?.update && { updating: progressOf(job) }),
    ...(ownValue(installs.cannotStart, id) !== undefined && { cannotStart: true }),
  }
}
