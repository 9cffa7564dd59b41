import {
  fieldsOf,
  firstProblems,
  isString,
  isText,
  isTime,
  type ReadResult,
  readList,
  unreadable,
} from '../core/parsed.ts'
import { oneOf, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'

/** The page that signs a phone in; the online service puts it in front of each code. */
export const PHONE_PAGE_URL = 'https://vellora.example/phone'
/**
 * Goes with the sign-in of a Phone page that Vellora shows in its own computer's browser: `first` for the first since
 * Vellora started, which takes the place of those of earlier runs, else `next`.
 */
export const BROWSER_HEADER = 'vellora-browser'
/** How long a code works. */
export const phoneCodeMinutes = 2

const PHONE_CODE_TOKEN = /^[A-Za-z0-9_-]{43}$/

const readPhone = readerOf({
  id: isText,
  name: isText,
  platform: oneOf(['iphone', 'android', 'other']),
  /** How a phone was signed in: by a code, or with the password. */
  way: oneOf(['qr', 'password']),
  addedAt: isTime,
  lastUsedAt: isTime,
})
export type Phone = Read<typeof readPhone>

/** The address that a phone opens to be signed in once. */
const readCode = readerOf({ address: isCodeAddress, expiresAt: isTime })
export type PhoneCode = Read<typeof readCode>

export function readPhones(body: unknown): ReadResult<readonly Phone[]> {
  const { phones } = fieldsOf(body)
  if (!Array.isArray(phones)) {
    return unreadable(t("The online service's answer is not the list of your phones."))
  }
  const read = readList(phones, readPhone, value =>
    t("Phone {number} in the online service's list is not one this version of Vellora can read.", {
      number: value,
    }),
  )
  return firstProblems(read, 1)
}

export function readPhoneCode(body: unknown): ReadResult<PhoneCode> {
  const code = readCode(body)
  return code
    ? { ok: true, value: code }
    : unreadable(t("The online service's answer is not a code for your phone."))
}

function isCodeAddress(value: unknown): value is string {
  const start = `${PHONE_PAGE_URL}#code=`
  return isString(value) && value.startsWith(start) && PHONE_CODE_TOKEN.test(value.slice(start.length))
}
