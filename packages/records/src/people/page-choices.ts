import { isRecord, isText } from '../core/parsed.ts'
import { parseRecordsByUser, type RecordsByUser, withUserRecord } from './records-by-user.ts'

/** What the Page switcher shows: every Page of the person, or one. */
export type PageScope = { readonly kind: 'all' } | { readonly kind: 'page'; readonly pageId: string }

export const ALL_PAGES: PageScope = { kind: 'all' }

export function pageScopeOf(pageId: string): PageScope {
  return { kind: 'page', pageId }
}

export function parsePageScope(value: unknown): PageScope | undefined {
  if (!isRecord(value)) return undefined
  if (value.kind === 'all') return ALL_PAGES
  return value.kind === 'page' && isText(value.pageId) ? pageScopeOf(value.pageId) : undefined
}

export function parsePageChoices(stored: unknown): RecordsByUser<PageScope> {
  return parseRecordsByUser(stored, parsePageScope)
}

export function withPageChoice(
  choices: RecordsByUser<PageScope>,
  userId: string,
  scope: PageScope,
): RecordsByUser<PageScope> {
  return withUserRecord(choices, userId, scope)
}
