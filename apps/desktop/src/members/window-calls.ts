import type { Invitation } from '@vellora/records/people/members.ts'
import type { OperatorInvitation } from '@vellora/records/people/operator-invitations.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import { callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { MembersSource } from './members-source.ts'
import type { OperatorInvitationsSource } from './operator-invitations-source.ts'

/** `to` is a username, with or without its "@", or an email address. */
type TypedInvitation = { readonly to: string; readonly access: MemberAccess }

/** The window's calls about a Page's Members and Invitations. */
export const MEMBERS_CHANNELS = {
  ...callsTo<Omit<MembersSource, 'invite'>>({
    read: 'members:read',
    resend: 'members:resend',
    cancel: 'members:cancel',
    changeAccess: 'members:change-access',
    remove: 'members:remove',
  }),
  invite: tryCall<[pageId: string, typed: TypedInvitation], Invitation>('members:invite'),
}

/** The window's calls about the operator's Invitations to Vellora itself. */
export const OPERATOR_INVITATIONS_CHANNELS = {
  ...callsTo<Omit<OperatorInvitationsSource, 'send'>>({
    read: 'operator-invitations:read',
    resend: 'operator-invitations:resend',
    cancel: 'operator-invitations:cancel',
  }),
  send: tryCall<[typed: { readonly email: string }], OperatorInvitation>('operator-invitations:send'),
}
