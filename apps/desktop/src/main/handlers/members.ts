/*
 * Answers the window's calls about a Page's Members and about the Invitations an operator sends.
 * Each handler set is mostly a table: a row holds words for the action, then one check for each
 * argument, in the order the window sends them. `passingOnTo` turns the rows into handlers that
 * reach the source. The source may be undefined when there is no online service, and the handlers
 * are served all the same.
 */
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { isMemberAccess } from '@vellora/records/people/page.ts'
import type { MembersSource } from '../../members/members-source.ts'
import type { OperatorInvitationsSource } from '../../members/operator-invitations-source.ts'
import { MEMBERS_CHANNELS, OPERATOR_INVITATIONS_CHANNELS } from '../../members/window-calls.ts'
import { argument, isTrue, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answering } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/**
 * Shared by both handler sets, so that they treat a missing source in the same way.
 */
const SOURCE_FIRST = { sourceFirst: true }

/**
 * Pairs a check with the words of its refusal, so a row in the tables below needs only the name.
 */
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
  // The words given here belong to the whole set, while those in a row belong to one action.
  const members = passingOnTo(source, "read the Page's Members", SOURCE_FIRST)
  return handlersOf(
    MEMBERS_CHANNELS,
    members({
      read: ["read the Page's Members", pageIdOf],
      invite: ['send the Invitation', pageIdOf, asTyped],
      resend: ['send the Invitation again', pageIdOf, invitationIdOf],
      cancel: ['cancel the Invitation', pageIdOf, invitationIdOf],
      changeAccess: ["change the Member's access", pageIdOf, memberIdOf, accessOf],
      remove: ['take the Member off the Page', pageIdOf, memberIdOf, isTrue],
    }),
  )
}

/**
 * Reading stands apart from the table because it has a good answer without a source: a person who
 * is not an operator. Sending, resending and cancelling do need the source, so they go through
 * `passingOnTo`.
 */
export function operatorInvitationsHandlers(source: OperatorInvitationsSource | undefined): WindowHandlers {
  const invitations = passingOnTo(source, 'send an Invitation', SOURCE_FIRST)
  return handlersOf(OPERATOR_INVITATIONS_CHANNELS, {
    // Without an online service there is no operator.
    read: answering('read the Invitations to Vellora', () => source?.read() ?? { operator: false as const }),
    ...invitations({
      send: ['send the Invitation', asTyped],
      resend: ['send the Invitation again', invitationIdOf],
      cancel: ['cancel the Invitation', invitationIdOf],
    }),
  })
}

/** The source checks what was typed, and names it in its refusals. */
function asTyped(typed: unknown): unknown {
  // Handing the value on unchanged keeps the argument's place in its row.
  return typed
}
