import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import type { RowOf } from '../../base/database.ts'
import type { Limit } from '../../base/limits.ts'
import { hashToken, newToken } from '../../base/secrets.ts'
import type { Service } from '../../base/service-context.ts'
import { mailedTokens, type Person, people, personWithAddress } from './people.ts'

type Purpose = RowOf<typeof mailedTokens>['purpose']
/** What a link is for: that an address becomes a person's, or that they choose a new password. */
export type Asked = { readonly person: Person; readonly email: string }
export type LateLink = Asked & { readonly purpose: Purpose }

const LASTS_MS = { confirm: 3 * DAY_MS, reset: HOUR_MS }
/** As long as the mails themselves are kept, a link that came too late brings a new one. */
const KNOWN_AFTERWARDS_MS = 30 * DAY_MS

/** Mails that a person, or somebody who knows their address, can ask for. */
export const MAILS: Limit = { error: 'too_many_mails', most: 5, withinMs: 15 * 60_000 }

/** Mails the link that shows that an address is the person's own. Links to another address end with it. */
export function mailConfirmation(service: Service, person: Person): void {
  const others = "DELETE FROM mailedTokens WHERE purpose = 'confirm' AND personId = ? AND email <> ?"
  service.store.run(others, person.id, person.email)
  const link = `${service.address}/confirm-email/${tokenFor(service, 'confirm', person)}`
  const letter = spokenIn(person.language, () => ({
    subject: t('Confirm your email for Vellora'),
    text: t(
      'Hello {username},\n\nOpen this link to confirm your email:\n{link}\n\nIt works for 3 days, or until the online service restarts. Its page then sends you a new one.',
      { username: person.username, link },
    ),
  }))
  service.mail({ to: person.email, ...letter })
}

export function mailPasswordReset(service: Service, person: Person): void {
  const link = `${service.address}/forgot-password/${tokenFor(service, 'reset', person)}`
  const letter = spokenIn(person.language, () => ({
    subject: t('Choose a new password for Vellora'),
    text: t(
      'Hello {username},\n\nOpen this link to choose a new password:\n{link}\n\nIt works for an hour, or until the online service restarts. Its page then sends you a new one. If you did not ask for it, do nothing.',
      { username: person.username, link },
    ),
  }))
  service.mail({ to: person.email, ...letter })
}

/** Who may choose a new password by this link. */
export function personToReset(service: Service, token: string): Person | undefined {
  const link = linkOf(service, token)
  return link?.purpose === 'reset' && !link.isLate ? link.person : undefined
}

/** Who wants the address that this link went to. */
export function personToConfirm(service: Service, token: string): Asked | undefined {
  const link = linkOf(service, token)
  return link?.purpose === 'confirm' && !link.isLate ? link : undefined
}

/**
 * A link that came too late, or from before a restart: while the service was away, another program may have heard it. It
 * lets nobody in any more, and only brings a new one to the address that it went to.
 */
export function lateLink(service: Service, token: string): LateLink | undefined {
  const link = linkOf(service, token)
  return link?.isLate ? link : undefined
}

/** Whether a new one was mailed. Somebody may have asked for many. */
export function mailAgain(service: Service, { purpose, person, email }: LateLink): boolean {
  if (!service.limits.allows(MAILS, person.id)) return false
  const mail = purpose === 'confirm' ? mailConfirmation : mailPasswordReset
  mail(service, { ...person, email })
  service.store.afterCommit(() => service.limits.take(MAILS, person.id))
  return true
}

export function forgetOldLinks({ store, now }: Service): void {
  store.run('DELETE FROM mailedTokens WHERE expiresAt < ?', now() - KNOWN_AFTERWARDS_MS)
}

/** What a new password ends. Whoever was never let in still needs the link to their first address. */
export function forgetLinks({ store }: Service, { id: personId, letIn }: Person): void {
  store.remove(mailedTokens, { purpose: 'reset', personId })
  if (letIn) store.remove(mailedTokens, { purpose: 'confirm', personId })
}

/** Nothing when the address has become somebody else's since. A new password is only for who still has it. */
function linkOf({ store, now, run }: Service, token: string) {
  const kept = store.find(mailedTokens, { hash: hashToken(token) })
  const person = kept && store.find(people, { id: kept.personId })
  if (!person) return undefined
  const { purpose, email, expiresAt } = kept
  const holder = personWithAddress({ store }, email)
  if (holder && holder.id !== person.id) return undefined
  if (purpose === 'reset' && email !== person.email) return undefined
  return { purpose, person, email, isLate: kept.run !== run || expiresAt <= now() }
}

function tokenFor({ store, now, run }: Service, purpose: Purpose, { id, email }: Person): string {
  const token = newToken()
  const expiresAt = now() + LASTS_MS[purpose]
  store.insert(mailedTokens, { hash: hashToken(token), purpose, personId: id, email, expiresAt, run })
  return token
}
