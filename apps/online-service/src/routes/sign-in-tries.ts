import type { IncomingMessage } from 'node:http'
import type { SignIn } from '@vellora/records/people/session.ts'
import type { Limit } from '../base/limits.ts'
import type { Person } from '../domain/people/people.ts'
import { ownComputer } from '../domain/people/sessions.ts'
import type { OpenCall } from '../http/route.ts'

const WITHIN_MS = 15 * 60_000

/** Wrong passwords for one person from one address. A stranger who used theirs up keeps nobody else out. */
const FROM_ONE_ADDRESS: Limit = { error: 'too_many_attempts', most: 10, withinMs: WITHIN_MS }
/** The same from all addresses together, so that a stranger with many of them can't guess on and on. */
const FROM_ALL_ADDRESSES: Limit = { error: 'too_many_attempts', most: 50, withinMs: WITHIN_MS }

/** Counts a sign-in as a wrong one, or refuses it. To be taken back with the returned function once it is right. */
export function countTry(
  { service: { store, limits }, request }: Pick<OpenCall, 'service' | 'request'>,
  person: Person | undefined,
  { login, computerId }: Pick<SignIn, 'login' | 'computerId'>,
): () => void {
  // Guesses at an old password don't count against the next one.
  const who = person ? `${person.id} ${person.passwordHash}` : login.value
  // Each Computer of the person is counted apart: strangers, who sign in elsewhere, can't lock them out there.
  const own = person && ownComputer(store, person.id, computerId)
  const fromAll = `${who} on ${own?.id ?? 'another computer'}`
  const fromOne = `${fromAll} at ${addressOf(request)}`
  limits.take(FROM_ONE_ADDRESS, fromOne)
  limits.take(FROM_ALL_ADDRESSES, fromAll)
  return () => {
    limits.clear(FROM_ONE_ADDRESS, fromOne)
    limits.clear(FROM_ALL_ADDRESSES, fromAll)
  }
}

/** Only this machine reaches the service. Calls from elsewhere come by a proxy on it, which adds their sender last. */
function addressOf({ headers }: IncomingMessage): string {
  return (
    String(headers['x-forwarded-for'] ?? 'this machine')
      .split(',')
      .at(-1)
      ?.trim() ?? ''
  )
}
