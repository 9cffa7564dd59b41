import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import {
  INVITATION_LIFETIME_DAYS,
  INVITATION_SENDS_MAX,
  invitationStateAt,
  pageHasRoomFor,
} from '@vellora/records/people/invitation.ts'
import { isMemberAccess } from '@vellora/records/people/page.ts'
import { type RowOf, table } from '../../base/database.ts'
import type { Limit } from '../../base/limits.ts'
import { hashToken, newToken } from '../../base/secrets.ts'
import type { Service } from '../../base/service-context.ts'
import { notify } from '../notifications.ts'
import { members } from '../pages.ts'
import type { Person } from './people.ts'

const SENDING = {
  id: 'text',
  sentBy: 'text',
  sentAt: 'text',
  resentAt: 'text?',
  expiresAt: 'text',
  /** How it ended: nothing while it waits or has lapsed. */
  ended: isEnding,
} as const

/** To one Page. It has a person, or else an address and a mailed token. */
export const invitations = table('invitations', {
  ...SENDING,
  pageId: 'text',
  personId: 'text?',
  email: 'text?',
  tokenHash: 'text?',
  access: isMemberAccess,
})
export type Invitation = RowOf<typeof invitations>

/** To Vellora itself, on no Page. */
export const operatorInvitations = table('operatorInvitations', {
  ...SENDING,
  email: 'text',
  tokenHash: 'text',
})
export type OperatorInvitation = RowOf<typeof operatorInvitations>

export const INVITATION_TABLES = `
  CREATE TABLE invitations (
    id TEXT PRIMARY KEY,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    personId TEXT REFERENCES people (id) ON DELETE CASCADE,
    email TEXT,
    tokenHash TEXT UNIQUE,
    access TEXT NOT NULL,
    sentBy TEXT NOT NULL REFERENCES people (id),
    sentAt TEXT NOT NULL,
    resentAt TEXT,
    expiresAt TEXT NOT NULL,
    ended TEXT
  ) STRICT;
  CREATE TABLE operatorInvitations (
    id TEXT PRIMARY KEY,
    email TEXT NOT NULL,
    tokenHash TEXT NOT NULL UNIQUE,
    sentBy TEXT NOT NULL REFERENCES people (id),
    sentAt TEXT NOT NULL,
    resentAt TEXT,
    expiresAt TEXT NOT NULL,
    ended TEXT
  ) STRICT;
`

/** What one person may send in an hour, to Pages and to Vellora together. */
export const SENDS: Limit = { error: 'too_many_invitations', most: INVITATION_SENDS_MAX, withinMs: HOUR_MS }

export function waits({ now }: Service, invitation: Pick<Invitation, 'ended' | 'expiresAt'>): boolean {
  return invitation.ended === null && stateOf(now(), invitation) === 'pending'
}

export function stateOf(now: number, { expiresAt }: Pick<Invitation, 'expiresAt'>): 'pending' | 'lapsed' {
  return invitationStateAt({ state: 'pending', expiresAt }, now)
}

/** The times of an Invitation that goes out now. */
export function sentNow({ now }: Service) {
  const sentAt = new Date(now()).toISOString()
  return { sentAt, expiresAt: new Date(now() + INVITATION_LIFETIME_DAYS * DAY_MS).toISOString() }
}

/**
 * What a person pastes into Vellora, and what is kept of it. It lasts over restarts, so it is no address: whoever has the
 * service's port meanwhile never hears it.
 */
export function newInvitationLink() {
  const token = newToken()
  return { link: `vellora/invitations/${token}`, tokenHash: hashToken(token) }
}

/** The Invitations of a Page that wait, but for one that may be counted already. */
export function waitingOn(service: Service, pageId: string, exceptId?: string): readonly Invitation[] {
  return service.store
    .list(invitations, { pageId, ended: null })
    .filter(invitation => invitation.id !== exceptId && waits(service, invitation))
}

export function hasRoom(service: Service, pageId: string, exceptId?: string): boolean {
  return pageHasRoomFor({
    members: service.store.count(members, { pageId }),
    pendingInvitations: waitingOn(service, pageId, exceptId).length,
  })
}

/** Whether an Invitation is this person's. An address counts only when they have shown that it is theirs. */
export function isFor(invitation: Invitation, person: Person): boolean {
  if (invitation.personId !== null) return invitation.personId === person.id
  return invitation.email === person.email && person.emailConfirmedAt !== null
}

/** The waiting Invitations of a person, newest first. */
export function invitationsFor(service: Service, person: Person): readonly Invitation[] {
  return service.store
    .select(
      invitations,
      'SELECT * FROM invitations WHERE ended IS NULL AND (personId = ? OR email = ?) ORDER BY sentAt DESC, id',
      person.id,
      person.email,
    )
    .filter(invitation => isFor(invitation, person) && waits(service, invitation))
}

/** Nobody comes back by what they sent while they managed the Page, also not when it lapsed and is sent again. */
export function cancelInvitationsFrom({ store }: Service, pageId: string, personId: string): void {
  store.change(invitations, { pageId, sentBy: personId, ended: null }, { ended: 'cancelled' })
}

/** Puts a person on the Page that they were invited to, and notifies who invited them. */
export function joinPage(service: Service, invitation: Invitation, person: Person): void {
  const { store, live, now } = service
  const { pageId, access, sentBy } = invitation
  store.transaction(() => {
    const joinedAt = new Date(now()).toISOString()
    store.insert(members, { pageId, personId: person.id, access, joinedAt })
    // Also those that lapsed, or the Page would go on listing them.
    const answered = store
      .list(invitations, { pageId, ended: null })
      .filter(other => other.id === invitation.id || isFor(other, person))
    for (const { id } of answered) store.change(invitations, { id }, { ended: 'used' })
    notify(service, { event: 'invitation_accepted', pageId, to: [sentBy], causedBy: person.id })
  })
  live.changed(pageId, 'page')
}

function isEnding(value: unknown): value is 'used' | 'cancelled' | null {
  return value === 'used' || value === 'cancelled' || value === null
}
