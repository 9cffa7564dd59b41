import { fieldsOf, isText, parsedJson } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { type DemoSignIn, parseDemoSignIn } from '@vellora/records/launch-film/demo-sign-in.ts'
import type { SecretStore } from '../session/chunked-credential-store.ts'

/**
 * `host` is the site that the sign-in was typed for. Any Editor can change the Recipe's address, so a sign-in that has
 * a host must not be typed into another one.
 */
export type KeptDemoSignIn = DemoSignIn & { readonly host?: string }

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
  const { host } = fieldsOf(stored)
  return signIn.ok ? { ...signIn.value, ...(isText(host) && { host }) } : undefined
}
