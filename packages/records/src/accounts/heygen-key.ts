import { DAY_MS } from '../core/calendar-days.ts'
import { capitalised } from '../core/capitalised.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import {
  areStrings,
  fieldsOf,
  isNumber,
  isOneOf,
  isRecord,
  isTime,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** What a key has to allow. */
export const HEYGEN_SCOPES = [
  'videos:write',
  'avatars:read',
  'voices:read',
  'assets:write',
  'account:read',
] as const
export type HeygenScope = (typeof HEYGEN_SCOPES)[number]

export const HEYGEN_KEY_MAX_LENGTH = 512
export const HEYGEN_EXPIRY_WARNING_DAYS = 7
/** The most videos that are made at once. */
export const HEYGEN_MAX_RUNNING = 10
/** Where the API balance is topped up. */
export const HEYGEN_BILLING_PAGE = 'https://app.heygen.com/developers/billing'

const EVERY_SCOPE = '*:*'
const KEY_MODES = ['full', 'read_only', 'custom'] as const
const FREE_TIER = 'free'
const PAID_TIERS = ['starter', 'creator', 'pro', 'team', 'enterprise', 'business_plus'] as const
const SPACE_OR_CONTROL = /[\s\u0000-\u001F\u007F]/

const EXPIRY_WARNING =
  'Your HeyGen key expires {inDays}. Make a new key in HeyGen and use Change key on Connections before then, or Posts that use HeyGen will wait.'
const ENGLISH_EXPIRY_WARNING =
  /^Your HeyGen key expires (?:(today)|(tomorrow)|in (\d+) days)\. Make a new key in HeyGen/

export type HeygenKeyFacts = {
  readonly mode: (typeof KEY_MODES)[number]
  readonly scopes: readonly string[]
  /** Null for a key without an end. */
  readonly expiresAt: string | null
}

export type HeygenAccount = { readonly plan?: 'free' | 'paid'; readonly balanceUsd?: number }

export type HeygenKeyExpiry = {
  readonly state: 'none' | 'ended' | 'soon' | 'fine'
  /** Whole days left, a begun one counted. */
  readonly days: number
}

/** Why a pasted key was not kept. */
export type HeygenKeyRefusal =
  | { readonly why: 'not_accepted' | 'unreachable' | 'unreadable' }
  | { readonly why: 'missing_scopes'; readonly missing: readonly HeygenScope[] }

export function parseHeygenKey(pasted: unknown): ReadResult<string> {
  // Copying from a right-to-left page can bring unseen direction marks along.
  const key = typeof pasted === 'string' ? pasted.replace(/\p{Cf}/gu, '').trim() : ''
  if (key === '') return unreadable(t('Paste your HeyGen key.'))
  if (key.length > HEYGEN_KEY_MAX_LENGTH) {
    return unreadable(t('That is too long to be a HeyGen key. Paste only the key.'))
  }
  if (SPACE_OR_CONTROL.test(key)) {
    return unreadable(t('A HeyGen key has no spaces in it. Paste only the key.'))
  }
  return { ok: true, value: key }
}

/** HeyGen's answer about a key. */
export function readHeygenKeyFacts(answer: unknown): ReadResult<HeygenKeyFacts> {
  const { data } = fieldsOf(answer)
  if (!isRecord(data)) return unreadable(t("HeyGen's answer about the key had no details in it."))
  const { scopes, scope_mode: mode, expires_at: end } = data
  if (!areStrings(scopes)) {
    return unreadable(t("HeyGen's answer about the key did not list its scopes."))
  }
  return {
    ok: true,
    value: {
      mode: isOneOf(KEY_MODES, mode) ? mode : scopes.includes(EVERY_SCOPE) ? 'full' : 'custom',
      scopes,
      expiresAt: isTime(end) ? new Date(end).toISOString() : null,
    },
  }
}

export function missingHeygenScopes(granted: readonly string[]): readonly HeygenScope[] {
  return HEYGEN_SCOPES.filter(needed => !isScopeGranted(granted, needed))
}

