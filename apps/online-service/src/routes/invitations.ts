import { randomUUID } from 'node:crypto'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import {
  checkNewInvitation,
  INVITE_MEMBERS_ACCESS,
  type InvitationTarget,
} from '@vellora/records/people/invitation.ts'
import { accessWithArticle, SEE_INVITATIONS_ACCESS } from '@vellora/records/people/members.ts'
import { notFound, refuse, valid } from '../base/refusal.ts'
import type { Service } from '../base/service-context.ts'
import { wants } from '../domain/notifications.ts'
import { memberAccess, type Page } from '../domain/pages.ts'
import {
  hasRoom,
  type Invitation,
  invitations,
  isFor,
  joinPage,
  newInvitationLink,
  SENDS,
  sentNow,
  stateOf,
  waitingOn,
  waits,
} from '../domain/people/invitations.ts'
import { type Person, people, personWithAddress, whoOf } from '../domain/people/people.ts'
import { type Answer, created, done, ok } from '../http/answer.ts'
import type { Area, PageCall, PersonCall } from '../http/route.ts'

export const invitationsArea: Area = {
  routes: [
    {
      method: 'GET',
      path: '/pages/{pageId}/invitations',
      access: SEE_INVITATIONS_ACCESS,
      answer: listInvitations,
    },
    { method: 'POST', path: '/pages/{pageId}/invitations', access: INVITE_MEMBERS_ACCESS, answer: invite },
    {
      method: 'POST',
      path: '/pages/{pageId}/invitations/{invitationId}/resend',
      access: INVITE_MEMBERS_ACCESS,
      answer: resend,
    },
    {
      method: 'DELETE',
      path: '/pages/{pageId}/invitations/{invitationId}',
      access: INVITE_MEMBERS_ACCESS,
      answer: cancel,
    },
    { method: 'POST', path: '/invitations/{invitationId}/accept', access: 'person', answer: accept },
  ],
}

function listInvitations({ service, page }: PageCall): Answer {
  const found = service.store.list(invitations, { pageId: page.id, ended: null }, 'sentAt DESC, id')
  return ok({ invitations: found.map(invitation => answerOf(service, invitation)) })
}

function invite({ service, page, person, body }: PageCall): Answer {
  const { to, access } = valid(checkNewInvitation(body))
  const target = targetOf(service, to)
  requireInvitable(service, page, target)
  service.limits.take(SENDS, person.id)
  const invitation: Invitation = {
    id: randomUUID(),
    pageId: page.id,
    ...target,
    tokenHash: null,
    access,
    sentBy: person.id,
    resentAt: null,
    ended: null,
    ...sentNow(service),
  }
  service.store.transaction(() => {
    service.store.insert(invitations, invitation)
    send(service, invitation, page, person)
  })
  service.live.changed(page.id, 'page')
  return created({ invitation: answerOf(service, invitation) })
}

function resend({ service, page, person, path }: PageCall): Answer {
  const known = invitationOn(service, page, path('invitationId'))
  if (known.ended === 'used') refuse(409, 'cannot_resend', { reason: 'used' })
  requireInvitable(service, page, known)
  service.limits.take(SENDS, person.id)
  const { sentAt: resentAt, expiresAt } = sentNow(service)
  const invitation = { ...known, resentAt, expiresAt }
  service.store.transaction(() => {
    service.store.change(invitations, { id: known.id }, { resentAt, expiresAt })
    send(service, invitation, page, person)
  })
  service.live.changed(page.id, 'page')
  return ok({ invitation: answerOf(service, invitation) })
}

function cancel({ service, page, path }: PageCall): Answer {
  const { id, ended } = invitationOn(service, page, path('invitationId'))
  if (ended === 'used') refuse(409, 'cannot_cancel')
  service.store.change(invitations, { id }, { ended: 'cancelled' })
  service.live.changed(page.id, 'page')
  return done()
}

