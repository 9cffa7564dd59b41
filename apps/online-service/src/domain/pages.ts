import { accessAtLeast, isMemberAccess, type MemberAccess } from '@vellora/records/people/page.ts'
import { type RowOf, type Store, table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'
import { type Person, people } from './people/people.ts'

export const pages = table('pages', {
  id: 'text',
  name: 'text',
  colour: 'text',
  logo: 'text?',
  timeZone: 'text',
  createdAt: 'text',
  createdBy: 'text',
})
export type Page = RowOf<typeof pages>

export const members = table('members', {
  pageId: 'text',
  personId: 'text',
  access: isMemberAccess,
  joinedAt: 'text',
})
export type MemberRow = RowOf<typeof members>

export const PAGE_TABLES = `
  CREATE TABLE pages (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    colour TEXT NOT NULL,
    logo TEXT,
    timeZone TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    createdBy TEXT NOT NULL REFERENCES people (id)
  ) STRICT;
  CREATE TABLE members (
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    access TEXT NOT NULL,
    joinedAt TEXT NOT NULL,
    PRIMARY KEY (pageId, personId)
  ) STRICT;
  CREATE TABLE makingOff (
    computerId TEXT NOT NULL REFERENCES computers (id) ON DELETE CASCADE,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    PRIMARY KEY (computerId, pageId)
  ) STRICT;
`

/** A Page as lists and the bell name it. */
export function pageLine({ id, name, colour, logo }: Page) {
  return { id, name, colour, logo }
}

export function memberAccess({ store }: Pick<Service, 'store'>, pageId: string, personId: string) {
  return store.find(members, { pageId, personId })?.access
}

/** The Pages of a person, by name. */
export function pagesOf(store: Store, personId: string): readonly { page: Page; access: MemberAccess }[] {
  return store
    .list(members, { personId })
    .flatMap(({ pageId, access }) => store.list(pages, { id: pageId }).map(page => ({ page, access })))
    .toSorted((first, second) =>
      first.page.name.localeCompare(second.page.name, undefined, { numeric: true }),
    )
}

/** The Members of a Page with who they are, the first to join first. */
export function membersOf(
  store: Store,
  pageId: string,
): readonly (MemberRow & { readonly person: Person })[] {
  return store
    .list(members, { pageId }, 'joinedAt, personId')
    .flatMap(member => store.list(people, { id: member.personId }).map(person => ({ ...member, person })))
}

/** Whom to tell about a Page, such as everybody who may approve a Post. */
export function membersWith(store: Store, pageId: string, needed: MemberAccess): readonly string[] {
  return store
    .list(members, { pageId })
    .filter(({ access }) => accessAtLeast(access, needed))
    .map(({ personId }) => personId)
}
