import type { RuleResult } from '../core/parsed.ts'
import { type Language, spokenIn } from '../core/words.ts'
import {
  checkAccessChange,
  checkRemoval,
  lastManagerText,
  type RosterEntry,
  type RosterRefusal,
} from './members.ts'
import type { MemberAccess } from './page.ts'

export type RosterChange =
  | { readonly kind: 'access'; readonly memberId: string; readonly to: MemberAccess }
  | { readonly kind: 'remove'; readonly memberId: string }

export type ChangedRoster = { readonly leaving: boolean; readonly roster: readonly RosterEntry[] }

export function keepsAManager(roster: readonly RosterEntry[]): boolean {
  return roster.some(entry => entry.access === 'manager')
}

/** A Page's people after a change, or the rule that forbids it. */
export function rosterAfter(
  roster: readonly RosterEntry[],
  askerId: string,
  change: RosterChange,
): RuleResult<ChangedRoster, RosterRefusal> {
  const { memberId } = change
  if (change.kind === 'remove') {
    const removal = checkRemoval(roster, askerId, memberId)
    if (!removal.ok) return removal
    const { leaving } = removal.value
    return { ok: true, value: { leaving, roster: roster.filter(entry => entry.userId !== memberId) } }
  }
  const changed = checkAccessChange(roster, askerId, memberId, change.to)
  if (!changed.ok) return changed
  const { to: access } = changed.value
  const after = roster.map(entry => (entry.userId === memberId ? { ...entry, access } : entry))
  return { ok: true, value: { leaving: false, roster: after } }
}

/** The sentence in a given language, whatever the words language is. */
export function lastManagerLine(language: Language): string {
  return spokenIn(language, () => lastManagerText(false))
}