export function isFullAccess({ mode, scopes }: HeygenKeyFacts): boolean {
  return mode === 'full' || scopes.includes(EVERY_SCOPE)
}

/** The plan and the API balance, as far as HeyGen's answer about the account gives them. */
export function readHeygenAccount(answer: unknown): HeygenAccount {
  const { billing_type: billing, wallet, subscription } = fieldsOf(fieldsOf(answer).data)
  const plan = planOf(billing, fieldsOf(subscription).plan)
  const { currency, remaining_balance: balance } = fieldsOf(wallet)
  const isShown = billing === 'wallet' && currency === 'usd' && isNumber(balance)
  return { ...(plan && { plan }), ...(isShown && { balanceUsd: balance }) }
}

export function heygenKeyExpiry(expiresAt: string | null, now: number): HeygenKeyExpiry {
  if (!isTime(expiresAt)) return { state: 'none', days: 0 }
  const left = Date.parse(expiresAt) - now
  if (left <= 0) return { state: 'ended', days: 0 }
  const days = Math.ceil(left / DAY_MS)
  return { state: days <= HEYGEN_EXPIRY_WARNING_DAYS ? 'soon' : 'fine', days }
}

export function heygenExpiryWarning(days: number): string {
  return t(EXPIRY_WARNING, { inDays: inDaysWords(days) })
}

/** Translates a stored expiry warning; any other text stays as it is. */
export function heygenExpiryWords(detail: string): string {
  const found = ENGLISH_EXPIRY_WARNING.exec(detail)
  if (!found) return detail
  const [, today, tomorrow, days] = found
  return heygenExpiryWarning(today ? 0 : tomorrow ? 1 : Number(days))
}

export function isHeygenExpiryLine(detail: string): boolean {
  const [start = ''] = t(EXPIRY_WARNING).split('{inDays}', 1)
  return detail.startsWith(start)
}

export function isHeygenKeyLine(detail: string): boolean {
  return /\bHeyGen key\b/.test(detail)
}

/** Why a step waits for a key. */
export function heygenPauseWhy(step: string, hasNoKey: boolean): string {
  const reason = hasNoKey
    ? t('there is no HeyGen key on this computer')
    : t('HeyGen is not accepting the HeyGen key on this computer')
  const sentence = step === '' ? capitalised(reason) : t('{step} needs HeyGen, but ', { step }) + reason
  return t('{sentence}. Add a new HeyGen key on Connections: making carries on by itself.', { sentence })
}

export function heygenRefusalWords(refusal: HeygenKeyRefusal): string {
  switch (refusal.why) {
    case 'not_accepted':
      return t('HeyGen did not accept this key. Copy the whole key from HeyGen again, or make a new one.')
    case 'unreachable':
      return t('Vellora could not reach HeyGen to check the key. Try again in a moment.')
    case 'unreadable':
      return t(
        "Vellora could not read HeyGen's answer about the key, so the key was not added. Try again in a moment.",
      )
    case 'missing_scopes':
      return t(
        'This key does not allow {missing}. Make a new key in HeyGen that allows {scopesWords}, and paste that one.',
        { missing: joinedWithAnd(refusal.missing), scopesWords: scopesWords() },
      )
  }
}

export function scopesWords(): string {
  return joinedWithAnd(HEYGEN_SCOPES)
}

/** A scope to write includes the one to read the same. */
function isScopeGranted(granted: readonly string[], needed: HeygenScope): boolean {
  if (granted.includes(needed) || granted.includes(EVERY_SCOPE)) return true
  const [resource, access] = needed.split(':')
  return access === 'read' && (granted.includes(`${resource}:write`) || granted.includes('*:read'))
}

function planOf(billing: unknown, tier: unknown): HeygenAccount['plan'] {
  if (billing === 'wallet' || billing === 'usage_based') return 'paid'
  if (billing !== 'subscription') return undefined
  if (tier === FREE_TIER) return 'free'
  return isOneOf(PAID_TIERS, tier) ? 'paid' : undefined
}

function inDaysWords(days: number): string {
  if (days <= 0) return t('today')
  return days === 1 ? t('tomorrow') : t('in {days} days', { days })
}
