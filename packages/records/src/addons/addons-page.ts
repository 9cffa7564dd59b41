import type { GraphicsCard } from '../accounts/graphics-card.ts'
import { ownValue } from '../core/own-value.ts'
import { t } from '../core/words.ts'
import { ADDON_BASES, type AddonBase, type AddonDownload } from './addon-download.ts'
import { type AddonEntry, type AddonStep, addonSizeText } from './addon-entry.ts'
import type { InstallLimits } from './install-limits.ts'
import { costOf, type ToolCost } from './tool-cost.ts'

/** What this Computer has; null where it is not known. */
export type ComputerFacts = {
  readonly graphicsCard: GraphicsCard | null
  readonly vulkan: boolean | null
  readonly pythonReady: boolean
  readonly basesReady: readonly AddonBase[]
  /** Missing until the installer has reported them. */
  readonly limits?: InstallLimits
}

/** How far something has come; the fraction is null where it has no measure. */
export type AddonProgress = {
  readonly label: string
  readonly fraction: number | null
  /** It is a download, which a press can stop. */
  readonly canStop?: true
}

/** How an Add-on stands on this Computer. */
export type AddonStanding =
  | {
      readonly state: 'none'
      /** Whether its Tool Account turns Vellora away. */
      readonly closed?: true
    }
  | {
      readonly state: 'ready'
      readonly version?: string
      readonly updating?: AddonProgress
      readonly cannotStart?: true
      /** What the plan of its Tool Account does not allow. */
      readonly blocked?: readonly AddonStep[]
    }
  | ({ readonly state: 'working' } & AddonProgress)

/** The standings that are known, by the Add-ons' ids. */
export type AddonStandings = Readonly<Record<string, AddonStanding>>

/** What a Member does first to use an Add-on. */
export type CardAction = { readonly action: 'install' | 'sign_in' | 'add_key'; readonly label: string }

/** A download that several Add-ons share, fetched once. */
export type SharedDownload = { readonly mb: number; readonly name: string; readonly words: string }

export const ADDON_PYTHON = { name: 'Python', mb: 13.3 } as const

const PRICE_WORDS: Readonly<Record<ToolCost, string>> = {
  free: 'Free',
  on_plan: 'On your plan',
  paid: 'Paid per use',
}

/** Whether an Add-on comes with Vellora and needs no account. */
export function alwaysOn({ kind, account }: Pick<AddonEntry, 'kind' | 'account'>): boolean {
  return kind === 'built_in' && account === null
}

export function standingOf(entry: AddonEntry, standings: AddonStandings): AddonStanding {
  return ownValue(standings, entry.id) ?? { state: alwaysOn(entry) ? 'ready' : 'none' }
}

export function cardAction(entry: Pick<AddonEntry, 'kind' | 'account' | 'name'>): CardAction | undefined {
  if (alwaysOn(entry)) return undefined
  switch (entry.kind) {
    case 'install':
    case 'gpu':
      return { action: 'install', label: t('Install') }
    case 'sign_in':
    case 'built_in':
      return { action: 'sign_in', label: t('Sign in') }
    case 'key':
      return { action: 'add_key', label: t('Add your {name} key', { name: entry.name }) }
  }
}

export function priceWord(entry: Pick<AddonEntry, 'cost'>): string {
  return t(PRICE_WORDS[costOf(entry)])
}

/** The shared downloads that an Add-on needs and this Computer lacks. */
export function comesOnce(download: AddonDownload, computer: ComputerFacts): readonly SharedDownload[] {
  const { python, base } = download
  const missing = [
    ...(python && !computer.pythonReady ? [ADDON_PYTHON] : []),
    ...(base && !computer.basesReady.includes(base) ? [ADDON_BASES[base]] : []),
  ]
  return missing.map(({ mb, name }) => ({
    mb,
    name,
    words: t('+ {addonSizeText} once for {name}', { addonSizeText: addonSizeText(mb), name }),
  }))
}

/** The size of all that an Add-on downloads here, in words. */
export function downloadTotalWords(
  { download }: Pick<AddonEntry, 'download'>,
  computer: ComputerFacts,
): string | undefined {
  if (!download) return undefined
  return addonSizeText(comesOnce(download, computer).reduce((sum, { mb }) => sum + mb, download.mb))
}
