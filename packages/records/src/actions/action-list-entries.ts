import type { MemberAccess } from '../people/page.ts'

/** One text in both languages. */
export type WordPair = { readonly en: string; readonly he: string }

export type ActionKind = 'read' | 'change' | 'delete' | 'publish' | 'spend'

/** Who may ask: a role on the Page, the Post's Maker, or anybody for their own things. */
export type ActionAccess = MemberAccess | 'self' | 'maker'

export type ActionArea =
  | 'library'
  | 'calendar'
  | 'pipelines'
  | 'posts'
  | 'making'
  | 'stats'
  | 'channels'
  | 'page'
  | 'members'
  | 'addons'
  | 'connections'
  | 'computer'
  | 'you'
  | 'bell'

/** The screens that a refusal may open. */
export type ActionScreen =
  | 'home'
  | 'calendar'
  | 'pipelines'
  | 'library'
  | 'stats'
  | 'members'
  | 'page_settings'
  | 'addons'
  | 'connections'
  | 'settings'

export type CardWords = { readonly question: WordPair; readonly button: WordPair; readonly leave: WordPair }

export type PutBack =
  | { readonly way: 'nothing_changes' | 'cannot' }
  | { readonly way: 'undo' | 'by_hand'; readonly how: WordPair }

/** A read or a change that the agent may ask for. */
export type ListedEntry = {
  readonly name: string
  readonly kind: ActionKind
  readonly access: ActionAccess
  /** Whether its card always needs the Member's OK. */
  readonly alwaysAsks: boolean
  readonly area: ActionArea
  /** What it gives or does, said to the agent. */
  readonly says: string
  /** The action as a refusal names it to the Member. */
  readonly doing: WordPair
  readonly card: CardWords | null
  readonly putBack: PutBack
  /** The operations of the window's API that it covers. */
  readonly calls: readonly string[]
}

export type WaitingEntry = Omit<ListedEntry, 'says' | 'card' | 'putBack'>

export type NeverReason = 'sign_in' | 'delete_page' | 'operator' | 'window'

export type NeverEntry = {
  readonly name: string
  readonly why: NeverReason
  readonly screen: ActionScreen | null
  readonly calls: readonly string[]
}

export type ActionEntry = ListedEntry | WaitingEntry | NeverEntry

/** The kinds of action whose card always needs the Member's OK. */
const ALWAYS_ASKED: readonly ActionKind[] = ['delete', 'publish', 'spend']

const NOT_NOW = wordPair('Not now', 'לא עכשיו')

export function wordPair(en: string, he: string): WordPair {
  return { en, he }
}

/** Reads of one area that the same people may ask for, by their names. */
export function reads(
  area: ActionArea,
  access: ActionAccess,
  entries: Readonly<Record<string, Pick<ListedEntry, 'calls' | 'says' | 'doing'>>>,
): readonly ListedEntry[] {
  const read = {
    area,
    access,
    kind: 'read',
    alwaysAsks: false,
    card: null,
    putBack: { way: 'nothing_changes' },
  } as const
  return Object.entries(entries).map(([name, entry]) => ({ name, ...read, ...entry }))
}

type ChangeFacts = Omit<ListedEntry, 'name' | 'area' | 'access' | 'alwaysAsks' | 'card'> & {
  readonly card: Omit<CardWords, 'leave'> & Partial<CardWords>
}

/** The same for changes. The way out of a card is "Not now" where it names no other. */
export function changes(
  area: ActionArea,
  access: ActionAccess,
  entries: Readonly<Record<string, ChangeFacts>>,
): readonly ListedEntry[] {
  return listed(area, access, entries).map(entry => ({ ...entry, card: { leave: NOT_NOW, ...entry.card } }))
}

/** Changes of who is on a Page, which always need the Member's OK. */
export function memberChanges(
  access: MemberAccess,
  entries: Readonly<Record<string, ChangeFacts>>,
): readonly ListedEntry[] {
  return changes('members', access, entries).map(entry => ({ ...entry, alwaysAsks: true }))
}

/** The same for what stays on the screens for now. */
export function notMovedYet(
  area: ActionArea,
  access: ActionAccess,
  entries: Readonly<Record<string, Pick<WaitingEntry, 'kind' | 'doing' | 'calls'>>>,
): readonly WaitingEntry[] {
  return listed(area, access, entries)
}

function listed<Entry extends Pick<WaitingEntry, 'kind'>>(
  area: ActionArea,
  access: ActionAccess,
  entries: Readonly<Record<string, Entry>>,
) {
  return Object.entries(entries).map(([name, entry]) => ({
    name,
    area,
    access,
    ...entry,
    alwaysAsks: ALWAYS_ASKED.includes(entry.kind),
  }))
}

export function neverEntry(
  name: string,
  why: NeverReason,
  screen: ActionScreen | null,
  calls: readonly string[],
): NeverEntry {
  return { name, why, screen, calls }
}
