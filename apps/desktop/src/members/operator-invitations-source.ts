/*
 * Reads, sends, resends and cancels the operator's Invitations by asking the online service, and
 * pairs the refusals it expects with sentences for the person. The calls share one `online` made
 * from the dependencies, and nothing is kept here between them. Sending and resending both run
 * through sendInvitation, which reads the changed Invitation out of the answer, while reading the
 * list takes a 403 as a normal answer.
 */
import { sentence } from '@vellora/records/core/sentence.ts'
import {
  checkOperatorInvitation,
  latestForEachEmail,
  type OperatorInvitation,
  type OperatorView,
  readOperatorInvitation,
  readOperatorInvitations,
} from '@vellora/records/people/operator-invitations.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { type OnlineCall, onlineCalls } from '../session/online-calls.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { answerToInvitation, cannotResend, changedValue, INVITATION_GONE } from './invitation-refusals.ts'

/** Ids go into paths as they are given: the handlers check them. */
export type OperatorInvitationsSource = {
  readonly read: () => Promise<OperatorView>
  readonly send: (typed: unknown) => Promise<OperatorInvitation>
  readonly resend: (invitationId: string) => Promise<OperatorInvitation>
  readonly cancel: (invitationId: string) => Promise<void>
}

const ONLY_THE_OPERATOR = "Only Vellora's operator can invite people to Vellora"
const INVITATIONS = '/operator/invitations'

export function onlineOperatorInvitations(deps: SourceDependencies): OperatorInvitationsSource {
  // `read` deals with a 403 itself; the other three calls list no refusal for it, so this shared
  // sentence covers them.
  const online = onlineCalls(deps, { forbidden: ONLY_THE_OPERATOR })

  async function sendInvitation(call: OnlineCall) {
    const body = await answerToInvitation(online, call, error => error.tryAgainHelps)
    // The service has already accepted the request here, so an unreadable body does not mean that
    // nothing was sent. That is why the sentence points to the list before another try.
    return changedValue(
      readOperatorInvitation(body),
      'The online service answered, but Vellora could not read what it said ({problem}), so the Invitation may have been sent. Look at the list before sending it again.',
    )
  }

  return {
    async read() {
      const answer = await online.send({
        method: 'GET',
        path: INVITATIONS,
        what: 'read the Invitations to Vellora',
        reads: [403],
      })
      // Not being the operator is a view of its own, not a failure. This has to come before
      // readValue, which expects a body with Invitations in it.
      if (answer.status === 403) return { operator: false }
      const names = { is: 'the Invitations', sent: 'Invitations' }
      const invitations = readValue(answer, readOperatorInvitations(answer.body), names)
      return { operator: true, invitations: latestForEachEmail(invitations) }
    },
    async send(typed) {
      // `typed` is unknown until this check, so a bad address throws before any request is made.
      // The checked value goes into the body and the refusals.
      const address = checkOperatorInvitation(typed)
      if (!address.ok) throw new LibraryCacheError('That is not an email address to invite.', false)
      const email = address.value
      return sendInvitation({
        method: 'POST',
        path: INVITATIONS,
        json: { email },
        success: [201],
        what: 'send the Invitation',
        refusals: {
          '409 already_invited': sentence(
            '{email} has an Invitation that still works. Send it again from the list.',
            { email },
          ),
          '409 has_account': sentence('{email} has a Vellora account already, so nothing was sent.', {
            email,
          }),
        },
      })
    },
    // Only the id is known here, so the sentences say "that address" where `send` can name the
    // email.
    resend: invitationId =>
      sendInvitation({
        method: 'POST',
        path: `${INVITATIONS}/${invitationId}/resend`,
        what: 'send the Invitation again',
        refusals: {
          404: INVITATION_GONE,
          '409 cannot_resend': cannotResend('That Invitation was used already: they joined Vellora.'),
          '409 has_account': 'That address has a Vellora account already, so nothing was sent.',
          '409 already_invited': 'That address has a newer Invitation that still works. Send that one again.',
        },
      }),
    async cancel(invitationId) {
      await online.send({
        method: 'DELETE',
        path: `${INVITATIONS}/${invitationId}`,
        success: [204],
        what: 'cancel the Invitation',
        refusals: {
          404: INVITATION_GONE,
          '409 cannot_cancel': 'That Invitation was used already, so it cannot be cancelled.',
        },
      })
    },
  }
}
