import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { parseDemoSignIn } from '@vellora/records/launch-film/demo-sign-in.ts'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'
import { removeSecrets } from '@vellora/records/launch-film/remove-secrets.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { SecretStore } from '../session/chunked-credential-store.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { demoSignInName, type KeptDemoSignIn, loadDemoSignIn } from './demo-sign-in.ts'
import type { DemoSignInAnswer } from './window-calls.ts'

export type DemoSignInKeeper = {
  readonly status: (pipelineId: unknown, address?: unknown) => Promise<DemoSignInAnswer>
  readonly save: (pipelineId: unknown, typed: unknown) => Promise<DemoSignInAnswer>
  readonly remove: (pipelineId: unknown) => Promise<DemoSignInAnswer>
}

type DemoSignInKeeperDeps = { readonly store: SecretStore; readonly logger: WarningLog }

const UNKNOWN_PIPELINE = refused('Vellora does not know which Pipeline this sign-in is for.')

/** Keeps each launch film Pipeline's demo sign-in in the credential store. No answer or log line holds it. */
export function createDemoSignInKeeper({ store, logger }: DemoSignInKeeperDeps): DemoSignInKeeper {
  const { warn } = createWarnings(logger)
  return {
    async status(pipelineId, address) {
      if (!demoSignInName(pipelineId)) return UNKNOWN_PIPELINE
      try {
        const kept = await loadDemoSignIn(store, pipelineId)
        const asked = parseProductAddress(address)
        const isForOtherHost = asked.ok && kept?.host !== undefined && kept.host !== asked.value.host
        return { ok: true, saved: kept !== undefined && !isForOtherHost }
      } catch (error) {
        warn(`The demo sign-in could not be read from the password store: ${describeFailure(error)}`)
        return refused("Vellora could not look in this computer's password store.")
      }
    },
    async save(pipelineId, typed) {
      const name = demoSignInName(pipelineId)
      if (!name) return UNKNOWN_PIPELINE
      const signIn = parseDemoSignIn(typed)
      if (!signIn.ok) return refused(signIn.problems.join(' '))
      const given = fieldsOf(typed).address
      const address = parseProductAddress(given)
      // Kept without a host, it would be typed into whatever site the Recipe names later.
      if (given !== undefined && !address.ok) return refused(address.problems.join(' '))
      const kept: KeptDemoSignIn = { ...signIn.value, ...(address.ok && { host: address.value.host }) }
      try {
        await store.set(name, JSON.stringify(kept))
        return { ok: true, saved: true }
      } catch (error) {
        const failure = removeSecrets(describeFailure(error), [kept.user, kept.password])
        warn(`The demo sign-in could not be kept in the password store: ${failure}`)
        return refused(
          "Vellora could not keep the demo sign-in in this computer's password store, so nothing was kept. Try again.",
        )
      }
    },
    async remove(pipelineId) {
      const name = demoSignInName(pipelineId)
      if (!name) return UNKNOWN_PIPELINE
      try {
        await store.delete(name)
        return { ok: true, saved: false }
      } catch (error) {
        warn(`The demo sign-in could not be removed from the password store: ${describeFailure(error)}`)
        return refused(
          "Vellora could not remove the demo sign-in from this computer's password store. Try again.",
        )
      }
    },
  }
}

function refused(message: string): DemoSignInAnswer {
  return { ok: false, message }
}
