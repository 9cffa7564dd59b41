import {
  type CheckResult,
  checkedFields,
  type FieldProblem,
  fieldsOf,
  type ReadResult,
  trimmedText,
  typedText,
  unreadable,
} from '../core/parsed.ts'
import { type Sentence, sentence } from '../core/sentence.ts'
import { t } from '../core/words.ts'
import { isMemberAccess, type MemberAccess } from './page.ts'
import { normalizeLogin } from './session.ts'
import { checkEmail, checkUsername } from './user.ts'

/** The most people of a Page: its Members and its Invitations still waiting. */
export const PAGE_PEOPLE_MAX = 3
/** The most Invitations that one person may send in an hour. */
export const INVITATION_SENDS_MAX = 20
export const INVITATION_LIFETIME_DAYS = 7
/** Whoever invites people may give them any access. */
export const INVITE_MEMBERS_ACCESS = 'manager' satisfies MemberAccess

const TOKEN_MAX = 200

export type InvitationTarget =
  | { readonly kind: 'username'; readonly username: string }
  | { readonly kind: 'email'; readonly email: string }

export type NewInvitation = { readonly to: InvitationTarget; readonly access: MemberAccess }
export type NewInvitationProblem = FieldProblem<keyof NewInvitation, 'required' | 'invalid'>

export function normalizeInvitationToken(typed: unknown): string | null {
  const token = trimmedText(typed)
  return token === '' || token.length > TOKEN_MAX ? null : token
}

export function pageHasRoomFor({
  members,
  pendingInvitations,
}: {
  readonly members: number
  readonly pendingInvitations: number
}): boolean {
  return members + pendingInvitations < PAGE_PEOPLE_MAX
}

/** A lapsed Invitation takes no room, so that cancelling it would make none. */
export function pageFullReason(hasPendingInvitations: boolean): Sentence {
  const form = hasPendingInvitations
    ? 'A Page has room for {max} people, its Members and the Invitations waiting, and this one has its {max}. Cancel an Invitation, or remove a Member, to make room.'
    : 'A Page has room for {max} people, and this one has {max} Members. Remove a Member to make room.'
  return sentence(form, { max: PAGE_PEOPLE_MAX })
}

/** An Invitation lapses at its time, whatever the online service said last. */
export function invitationStateAt(
  invitation: { readonly state: 'pending' | 'lapsed'; readonly expiresAt: string },
  moment: number,
): 'pending' | 'lapsed' {
  return invitation.state === 'pending' && Date.parse(invitation.expiresAt) > moment ? 'pending' : 'lapsed'
}

/** The Invitation in the answer to sending it, or sending it again. */
export function readAnsweredInvitation<Invitation>(
  body: unknown,
  read: (invitation: unknown) => Invitation | undefined,
): ReadResult<Invitation> {
  const invitation = read(fieldsOf(body).invitation)
  return invitation
    ? { ok: true, value: invitation }
    : unreadable(t("The online service's answer does not hold the Invitation."))
}

export function checkNewInvitation(typed: unknown): CheckResult<NewInvitation, NewInvitationProblem> {
  const { to, access } = fieldsOf(typed)
  const { kind, value } = normalizeLogin(typedText(to))
  const targetRule = kind === 'email' ? checkEmail(value) : checkUsername(value)
  const target = kind === 'email' ? { kind, email: value } : { kind, username: value }
  const isGiven = access !== undefined && access !== null && access !== ''
  return checkedFields(
    isMemberAccess(access) ? { to: target, access } : undefined,
    ['to', targetRule === undefined || targetRule === 'required' ? targetRule : 'invalid'],
    ['access', isMemberAccess(access) ? undefined : isGiven ? 'invalid' : 'required'],
  )
}
