import type { AccessChanged, Invitation, MembersView } from '@vellora/records/people/members.ts'
import type { OperatorInvitation, OperatorView } from '@vellora/records/people/operator-invitations.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import { tryCall } from '@vellora/records/window/window-call.ts'

/** `to` is a username, with or without its "@", or an email address. */
type TypedInvitation = { readonly to: string; readonly access: MemberAccess }

/** The window's calls about a Page's Members and Invitations. */
export const MEMBERS_CHANNELS = {
  read: tryCall<[pageId: string], MembersView>('members:read'),
  invite: tryCall<[pageId: string, typed: TypedInvitation], Invitation>('members:invite'),
  resend: tryCall<[pageId: string, invitationId: string], Invitation>('members:resend'),
  cancel: tryCall<[pageId: string, invitationId: string], null>('members:cancel'),
  changeAccess: tryCall<[pageId: string, userId: string, access: MemberAccess], AccessChanged>(
    'members:change-access',
  ),
  /** Answers how many Posts went back to Unclaimed. */
  remove: tryCall<[pageId: string, userId: string, leaving: boolean], number>('members:remove'),
}

/** The window's calls about the operator's Invitations to Vellora itself. */
export const OPERATOR_INVITATIONS_CHANNELS = {
  read: tryCall<[], OperatorView>('operator-invitations:read'),
  send: tryCall<[typed: { readonly email: string }], OperatorInvitation>('operator-invitations:send'),
  resend: tryCall<[invitationId: string], OperatorInvitation>('operator-invitations:resend'),
  cancel: tryCall<[invitationId: string], null>('operator-invitations:cancel'),
}
