import type { IncomingMessage } from 'node:http'
import type { SignIn } from '@vellora/records/people/session.ts'
import { callingAccount } from '../base/calling-account.ts'
import type { Pace } from '../base/turns.ts'
import type { Person } from '../domain/people/people.ts'
import { ownComputer } from '../domain/people/sessions.ts'
import type { OpenCall } from '../http/route.ts'

const WRONG = { error: 'too_many_attempts', withinMs: 15 * 60_000 }

/**
 * Wrong passwords for one person, from whatever address, make the next try wait and refuse nobody for long. All that
 * may be waited for together stays well below the 20 seconds after which Vellora gives up.
 */
const FOR_ONE_PERSON: Pace = { ...WRONG, free: 10, growsMs: 500, mostMs: 3000, places: 4 }
/** The same for everybody together, so that a stranger can't try one password on all of them at once. */
const FOR_EVERYBODY: Pace = { ...WRONG, free: 100, growsMs: 1, mostMs: 100, places: 30 }

type Call = Pick<OpenCall, 'service' | 'request'>

/** Waits until a password may be looked at, and counts it as a wrong one until the returned function takes that back. */
export async function waitForTry(
  { service: { store, turns }, request }: Call,
  person: Person | undefined,
  { login, computerId }: Pick<SignIn, 'login' | 'computerId'>,
): Promise<() => void> {
  // Guesses at an old password don't count against the next one.
  const who = person ? `${person.id} ${person.passwordHash}` : login.value
  const caller = callerOf(request)
  // Each Computer of the person has a line of its own: strangers, who sign in elsewhere, can't slow them down there.
  const own = person && ownComputer(store, person.id, computerId)
  if (own) return turns.take(FOR_ONE_PERSON, `${who} on ${own.id}`, caller)
  const takeBack = await turns.take(FOR_ONE_PERSON, who, caller)
  const takeBackFromAll = await turns.take(FOR_EVERYBODY, 'everybody', caller)
  return () => {
    takeBack()
    takeBackFromAll()
  }
}

/** For whoever has a link that was mailed to the person. */
export function waitForTryByLink({ service, request }: Call, person: Person): Promise<() => void> {
  const caller = callerOf(request)
  return service.turns.take(FOR_ONE_PERSON, `${person.id} ${person.passwordHash} by link`, caller)
}

function callerOf(request: IncomingMessage) {
  return { request, account: callingAccount(request.socket), sender: senderOf(request) }
}

/**
 * Only this machine reaches the service. Calls from elsewhere come by a proxy on it, which adds their sender last. It
 * only says who gives way when too many wait: a made-up one gets no more tries.
 */
function senderOf({ headers }: IncomingMessage): string {
  return (
    String(headers['x-forwarded-for'] ?? 'this machine')
      .split(',')
      .at(-1)
      ?.trim() ?? ''
  )
}