function accept({ service, person, path }: PersonCall): Answer {
  const invitation = service.store.find(invitations, { id: path('invitationId') })
  if (!invitation || !isFor(invitation, person)) notFound()
  const reason = whyNotAccepted(service, invitation, person)
  if (reason) refuse(409, 'cannot_accept', { reason })
  joinPage(service, invitation, person)
  return ok()
}

function whyNotAccepted(service: Service, invitation: Invitation, person: Person) {
  if (memberAccess(service, invitation.pageId, person.id)) return 'already_member'
  if (invitation.ended !== null) return invitation.ended
  if (!waits(service, invitation)) return 'lapsed'
  return hasRoom(service, invitation.pageId, invitation.id) ? undefined : 'page_full'
}

type Target = Pick<Invitation, 'personId' | 'email'>

function targetOf({ store }: Service, to: InvitationTarget): Target {
  if (to.kind === 'email') return { personId: null, email: to.email }
  const person = store.find(people, { username: to.username }) ?? refuse(404, 'no_such_user')
  return { personId: person.id, email: null }
}

/** Refuses an Invitation that the Page's people leave no place for; `id` is the one that is sent again. */
function requireInvitable(service: Service, page: Page, target: Target & { readonly id?: string }): void {
  const personId = personOf(service, target)
  if (personId && memberAccess(service, page.id, personId)) refuse(409, 'already_member')
  const isSame = (other: Target) =>
    (personId !== undefined && personOf(service, other) === personId) ||
    (target.email !== null && other.email === target.email)
  const waiting = waitingOn(service, page.id, target.id)
  if (waiting.some(isSame)) refuse(409, 'already_invited')
  if (!hasRoom(service, page.id, target.id)) refuse(409, 'page_full', { waiting: waiting.length })
}

function personOf(service: Service, { personId, email }: Target): string | undefined {
  return personId ?? (email === null ? undefined : personWithAddress(service, email)?.id)
}

/** Mails an Invitation. One by address gets a new link, which ends the one before it. */
function send(service: Service, invitation: Invitation, page: Page, sender: Person): void {
  const { store, mail } = service
  const person = invitation.personId ? store.find(people, { id: invitation.personId }) : undefined
  if (person) {
    if (!person.emailConfirmedAt || !wants(store, person.id, 'email', 'invitation_received')) return
    const letter = spokenIn(person.language, () => letterOf(invitation, page, sender))
    mail({ to: person.email, ...letter })
  } else if (invitation.email !== null) {
    const { link, tokenHash } = newInvitationLink()
    store.change(invitations, { id: invitation.id }, { tokenHash })
    const hasAccount = personWithAddress(service, invitation.email) !== undefined
    const letter = spokenIn(sender.language, () =>
      letterOf(invitation, page, sender, hasAccount ? undefined : link),
    )
    mail({ to: invitation.email, ...letter })
  }
}

/** Without a link for whoever has an account, and so a bell. */
function letterOf({ access }: Invitation, page: Page, sender: Person, link?: string) {
  const facts = { username: sender.username, page: page.name, access: accessWithArticle(access) }
  return {
    subject: t("You're invited to {page}", facts),
    text:
      link === undefined
        ? t(
            '@{username} invited you to join {page} as {access}.\n\nOpen Vellora: the Invitation is in the bell.',
            facts,
          )
        : t(
            '@{username} invited you to join {page} as {access}.\n\nOpen Vellora, choose Sign up and paste this as your Invitation:\n{link}',
            { ...facts, link },
          ),
  }
}

function invitationOn({ store }: Service, page: Page, id: string): Invitation {
  const invitation = store.find(invitations, { id, pageId: page.id })
  return invitation && invitation.ended !== 'cancelled' ? invitation : notFound()
}

function answerOf({ store, now }: Service, invitation: Invitation) {
  const { id, personId, email, access, sentBy, sentAt, expiresAt, resentAt } = invitation
  const username = whoOf(store, personId)?.username
  return {
    id,
    to: username === undefined ? { kind: 'email', email } : { kind: 'username', username },
    access,
    state: stateOf(now(), invitation),
    sentBy: whoOf(store, sentBy),
    sentAt,
    expiresAt,
    resentAt,
  }
}
