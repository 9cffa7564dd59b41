import type { GraphicsCard } from '@vellora/records/accounts/graphics-card.ts'
import type { ToolAccount, ToolAccountStatus } from '@vellora/records/accounts/tool-accounts.ts'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import {
  type AddonInstalls,
  computerFromInstalls,
  standingsFromInstalls,
} from '@vellora/records/addons/install-standings.ts'
import { type RouterWorld, UNKNOWN_COMPUTER } from '@vellora/records/addons/routing/router-candidates.ts'
import { standingsFromToolAccounts } from '@vellora/records/addons/tool-account-standings.ts'
import { builtInsThatCannotRun } from '../first-use/kits-of-steps.ts'

type ToolAccountsNow =
  | { readonly phase: 'looking' }
  | {
      readonly phase: 'ready'
      readonly statuses: Readonly<Partial<Record<ToolAccount, ToolAccountStatus>>>
      readonly signingIn: readonly ToolAccount[]
    }

export type RouterWorldSources = {
  /** This Computer's copy; the online service is not asked. */
  readonly catalogue: () => Promise<{ readonly entries: readonly AddonEntry[] } | undefined>
  readonly toolAccounts: () => Promise<ToolAccountsNow>
  readonly installs: () => Promise<AddonInstalls | undefined>
  readonly graphicsCard: () => GraphicsCard | undefined
  readonly vulkan: () => Promise<boolean | undefined>
}

const CANNOT_START = { state: 'ready', cannotStart: true } as const

/** The tools as they stand on this Computer now. There is no world without a copy of the catalogue. */
export async function routerWorld(sources: RouterWorldSources): Promise<RouterWorld | undefined> {
  const entries = (await sources.catalogue())?.entries ?? []
  if (entries.length === 0) return undefined
  const [accounts, installs, vulkan = null] = await Promise.all([
    sources.toolAccounts(),
    sources.installs(),
    sources.vulkan(),
  ])
  const ready = accounts.phase === 'ready' ? accounts : undefined
  const facts = { ...UNKNOWN_COMPUTER, graphicsCard: sources.graphicsCard() ?? null, vulkan }
  return {
    entries,
    standings: {
      ...(ready && standingsFromToolAccounts(ready.statuses, ready.signingIn)),
      ...standingsFromInstalls(installs),
      ...Object.fromEntries((await builtInsThatCannotRun()).map(id => [id, CANNOT_START])),
    },
    ...(ready && { accounts: ready.statuses }),
    computer: computerFromInstalls(installs, facts),
  }
}
