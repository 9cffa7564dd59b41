import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { checkNewInvitation, pageFullReason } from '@vellora/records/people/invitation.ts'
import {
  type AccessChanged,
  canSeeInvitations,
  type Invitation,
  invitationTargetName,
  lastManagerText,
  type MembersView,
  newestInvitationsFirst,
  readAccessChanged,
  readPageMembers,
  readRemoval,
  readSentInvitation,
  readSentInvitations,
} from '@vellora/records/people/members.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import {
  type OnlineCall,
  onlineCalls,
  PAGE_GONE,
  PAGE_GONE_REFUSALS,
  type Refusals,
} from '../session/online-calls.ts'
import { answerToInvitation, cannotResend, changedValue, INVITATION_GONE } from './invitation-refusals.ts'

/** Ids go into paths as they are given: the handlers check them. */
export type MembersSource = {
  readonly read: (pageId: string) => Promise<MembersView>
  readonly invite: (pageId: string, typed: unknown) => Promise<Invitation>
  readonly resend: (pageId: string, invitationId: string) => Promise<Invitation>
  readonly cancel: (pageId: string, invitationId: string) => Promise<void>
  readonly changeAccess: (pageId: string, userId: string, access: MemberAccess) => Promise<AccessChanged>
  /** Returns how many Posts went back to Unclaimed. `leaving` only chooses the words of a refusal. */
  readonly remove: (pageId: string, userId: string, leaving: boolean) => Promise<number>
}

const pageFull = (body: unknown) => pageFullReason(fieldsOf(body).waiting !== 0)

export function onlineMembers(deps: SourceDependencies): MembersSource {
  const online = onlineCalls(deps)

  const readInvitations = (pageId: string) =>
    online.read(
      {
        method: 'GET',
        path: `/pages/${pageId}/invitations`,
        what: "read the Page's Invitations",
        forbidden: "Only a Manager can see the Page's Invitations",
      },
      readSentInvitations,
      "the Page's Invitations",
    )

  async function sendInvitation(call: OnlineCall) {
    const body = await answerToInvitation(online, call, error => error.retryable)
    return changedValue(
      readSentInvitation(body),
      'The online service answered, but Vellora could not read what it said ({problem}), so the Invitation may have been written. Look at the list before sending it again.',
    )
  }

  return {
    async read(pageId) {
      const people = await online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/members`,
          what: "read the Page's Members",
          forbidden: 'Only a Member of the Page can see who is on it',
          refusals: PAGE_GONE_REFUSALS,
        },
        body => readPageMembers(body, pageId),
        "the Page's Members",
      )
      const invitations = canSeeInvitations(people.access) ? await readInvitations(pageId) : []
      return { people, invitations: newestInvitationsFirst(invitations) }
    },
    async invite(pageId, typed) {
      const invitation = checkNewInvitation(typed)
      if (!invitation.ok) {
        throw new LibraryCacheError(
          'That is not a @username or an email address to invite, with an access.',
          false,
        )
      }
      const target = invitationTargetName(invitation.value.to)
      return sendInvitation({
        method: 'POST',
        path: `/pages/${pageId}/invitations`,
        json: { to: target, access: invitation.value.access },
        success: [201],
        what: 'send the Invitation',
        forbidden: 'Only a Manager can invite people to the Page',
        refusals: {
          404: PAGE_GONE,
          '404 no_such_user': sentence(
            'No one called {target} is on Vellora. Check the username, or invite them by email.',
            { target },
          ),
          '409 already_member': sentence('{target} is on this Page already.', { target }),
          '409 already_invited': sentence(
            '{target} has an Invitation to this Page already, and it has not lapsed. Resend it from the list.',
            { target },
          ),
          '409 page_full': pageFull,
        },
      })
    },
    resend: (pageId, invitationId) =>
      sendInvitation({
        method: 'POST',
        path: `/pages/${pageId}/invitations/${invitationId}/resend`,
        what: 'send the Invitation again',
        forbidden: 'Only a Manager can send an Invitation again',
        refusals: {
          404: INVITATION_GONE,
          '409 cannot_resend': cannotResend('That Invitation was accepted already.'),
          '409 already_member': 'They are on this Page already.',
          '409 already_invited':
            'They have another Invitation to this Page that has not lapsed. Resend that one.',
          '409 page_full': pageFull,
        },
      }),
    async cancel(pageId, invitationId) {
      await online.send({
        method: 'DELETE',
        path: `/pages/${pageId}/invitations/${invitationId}`,
        success: [204],
        what: 'cancel the Invitation',
        forbidden: 'Only a Manager can cancel an Invitation',
        refusals: {
          404: INVITATION_GONE,
          '409 cannot_cancel': 'That Invitation was accepted already, so it cannot be cancelled.',
        },
      })
    },
    async changeAccess(pageId, userId, access) {
      const { body } = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/members/${userId}`,
        json: { access },
        what: 'change their access',
        forbidden: "Only a Manager can change a Member's access",
        refusals: changeRefused(false),
      })
      return changedValue(readAccessChanged(body), UNREADABLE_CHANGE)
    },
    async remove(pageId, userId, leaving) {
      const { body } = await online.send({
        method: 'DELETE',
        path: `/pages/${pageId}/members/${userId}`,
        what: leaving ? 'leave the Page' : 'remove them from the Page',
        forbidden: leaving
          ? 'You are not on this Page any more'
          : 'Only a Manager can remove someone from the Page',
        refusals: changeRefused(leaving),
      })
      return changedValue(readRemoval(body), UNREADABLE_CHANGE)
    },
  }
}

const UNREADABLE_CHANGE =
  'The online service answered, but Vellora could not read what it said ({problem}). The list shows what is so now.'

function changeRefused(leaving: boolean): Refusals {
  return {
    404: PAGE_GONE,
    '404 not_a_member': 'They are not on this Page any more.',
    409: "The Page's people changed while you were doing that. The list shows who is on it now; try again from there.",
    '409 last_manager': () => lastManagerText(leaving),
  }
}
