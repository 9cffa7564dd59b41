/*
 * Decides whether a pasted HeyGen key is good enough to keep, and stores it with its expiry. A key
 * is parsed, asked about itself and then tried with one read for each scope, and `verdictOf`
 * weighs the results. Storing is the last step, so a refusal at an earlier one does not touch what
 * is stored. Loading, adding and removing share one vault name.
 */
import {
  HEYGEN_SCOPES,
  type HeygenAccount,
  type HeygenKeyFacts,
  type HeygenKeyRefusal,
  type HeygenScope,
  heygenRefusalWords,
  isFullAccess,
  missingHeygenScopes,
  parseHeygenKey,
  readHeygenAccount,
  readHeygenKeyFacts,
} from '@vellora/records/accounts/heygen-key.ts'
import type { HeygenKeyResult } from '@vellora/records/accounts/tool-accounts-state.ts'
import { fieldsOf, isString, isText, parsedJson } from '@vellora/records/core/parsed.ts'
import { sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { failedAnswer } from '../base/worded-error.ts'
import type { SecretStore } from '../session/chunked-credential-store.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { HEYGEN } from './accounts.ts'
import { type HeygenClient, HeygenError, heygenClient, MISSING_SCOPE_CODE } from './heygen-client.ts'
import { wasSignInRefused } from './mcp-errors.ts'
import { signInKey } from './stored-sign-in.ts'

/**
 * Kept as JSON in the secret store. `expiresAt` is null when no expiry is recorded.
 */
export type HeygenKey = { readonly key: string; readonly expiresAt: string | null }

/**
 * The store is narrowed to `set`, so adding a key can neither read nor delete one. `clientFor`
 * allows another client in place of the real one.
 */
export type HeygenKeyDeps = {
  readonly store: Pick<SecretStore, 'set'>
  readonly clientFor?: (key: string) => HeygenClient
  readonly logger?: WarningLog
}

type KeyCheck =
  | {
      readonly ok: true
      readonly fullAccess: boolean
      readonly expiresAt: string | null
      readonly account: HeygenAccount
    }
  | { readonly ok: false; readonly refusal: HeygenKeyRefusal }

/**
 * `error` is present only on a failed read, and `verdictOf` tests for its presence, not its value.
 */
type Probed = { readonly scope: HeygenScope; readonly answer?: unknown; readonly error?: unknown }
type Log = (line: string) => void

/**
 * Changing this name would leave a key that is already stored out of reach.
 */
export const HEYGEN_VAULT_NAME = signInKey(HEYGEN)

/** A read that tests each scope. */
const PROBES: readonly (readonly [HeygenScope, (client: HeygenClient) => Promise<unknown>])[] = [
  ['account:read', client => client.me()],
  ['videos:write', client => client.probe('videos')],
  ['avatars:read', client => client.probe('avatars')],
  ['voices:read', client => client.probe('voices')],
  ['assets:write', client => client.probe('assets')],
]

/** A damaged record reads as no key. */
export async function loadHeygenKey(store: Pick<SecretStore, 'get'>): Promise<HeygenKey | undefined> {
  // A missing entry is read as empty text and so ends as no key. A record without an expiry reads
  // as null.
  const { key, expiresAt = null } = fieldsOf(parsedJson((await store.get(HEYGEN_VAULT_NAME)) ?? ''))
  return isText(key) && (expiresAt === null || isString(expiresAt)) ? { key, expiresAt } : undefined
}

/** Stores a pasted key once HeyGen has accepted it. A refused one leaves the stored key in place. */
export async function addHeygenKey(pasted: unknown, deps: HeygenKeyDeps): Promise<HeygenKeyResult> {
  const { store, clientFor = key => heygenClient({ key }) } = deps
  const { warn } = createWarnings(deps.logger)
  const key = parseHeygenKey(pasted)
  // A paste of the wrong form ends here, before anything is sent.
  if (!key.ok) return failedAnswer(sentences(...key.problems))
  let checked: KeyCheck
  try {
    checked = await checkHeygenKey(clientFor(key.value), warn)
  } catch (error) {
    // `checkHeygenKey` catches the failures of its own calls. This is for `clientFor`, which may
    // throw while it makes the client.
    checked = refusalFor(error, warn)
  }
  if (!checked.ok) {
    const { refusal } = checked
    return failedAnswer(
      sentenceBy(() => heygenRefusalWords(refusal)),
      { refusal },
    )
  }
  const { fullAccess, expiresAt } = checked
  try {
    // Stores the parsed value, not the text as it was pasted.
    await store.set(HEYGEN_VAULT_NAME, JSON.stringify({ key: key.value, expiresAt }))
    return { ok: true, fullAccess, expiresAt }
  } catch (error) {
    warn(`The HeyGen key could not be kept in Credential Manager: ${describeFailure(error)}`)
    return failedAnswer(
      "Vellora could not keep the key in this computer's password store, so nothing was kept. Try again.",
    )
  }
}

/** Asks HeyGen about a key, with reads only. */
export async function checkHeygenKey(client: HeygenClient, log: Log): Promise<KeyCheck> {
  try {
    const facts = readHeygenKeyFacts(await client.keySelf())
    // Without readable facts the scopes cannot be judged, so the probes are not started.
    if (!facts.ok) return refused('unreadable', facts.problems.join(' '), log)
    return verdictOf(facts.value, await probeAll(client), log)
  } catch (error) {
    return refusalFor(error, log)
  }
}

export function removeHeygenKey(store: Pick<SecretStore, 'delete'>): Promise<void> {
  return store.delete(HEYGEN_VAULT_NAME)
}

/** The log's words for a failed HeyGen call. */
export function heygenFailureDetail(error: unknown): string {
  // A `HeygenError` has its own line for the log, made without HeyGen's message.
  return error instanceof HeygenError ? error.detail : describeFailure(error)
}

/**
 * The reads run at the same time. Each failure is turned into a value, because a rejection would
 * end `Promise.all` and hide the other results.
 */
function probeAll(client: HeygenClient): Promise<readonly Probed[]> {
  return Promise.all(
    PROBES.map(([scope, ask]) =>
      ask(client).then(
        answer => ({ scope, answer }),
        (error: unknown) => ({ scope, error }),
      ),
    ),
  )
}

function verdictOf(facts: HeygenKeyFacts, probes: readonly Probed[], log: Log): KeyCheck {
  // A 400 is about the probe's query: the key got that far.
  const failed = probes.filter(probe => 'error' in probe && fieldsOf(probe.error).status !== 400)
  // A refused key comes before missing scopes, and those come before any other failure. If one
  // read lacks its scope and another times out, the person is told about the scope.
  const keyRefusal = failed.find(({ error }) => refusesKey(error))
  if (keyRefusal) return refusalFor(keyRefusal.error, log)
  // A scope can be missing from the key's own facts or be refused by a read. The set joins both
  // without duplicates, and the filter below puts them in the order of `HEYGEN_SCOPES`.
  const lacking = new Set([
    ...missingHeygenScopes(facts.scopes),
    ...failed.filter(({ error }) => lacksScope(error)).map(({ scope }) => scope),
  ])
  if (lacking.size > 0) {
    const missing = HEYGEN_SCOPES.filter(scope => lacking.has(scope))
    return { ok: false, refusal: { why: 'missing_scopes', missing } }
  }
  // What remains, such as a 503, leaves a scope untested, so the key is not accepted on the
  // strength of the others.
  if (failed[0]) return refusalFor(failed[0].error, log)
  const account = readHeygenAccount(probes.find(({ scope }) => scope === 'account:read')?.answer)
  return { ok: true, fullAccess: isFullAccess(facts), expiresAt: facts.expiresAt, account }
}

/**
 * An answer with a status that a repeat would not change counts as unreadable. No answer, or one
 * worth repeating such as a 429, counts as unreachable. A refusal of the key goes before both.
 */
function refusalFor(error: unknown, log: Log): KeyCheck {
  const isFinal = error instanceof HeygenError && error.status !== undefined && !error.retryable
  const otherwise = isFinal ? 'unreadable' : 'unreachable'
  return refused(refusesKey(error) ? 'not_accepted' : otherwise, heygenFailureDetail(error), log)
}

/**
 * Writes the log line for each refusal except missing scopes, which `verdictOf` returns by itself.
 */
function refused(why: 'not_accepted' | 'unreadable' | 'unreachable', detail: string, log: Log): KeyCheck {
  log(`The HeyGen key was not kept (${why}): ${detail}`)
  return { ok: false, refusal: { why } }
}

/**
 * The client marks a missing scope as a refused sign-in too. Without the second test, a valid key
 * that lacks one scope would be reported as not accepted.
 */
function refusesKey(error: unknown): boolean {
  return wasSignInRefused(error) && !lacksScope(error)
}

function lacksScope(error: unknown): boolean {
  return fieldsOf(error).code === MISSING_SCOPE_CODE
}
