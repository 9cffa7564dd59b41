import { fieldsOf, isOneOf, isRecord, isText, isTime, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** The page that signs a phone in; the online service puts it in front of each code. */
export const PHONE_PAGE_URL = 'https://vellora.example/phone'
/** How long a code works. */
export const phoneCodeMinutes = 2

const PHONE_PLATFORMS = ['iphone', 'android', 'other'] as const
/** How a phone was signed in: by a code, or with the password. */
const PHONE_WAYS = ['qr', 'password'] as const
const PHONE_CODE_TOKEN = /^[A-Za-z0-9_-]{43}$/

export type Phone = {
  readonly id: string
  readonly name: string
  readonly platform: (typeof PHONE_PLATFORMS)[number]
  readonly way: (typeof PHONE_WAYS)[number]
  readonly addedAt: string
  readonly lastUsedAt: string
}

/** The address that a phone opens to be signed in once. */
export type PhoneCode = { readonly address: string; readonly expiresAt: string }

export function readPhones(body: unknown): ReadResult<readonly Phone[]> {
  const { phones } = fieldsOf(body)
  if (!Array.isArray(phones)) {
    return unreadable(t("The online service's answer is not the list of your phones."))
  }
  const read = Array.from(phones, readPhone)
  const firstWrong = read.indexOf(null)
  return firstWrong === -1
    ? { ok: true, value: read.filter(phone => phone !== null) }
    : unreadable(
        t("Phone {value} in the online service's list is not one this version of Vellora can read.", {
          value: firstWrong + 1,
        }),
      )
}

export function readPhoneCode(body: unknown): ReadResult<PhoneCode> {
  const { address, expiresAt } = fieldsOf(body)
  const start = `${PHONE_PAGE_URL}#code=`
  const isCode =
    typeof address === 'string' &&
    address.startsWith(start) &&
    PHONE_CODE_TOKEN.test(address.slice(start.length))
  return isCode && isTime(expiresAt)
    ? { ok: true, value: { address, expiresAt } }
    : unreadable(t("The online service's answer is not a code for your phone."))
}

function readPhone(value: unknown): Phone | null {
  if (!isRecord(value)) return null
  const { id, name, platform, way, addedAt, lastUsedAt } = value
  if (!isText(id) || !isText(name) || !isOneOf(PHONE_PLATFORMS, platform)) return null
  if (!isOneOf(PHONE_WAYS, way) || !isTime(addedAt) || !isTime(lastUsedAt)) return null
  return { id, name, platform, way, addedAt, lastUsedAt }
}
