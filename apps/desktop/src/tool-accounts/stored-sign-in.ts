import { isNumber, isPositive, isRecord, isText, parsedJson } from '@vellora/records/core/parsed.ts'
import type { SecretStore } from '../session/chunked-credential-store.ts'

/** A sign-in to a tool, as the credential store keeps it. */
export type StoredSignIn = {
  readonly accessToken: string
  /** Without it, the sign-in cannot be renewed. */
  readonly refreshToken?: string
  /** In ms; without it, the sign-in never ends by itself. */
  readonly expiresAt?: number
  readonly scope?: string
  /** What the tool registered Vellora as. */
  readonly clientId?: string
  readonly tokenEndpoint?: string
}

/** A sign-in that ends sooner counts as ended. */
export const SIGN_IN_MARGIN_MS = 120_000

const STORED_FIELDS = [
  'accessToken',
  'refreshToken',
  'expiresAt',
  'scope',
  'clientId',
  'tokenEndpoint',
] satisfies (keyof StoredSignIn)[]

export type TokenAnswer = Pick<StoredSignIn, 'accessToken' | 'refreshToken' | 'expiresAt' | 'scope'>

/** Where the credential store has a tool's sign-in. */
export function signInKey(account: { readonly id: string }): string {
  return `tool-account/${account.id}`
}

/** `undefined` when a field is not what it should be: half a sign-in is none. */
export function parseStoredSignIn(text: string): StoredSignIn | undefined {
  const stored = parsedJson(text)
  if (!isRecord(stored)) return undefined
  const { accessToken, refreshToken, expiresAt, scope, clientId, tokenEndpoint } = stored
  if (!isText(accessToken) || !isTextOrMissing(refreshToken) || !isTextOrMissing(clientId)) return undefined
  if (!isTextOrMissing(tokenEndpoint) || (expiresAt !== undefined && !isNumber(expiresAt))) return undefined
  if (scope !== undefined && typeof scope !== 'string') return undefined
  return {
    accessToken,
    ...(refreshToken !== undefined && { refreshToken }),
    ...(expiresAt !== undefined && { expiresAt }),
    ...(scope !== undefined && { scope }),
    ...(clientId !== undefined && { clientId }),
    ...(tokenEndpoint !== undefined && { tokenEndpoint }),
  }
}

/** The sign-in as the credential store has it, its fields always in one order. */
export function signInText(signIn: StoredSignIn): string {
  return JSON.stringify(signIn, STORED_FIELDS)
}

export async function loadSignIn(
  account: { readonly id: string },
  store: Pick<SecretStore, 'get'>,
): Promise<StoredSignIn | undefined> {
  const text = await store.get(signInKey(account))
  return text === undefined ? undefined : parseStoredSignIn(text)
}

/** Reads what a sign-in server answers, and throws a sentence for what it cannot use. */
export function signInFromTokenResponse(body: unknown, now: number): TokenAnswer {
  if (!isRecord(body)) throw new Error("The sign-in server's answer was not one Vellora could understand.")
  const { access_token, token_type, refresh_token, expires_in, scope } = body
  if (!isText(access_token)) throw new Error('The sign-in server did not send an access token.')
  if (token_type !== undefined && String(token_type).toLowerCase() !== 'bearer') {
    throw new Error(`The sign-in server sent a ${token_type} token, and Vellora uses Bearer tokens.`)
  }
  return {
    accessToken: access_token,
    ...(isText(refresh_token) && { refreshToken: refresh_token }),
    ...(isPositive(expires_in) && { expiresAt: now + expires_in * 1000 }),
    ...(isText(scope) && { scope }),
  }
}

export function signInHasEnded(
  { expiresAt }: StoredSignIn,
  now: number,
  marginMs: number = SIGN_IN_MARGIN_MS,
): boolean {
  return expiresAt !== undefined && expiresAt <= now + marginMs
}

export function canBeRenewed({ refreshToken }: StoredSignIn): boolean {
  return refreshToken !== undefined
}

/** What is left of a sign-in whose renewal was refused. */
export function endedSignIn({ refreshToken: _, ...before }: StoredSignIn, now: number): StoredSignIn {
  return { ...before, expiresAt: now }
}

export function renewedSignIn(
  { expiresAt: _, ...before }: StoredSignIn,
  answer: TokenAnswer,
  tokenEndpoint: string,
): StoredSignIn {
  return { ...before, ...answer, tokenEndpoint }
}

function isTextOrMissing(value: unknown): value is string | undefined {
  return value === undefined || isText(value)
}
