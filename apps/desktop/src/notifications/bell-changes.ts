import { ownValue } from '@vellora/records/core/own-value.ts'
import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import type { Bell } from '@vellora/records/notifications/notification-bell.ts'
import type { PersonAnswer } from '../session/person-asker.ts'
import type { BellPressed } from './window-calls.ts'

/** What a press in the bell asks of the online service. */
export type BellChange = {
  readonly path: string
  /** The status that says it is done. */
  readonly succeeds: number
  /** For the log, after "Could not". */
  readonly action: string
  /** What the person reads when the online service does not do it. */
  readonly refusal: string
  /** How the bell looks at once. */
  readonly shows?: (bell: Bell) => Bell
}

type Refused = Extract<BellPressed, { ok: false }>

/** `reason` is the online service's code for why it did not do it. */
export type BellChangeResult = { readonly ok: true } | (Refused & { readonly reason?: string })

export function readChange(notificationId: string): BellChange {
  return {
    path: `/notifications/${encodeURIComponent(notificationId)}/read`,
    succeeds: 204,
    action: 'mark a Notification read',
    refusal: 'Vellora could not mark that read. Try again.',
    shows: bell => withRead(bell, id => id === notificationId),
  }
}

export const READ_ALL_CHANGE: BellChange = {
  path: '/notifications/read-all',
  succeeds: 204,
  action: 'mark every Notification read',
  refusal: 'Vellora could not mark them read. Try again.',
  shows: bell => withRead(bell, () => true),
}

export function acceptChange(invitationId: string): BellChange {
  return {
    path: `/invitations/${encodeURIComponent(invitationId)}/accept`,
    succeeds: 200,
    action: 'accept an Invitation',
    refusal: "That invitation can't be accepted any more.",
  }
}

const WHY_NOT_ACCEPTED: Readonly<Record<string, string>> = {
  page_full: 'That Page already has its 3 people.',
  already_member: 'You are already on that Page.',
  lapsed: 'That invitation has run out. Ask for a new one.',
  cancelled: 'That invitation was cancelled.',
  used: 'That invitation was already used.',
}

/** Why an Invitation was not accepted, as the person reads it. */
export function notAccepted({ message, reason = '' }: Refused & { readonly reason?: string }): Refused {
  return refused(ownValue(WHY_NOT_ACCEPTED, reason) ?? message)
}

export function refused(message: string): Refused {
  return { ok: false, message }
}

/** What became of a change. `warn` logs a failure that the person's own sign-in or build does not explain. */
export function changeResult(
  { succeeds, action, refusal }: BellChange,
  answer: PersonAnswer | undefined,
  warn: (line: string) => void,
): BellChangeResult {
  if (!answer) return refused('You are signed out. Sign in again.')
  if (answer.kind === 'not_asked') return refused('Vellora is not connected to the online service.')
  if (answer.kind === 'answer' && answer.status === succeeds) return { ok: true }
  warn(`Could not ${action}: ${reasonOf(answer)}`)
  if (answer.kind === 'no_answer') return refused('Vellora could not reach the online service. Try again.')
  const { reason } = fieldsOf(answer.body)
  return { ...refused(refusal), ...(isText(reason) && { reason }) }
}

export function reasonOf(answer: PersonAnswer): string {
  return answer.kind === 'answer' ? `the online service answered ${answer.status}` : answer.reason
}

function withRead(bell: Bell, isMeant: (id: string) => boolean): Bell {
  return {
    ...bell,
    notifications: bell.notifications.map(entry => (isMeant(entry.id) ? { ...entry, read: true } : entry)),
  }
}
