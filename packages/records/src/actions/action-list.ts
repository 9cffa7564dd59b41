import { wordsLanguage } from '../core/words.ts'
import type { MemberAccess } from '../people/page.ts'
import { CHANGES } from './action-list-changes.ts'
import type { ActionEntry, ListedEntry, NeverEntry } from './action-list-entries.ts'
import { READS } from './action-list-reads.ts'
import { NEVER_THE_AGENTS, NOT_MOVED_YET } from './action-list-waiting.ts'

/** All that the agent may ask for, in the order in which it is shown. */
export const ACTION_LIST: readonly ListedEntry[] = [...READS, ...CHANGES]

export function findAction(name: string): ActionEntry | undefined {
  return [...ACTION_LIST, ...NOT_MOVED_YET, ...NEVER_THE_AGENTS].find(entry => entry.name === name)
}

export function isNever(entry: ActionEntry): entry is NeverEntry {
  return 'why' in entry
}

export function isListed(entry: ActionEntry): entry is ListedEntry {
  return ACTION_LIST.some(listed => listed === entry)
}

/** An entry that the program itself names; a wrong name is a fault of the program. */
export function listedAction(name: string): ListedEntry {
  const entry = ACTION_LIST.find(listed => listed.name === name)
  if (!entry) throw new Error(`"${name}" is not on the Action list.`)
  return entry
}

/** The Page role that an action asks, for the records that ask the same. */
export function entryAccess(name: string): MemberAccess {
  const { access } = listedAction(name)
  if (access === 'maker' || access === 'self') throw new Error(`"${name}" is not asked of a Member's access.`)
  return access
}

/** The words of an action's card, which the window's own dialogs say too. */
export function entryWords(name: string): {
  readonly question: string
  readonly button: string
  readonly leave: string
} {
  const { card } = listedAction(name)
  if (!card) throw new Error(`"${name}" is a read: it has no card.`)
  const language = wordsLanguage()
  return { question: card.question[language], button: card.button[language], leave: card.leave[language] }
}
