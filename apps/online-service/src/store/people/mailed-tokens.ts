import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import type { Limit } from '../../frame/limits.ts'
import type { Service } from '../../frame/service-context.ts'
import { mailedTokens, type Person, people } from './people.ts'
import { hashToken, newToken } from './secrets.ts'

type Purpose = 'confirm' | 'reset'

const LASTS_MS = { confirm: 3 * DAY_MS, reset: HOUR_MS }

/** Mails that a person, or somebody who knows their address, can ask for. */
export const MAILS: Limit = { error: 'too_many_mails', most: 5, withinMs: 15 * 60_000 }

/** Mails the link that shows that an address is the person's own. */
export function mailConfirmation(service: Service, person: Person): void {
  const link = `${service.address}/confirm-email/${tokenFor(service, 'confirm', person)}`
  const letter = spokenIn(person.language, () => ({
    subject: t('Confirm your email for Vellora'),
    text: t('Hello {username},\n\nOpen this link to confirm your email:\n{link}\n\nIt works for 3 days.', {
      username: person.username,
      link,
    }),
  }))
  service.mail({ to: person.email, ...letter })
}

export function mailPasswordReset(service: Service, person: Person): void {
  const link = `${service.address}/forgot-password/${tokenFor(service, 'reset', person)}`
  const letter = spokenIn(person.language, () => ({
    subject: t('Choose a new password for Vellora'),
    text: t(
      'Hello {username},\n\nOpen this link to choose a new password:\n{link}\n\nIt works for an hour. If you did not ask for it, do nothing.',
      { username: person.username, link },
    ),
  }))
  service.mail({ to: person.email, ...letter })
}

/** Whose mailed token this is, as long as the address it went to is still theirs. */
export function personWithToken(
  { store, now }: Service,
  purpose: Purpose,
  token: string,
): Person | undefined {
  const kept = store.find(mailedTokens, { hash: hashToken(token), purpose })
  return kept && kept.expiresAt > now()
    ? store.find(people, { id: kept.personId, email: kept.email })
    : undefined
}

export function forgetTokens({ store }: Service, purpose: Purpose, person: Person): void {
  store.remove(mailedTokens, { purpose, personId: person.id })
}

function tokenFor({ store, now }: Service, purpose: Purpose, { id, email }: Person): string {
  const token = newToken()
  const expiresAt = now() + LASTS_MS[purpose]
  store.insert(mailedTokens, { hash: hashToken(token), purpose, personId: id, email, expiresAt })
  return token
}
