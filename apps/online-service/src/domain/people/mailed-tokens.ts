import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import type { Limit } from '../../base/limits.ts'
import { hashToken, newToken } from '../../base/secrets.ts'
import type { Service } from '../../base/service-context.ts'
import { mailedTokens, type Person, people, personWithAddress } from './people.ts'

type Purpose = 'confirm' | 'reset'
/** What a link is for: that an address becomes a person's, or that they choose a new password. */
export type Asked = { readonly person: Person; readonly email: string }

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
  const found = personByLink(service, 'reset', token)
  return found && found.email === found.person.email ? found.person : undefined
}

/** Who wants the address that this link went to. */
export function personToConfirm(service: Service, token: string): Asked | undefined {
  return personByLink(service, 'confirm', token)
}

/** What a new password ends. Whoever was never let in still needs the link to their first address. */
export function forgetLinks({ store }: Service, { id: personId, letIn }: Person): void {
  store.remove(mailedTokens, { purpose: 'reset', personId })
  if (letIn) store.remove(mailedTokens, { purpose: 'confirm', personId })
}

/** Nothing as well when the address has become somebody else's since. */
function personByLink({ store, now }: Service, purpose: Purpose, token: string): Asked | undefined {
  const kept = store.find(mailedTokens, { hash: hashToken(token), purpose })
  if (!kept || kept.expiresAt <= now()) return undefined
  const { personId, email } = kept
  const person = store.find(people, { id: personId })
  const holder = personWithAddress({ store }, email)
  return person && (!holder || holder.id === personId) ? { person, email } : undefined
}

function tokenFor({ store, now }: Service, purpose: Purpose, { id, email }: Person): string {
  const token = newToken()
  const expiresAt = now() + LASTS_MS[purpose]
  store.insert(mailedTokens, { hash: hashToken(token), purpose, personId: id, email, expiresAt })
  return token
}
