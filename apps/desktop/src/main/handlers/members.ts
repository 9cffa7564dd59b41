import { isRecordId } from '@vellora/records/core/record-id.ts'
import { isMemberAccess } from '@vellora/records/people/page.ts'
import type { MembersSource } from '../../members/members-source.ts'
import type { OperatorInvitationsSource } from '../../members/operator-invitations-source.ts'
import { MEMBERS_CHANNELS, OPERATOR_INVITATIONS_CHANNELS } from '../../members/window-calls.ts'
import { argument, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answering, NOT_SET_UP } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const invitationIdOf = argument(isRecordId, "That is not an Invitation of Vellora's.")
const memberIdOf = argument(isRecordId, "That is not a Member of Vellora's.")
const accessOf = argument(isMemberAccess, "That is not an access of Vellora's.")

export function serveMembers(link: WindowLink, source: MembersSource | undefined): void {
  link.handleWindowCalls(membersHandlers(source))
}

export function serveOperatorInvitations(
  link: WindowLink,
  source: OperatorInvitationsSource | undefined,
): void {
  link.handleWindowCalls(operatorInvitationsHandlers(source))
}

export function membersHandlers(source: MembersSource | undefined): WindowHandlers {
  const members = required(source, "read the Page's Members")
  return handlersOf(MEMBERS_CHANNELS, {
    read: answering("read the Page's Members", page => members().read(pageIdOf(page))),
    invite: answering('send the Invitation', (page, typed) => members().invite(pageIdOf(page), typed)),
    resend: answering('send the Invitation again', (page, invitation) =>
      members().resend(pageIdOf(page), invitationIdOf(invitation)),
    ),
    cancel: answering('cancel the Invitation', async (page, invitation) => {
      await members().cancel(pageIdOf(page), invitationIdOf(invitation))
      return null
    }),
    changeAccess: answering("change the Member's access", (page, user, access) =>
      members().changeAccess(pageIdOf(page), memberIdOf(user), accessOf(access)),
    ),
    remove: answering('take the Member off the Page', (page, user, leaving) =>
      members().remove(pageIdOf(page), memberIdOf(user), leaving === true),
    ),
  })
}

export function operatorInvitationsHandlers(source: OperatorInvitationsSource | undefined): WindowHandlers {
  const invitations = required(source, 'send an Invitation')
  return handlersOf(OPERATOR_INVITATIONS_CHANNELS, {
    read: answering('read the Invitations to Vellora', () => source?.read() ?? { operator: false as const }),
    send: answering('send the Invitation', typed => invitations().send(typed)),
    resend: answering('send the Invitation again', id => invitations().resend(invitationIdOf(id))),
    cancel: answering('cancel the Invitation', async id => {
      await invitations().cancel(invitationIdOf(id))
      return null
    }),
  })
}

/** Unlike with `answeringFrom`, a missing source is refused before any argument is looked at. */
function required<Source>(source: Source | undefined, what: string): () => Source {
  return () => {
    if (source === undefined) throw NOT_SET_UP(what)
    return source
  }
}
