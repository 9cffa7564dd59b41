import { randomUUID } from 'node:crypto'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import { checkOperatorInvitation } from '@vellora/records/people/operator-invitations.ts'
import { invalid, notFound, refuse } from '../base/refusal.ts'
import type { Service } from '../base/service-context.ts'
import {
  newInvitationLink,
  type OperatorInvitation,
  operatorInvitations,
  SENDS,
  sentNow,
  stateOf,
  waits,
} from '../domain/people/invitations.ts'
import { personWithAddress } from '../domain/people/people.ts'
import { type Answer, created, done, ok } from '../http/answer.ts'
import type { Area, PersonCall } from '../http/route.ts'

/** The Invitations by which the operator lets people into Vellora, on no Page. */
export const operatorArea: Area = {
  routes: [
    { method: 'GET', path: '/operator/invitations', access: 'person', answer: forOperator(list) },
    { method: 'POST', path: '/operator/invitations', access: 'person', answer: forOperator(invite) },
    {
      method: 'POST',
      path: '/operator/invitations/{invitationId}/resend',
      access: 'person',
      answer: forOperator(resend),
    },
    {
      method: 'DELETE',
      path: '/operator/invitations/{invitationId}',
      access: 'person',
      answer: forOperator(cancel),
    },
  ],
}

function forOperator(answer: (call: PersonCall) => Answer): (call: PersonCall) => Answer {
  return call => {
    const { operatorEmail } = call.service.settings()
    const isOperator = call.person.emailConfirmedAt !== null && call.person.email === operatorEmail
    return isOperator ? answer(call) : refuse(403, 'forbidden')
  }
}

function list({ service }: PersonCall): Answer {
  const found = service.store
    .list(operatorInvitations, {}, 'coalesce(resentAt, sentAt) DESC, id')
    .filter(({ ended }) => ended !== 'cancelled')
  return ok({ invitations: found.map(invitation => answerOf(service, invitation)) })
}

function invite({ service, person, body }: PersonCall): Answer {
  const checked = checkOperatorInvitation(body)
  if (!checked.ok) invalid([{ field: 'email', rule: checked.rule }])
  const email = checked.value
  requireNoAccount(service, email)
  requireNotInvited(service, email)
  service.limits.take(SENDS, person.id)
  const { link, tokenHash } = newInvitationLink()
  const base = { id: randomUUID(), email, tokenHash, sentBy: person.id, resentAt: null, ended: null }
  const invitation: OperatorInvitation = { ...base, ...sentNow(service) }
  service.store.insert(operatorInvitations, invitation)
  mailLink(service, person, email, link)
  return created({ invitation: answerOf(service, invitation) })
}

function resend({ service, person, path }: PersonCall): Answer {
  const known = invitationNamed(service, path('invitationId'))
  if (known.ended === 'used') refuse(409, 'cannot_resend', { reason: 'used' })
  requireNoAccount(service, known.email)
  requireNotInvited(service, known.email, known.id)
  service.limits.take(SENDS, person.id)
  const { link, tokenHash } = newInvitationLink()
  const { sentAt: resentAt, expiresAt } = sentNow(service)
  service.store.change(operatorInvitations, { id: known.id }, { tokenHash, resentAt, expiresAt })
  mailLink(service, person, known.email, link)
  return ok({ invitation: answerOf(service, { ...known, resentAt, expiresAt }) })
}

function cancel({ service, path }: PersonCall): Answer {
  const { id, ended } = invitationNamed(service, path('invitationId'))
  if (ended === 'used') refuse(409, 'cannot_cancel')
  service.store.change(operatorInvitations, { id }, { ended: 'cancelled' })
  return done()
}

/** Its link would lead to a sign-up that the service refuses. */
function requireNoAccount(service: Service, email: string): void {
  if (personWithAddress(service, email)) refuse(409, 'has_account')
}

function requireNotInvited(service: Service, email: string, exceptId?: string): void {
  const others = service.store.list(operatorInvitations, { email }).filter(({ id }) => id !== exceptId)
  if (others.some(other => waits(service, other))) refuse(409, 'already_invited')
}

function invitationNamed({ store }: Service, id: string): OperatorInvitation {
  const invitation = store.find(operatorInvitations, { id })
  return invitation && invitation.ended !== 'cancelled' ? invitation : notFound()
}

function mailLink({ mail }: Service, { language }: PersonCall['person'], to: string, link: string): void {
  const letter = spokenIn(language, () => ({
    subject: t("You're invited to Vellora"),
    text: t('Open Vellora, choose Sign up and paste this as your Invitation:\n{link}', { link }),
  }))
  mail({ to, ...letter })
}

function answerOf({ now }: Service, invitation: OperatorInvitation) {
  const { id, email, ended, sentAt, expiresAt, resentAt } = invitation
  return {
    id,
    email,
    state: ended === 'used' ? 'accepted' : stateOf(now(), invitation),
    sentAt,
    expiresAt,
    resentAt,
  }
}
