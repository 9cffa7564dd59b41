import { fieldsOf, isText, isTextList, parsedJson } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { type DemoSignIn, parseDemoSignIn } from '@vellora/records/launch-film/demo-sign-in.ts'
import type { SecretStore } from '../session/chunked-credential-store.ts'

/**
 * `host` is the site that the sign-in was typed for. Any Editor can change the Recipe's address, and the product may
 * lead on to any site, so the sign-in is typed nowhere else until the person allows it.
 */
export type KeptDemoSignIn = DemoSignIn & {
  readonly host?: string | undefined
  /** Where the person allowed it too. */
  readonly allowedHosts?: readonly string[]
  /** The last other site that a making was led to. */
  readonly refusedHost?: string
}

/** The key in the credential store; `undefined` for an id that may not stand in one. */
export function demoSignInName(pipelineId: unknown): string | undefined {
  return isRecordId(pipelineId) ? `launch-film-demo-sign-in/${pipelineId}` : undefined
}

/** A damaged entry reads as none; a failure of the store is passed on. */
export async function loadDemoSignIn(
  store: Pick<SecretStore, 'get'>,
  pipelineId: unknown,
): Promise<KeptDemoSignIn | undefined> {
  const name = demoSignInName(pipelineId)
  const text = name === undefined ? undefined : await store.get(name)
  const stored = text === undefined ? undefined : parsedJson(text)
  const signIn = parseDemoSignIn(stored)
  const { host, allowedHosts, refusedHost } = fieldsOf(stored)
  if (!signIn.ok) return undefined
  return {
    ...signIn.value,
    ...(isText(host) && { host }),
    ...(isTextList(allowedHosts) && { allowedHosts }),
    ...(isText(refusedHost) && { refusedHost }),
  }
}

/** Remembers that a making was led to another site's sign-in, so that the person can allow that site. */
export async function noteRefusedHost(
  store: Pick<SecretStore, 'get' | 'set'>,
  pipelineId: string,
  refusedHost: string,
): Promise<void> {
  const name = demoSignInName(pipelineId)
  const kept = await loadDemoSignIn(store, pipelineId)
  if (name !== undefined && kept) await store.set(name, JSON.stringify({ ...kept, refusedHost }))
}
