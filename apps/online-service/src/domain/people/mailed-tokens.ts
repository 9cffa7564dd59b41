import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import type { Limit } from '../../base/limits.ts'
import { hashToken, newToken } from '../../base/secrets.ts'
import type { Service } from '../../base/service-context.ts'
import { mailedTokens, type Person, people } from './people.ts'

type Purpose = 'confirm' | 'reset'

const LASTS_MS = { confirm: 3 * DAY_MS, reset: HOUR_MS }

/** Mails that a person, or somebody who knows their address, can ask for. */
export const MAILS: Limit = { error: 'too_many_mails', most: 5, withinMs: 15 * 60_000 }

/** Mails the link that shows that an address is the person's own. Links to another address end with it. */
export function mailConfirmation(service: Service, person: Person): void {
  const others = "DELETE FROM mailedTokens WHERE purpose = 'confirm' AND personId = ? AND email <> ?"
  service.store.run(others, person.id, person.email)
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

/** Who may choose a new password by this link, as long as the address it went to is still theirs. */
export function personToReset(service: Service, token: string): Person | undefined {
  const kept = keptToken(service, 'reset', token)
  return kept && service.store.find(people, { id: kept.personId, email: kept.email })
}

/** From now on the address that the link went to is its person's, unless somebody else has taken it since. */
export function confirmAddress(service: Service, token: string): boolean {
  const { store, now } = service
  const kept = keptToken(service, 'confirm', token)
  const person = kept && store.find(people, { id: kept.personId })
  const holder = kept && store.find(people, { email: kept.email })
  if (!person || (holder && holder.id !== person.id)) return false
  const emailConfirmedAt = (holder && person.emailConfirmedAt) ?? new Date(now()).toISOString()
  store.change(people, { id: person.id }, { email: kept.email, emailConfirmedAt, letIn: true })
  return true
}

/** What a new password ends. Whoever was never let in still needs the link to their first address. */
export function forgetLinks({ store }: Service, { id: personId, letIn }: Person): void {
  store.remove(mailedTokens, { purpose: 'reset', personId })
  if (letIn) store.remove(mailedTokens, { purpose: 'confirm', personId })
}

function keptToken({ store, now }: Service, purpose: Purpose, token: string) {
  const kept = store.find(mailedTokens, { hash: hashToken(token), purpose })
  return kept && kept.expiresAt > now() ? kept : undefined
}

function tokenFor({ store, now }: Service, purpose: Purpose, { id, email }: Person): string {
  const token = newToken()
  const expiresAt = now() + LASTS_MS[purpose]
  store.insert(mailedTokens, { hash: hashToken(token), purpose, personId: id, email, expiresAt })
  return token
}
