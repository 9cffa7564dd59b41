import {
  fieldsOf,
  isString,
  isTime,
  isTimeOrNull,
  type ReadResult,
  type RuleResult,
  readList,
  typedText,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { oneOf, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { readAnsweredInvitation } from './invitation.ts'
import { checkEmail, normalizeEmail } from './user.ts'

/** An Invitation to Vellora itself, sent by the person who runs the online service. */
const readInvitation = readerOf({
  id: isRecordId,
  email: isEmail,
  state: oneOf(['pending', 'lapsed', 'accepted']),
  sentAt: isTime,
  expiresAt: isTime,
  resentAt: isTimeOrNull,
})
export type OperatorInvitation = Read<typeof readInvitation>

export type OperatorView =
  | { readonly operator: false }
  | { readonly operator: true; readonly invitations: readonly OperatorInvitation[] }

export function checkOperatorInvitation(typed: unknown): RuleResult<string, 'required' | 'invalid'> {
  const email = normalizeEmail(typedText(fieldsOf(typed).email))
  const rule = checkEmail(email)
  return rule === undefined ? { ok: true, value: email } : { ok: false, rule }
}

export function readOperatorInvitations(body: unknown): ReadResult<readonly OperatorInvitation[]> {
  const { invitations } = fieldsOf(body)
  if (!Array.isArray(invitations)) {
    return unreadable(t("The online service's answer does not list the Invitations."))
  }
  return readList(invitations, readInvitation, value =>
    t("Invitation {number} in the online service's answer is not an Invitation to Vellora.", {
      number: value,
    }),
  )
}

export function readOperatorInvitation(body: unknown): ReadResult<OperatorInvitation> {
  return readAnsweredInvitation(body, readInvitation)
}

/** The first of each address; the online service lists the newest first. */
export function latestForEachEmail(
  invitations: readonly OperatorInvitation[],
): readonly OperatorInvitation[] {
  const seen = new Set<string>()
  return invitations.filter(({ email }) => !seen.has(email) && seen.add(email))
}

function isEmail(value: unknown): value is string {
  return isString(value) && checkEmail(value) === undefined
}
