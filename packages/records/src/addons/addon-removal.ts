import type { AddonEntry } from './addon-entry.ts'
import { standInFor } from './routing/stand-in.ts'

/** What takes over the steps of an Add-on that is removed. */
export type RemovalStandIn = {
  /** For `t`. */
  readonly uses: string
  /** Whether the Add-on works in Hebrew, and what takes over does not. */
  readonly englishOnly: boolean
}

/** The Add-ons whose work passes to something other than a step's Stand-in. */
const KNOWN_STAND_INS: ReadonlyMap<string, string> = new Map([
  ['earshot', 'the normal Checks, without the listening check'],
])
const FREE_BUILT_IN_WAY = 'the free Built-in way'

export function standInParts(
  entry: Pick<AddonEntry, 'id' | 'steps' | 'hebrew'>,
  entries: readonly AddonEntry[],
): RemovalStandIn {
  const made = entry.steps.find(({ improves }) => !improves)
  const standIn = made && standInFor(made.step)
  const known = KNOWN_STAND_INS.get(entry.id)
  if (known !== undefined || !standIn || !isListed(standIn.addonId, entries)) {
    return { uses: known ?? FREE_BUILT_IN_WAY, englishOnly: false }
  }
  return { uses: standIn.uses, englishOnly: entry.hebrew && !standIn.hebrew }
}

/** Whether the Add-on is offered; a way of Vellora's own always is. */
function isListed(addonId: string | null, entries: readonly AddonEntry[]): boolean {
  return addonId === null || entries.some(({ id, status }) => id === addonId && status.state === 'listed')
}
