import { textStart } from '../core/cut-text.ts'
import {
  type CheckResult,
  checkedFields,
  type FieldProblem,
  fieldsOf,
  isText,
  trimmedText,
  typedText,
} from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { normalizeEmail, normalizeUsername, PASSWORD_MAX } from './user.ts'

export const COMPUTER_NAME_MAX = 60
const LOGIN_MAX = 254

/** What a person types to say who they are. */
export type Login = { readonly kind: 'username' | 'email'; readonly value: string }

export type SignIn = {
  readonly login: Login
  readonly password: string
  readonly computerName: string
  /** Null on a Computer that never signed in. */
  readonly computerId: string | null
}
export type SignInProblem = FieldProblem<'login' | 'password' | 'computerName', 'required' | 'too_long'>

/** What this Computer is called at its first sign-in. */
export function defaultComputerName(hostName: string): string {
  return textStart(hostName.trim(), COMPUTER_NAME_MAX).trimEnd() || t('This computer')
}

export function normalizeLogin(typed: string): Login {
  const username = normalizeUsername(typed)
  return username.includes('@')
    ? { kind: 'email', value: normalizeEmail(typed) }
    : { kind: 'username', value: username }
}

export function checkSignIn(typed: unknown): CheckResult<SignIn, SignInProblem> {
  const fields = fieldsOf(typed)
  const login = normalizeLogin(typedText(fields.login))
  const password = typedText(fields.password)
  const computerName = trimmedText(fields.computerName)
  const computerId = isText(fields.computerId) ? fields.computerId : null
  return checkedFields(
    { login, password, computerName, computerId },
    ['login', lengthProblem(login.value, LOGIN_MAX)],
    ['password', lengthProblem(password, PASSWORD_MAX)],
    ['computerName', lengthProblem(computerName, COMPUTER_NAME_MAX)],
  )
}

function lengthProblem(text: string, most: number) {
  if (text === '') return 'required'
  return text.length > most ? 'too_long' : undefined
}
