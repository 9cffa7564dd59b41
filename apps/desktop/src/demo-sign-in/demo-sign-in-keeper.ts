/*
 * Answers the window's calls about a demo sign-in, which is kept as JSON in a credential store
 * under a name made from the Pipeline id. Arguments arrive as `unknown` and are checked here
 * before they reach the store. `status` and `allow` load the entry through `read`, while `save`
 * and `allow` store it through `write`; both helpers turn a store failure into a logged warning
 * and an `ok: false` answer. No copy is held between calls, so the store alone decides what is
 * kept.
 */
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
  readonly allow: (pipelineId: unknown, refusedHost: unknown) => Promise<DemoSignInAnswer>
  readonly remove: (pipelineId: unknown) => Promise<DemoSignInAnswer>
}

type DemoSignInKeeperDeps = { readonly store: SecretStore; readonly logger: WarningLog }

/**
 * Can be built while the module loads because `refused` is a hoisted function declaration.
 */
const UNKNOWN_PIPELINE = refused('Vellora does not know which Pipeline this sign-in is for.')

/** Keeps each launch film Pipeline's demo sign-in in the credential store. No answer or log line holds it. */
export function createDemoSignInKeeper({ store, logger }: DemoSignInKeeperDeps): DemoSignInKeeper {
  const { warn } = createWarnings(logger)

  // An id that gives no name is answered before the store is touched. `answer` gets the loaded
  // entry and its name, so that `allow` can write back under the same name.
  async function read(
    pipelineId: unknown,
    answer: (kept: KeptDemoSignIn | undefined, name: string) => DemoSignInAnswer | Promise<DemoSignInAnswer>,
  ): Promise<DemoSignInAnswer> {
    const name = demoSignInName(pipelineId)
    if (!name) return UNKNOWN_PIPELINE
    try {
      // Both awaits matter: without the outer one, a rejection from an asynchronous `answer` would
      // escape the `catch` below.
      return await answer(await loadDemoSignIn(store, pipelineId), name)
    } catch (error) {
      warn(`The demo sign-in could not be read from the password store: ${describeFailure(error)}`)
      return refused("Vellora could not look in this computer's password store.")
    }
  }

  async function write(name: string, kept: KeptDemoSignIn): Promise<DemoSignInAnswer> {
    try {
      await store.set(name, JSON.stringify(kept))
      return savedAnswer(kept)
    } catch (error) {
      // The store was handed the user and password, so its error text might repeat them; they are
      // taken out before the line is logged.
      const failure = removeSecrets(describeFailure(error), [kept.user, kept.password])
      warn(`The demo sign-in could not be kept in the password store: ${failure}`)
      return refused(
        "Vellora could not keep the demo sign-in in this computer's password store, so nothing was kept. Try again.",
      )
    }
  }

  return {
    status: (pipelineId, address) =>
      read(pipelineId, kept => {
        // Hosts are compared only when the address parses and the entry has a host. An entry for
        // `a.example` answers `saved: false` when asked about `b.example`, without its
        // `refusedHost`; an entry without a host matches every address.
        const asked = parseProductAddress(address)
        const isForOtherHost = asked.ok && kept?.host !== undefined && kept.host !== asked.value.host
        return savedAnswer(isForOtherHost ? undefined : kept)
      }),
    async save(pipelineId, typed) {
      const name = demoSignInName(pipelineId)
      if (!name) return UNKNOWN_PIPELINE
      const signIn = parseDemoSignIn(typed)
      if (!signIn.ok) return refused(signIn.problems.join(' '))
      const given = fieldsOf(typed).address
      // A missing address is accepted and leaves the entry without a host, whereas one that was
      // given but does not parse stops the save.
      const address = parseProductAddress(given)
      // Kept without a host, it would be typed into whatever site the Recipe names later.
      if (given !== undefined && !address.ok) return refused(address.problems.join(' '))
      const kept: KeptDemoSignIn = { ...signIn.value, ...(address.ok && { host: address.value.host }) }
      // The old entry is wanted only for its host permissions, so failing to load it does not stop
      // the new sign-in from being kept.
      const last = await loadDemoSignIn(store, pipelineId).catch(() => undefined)
      // With the same host, `allowedHosts` and `refusedHost` carry over while the newly typed
      // values win. With another host they are dropped, since they were granted for the earlier
      // site. Two entries without a host count as the same.
      return write(name, last?.host === kept.host ? { ...last, ...kept } : kept)
    },
    allow: (pipelineId, refusedHost) =>
      read(pipelineId, (kept, name) => {
        // Another site may have asked since the window was answered.
        if (!kept?.refusedHost || kept.refusedHost !== refusedHost) return savedAnswer(kept)
        // With `a.example` allowed and `b.example` refused, the list becomes both.
        // `JSON.stringify` leaves out the `undefined` below, so the stored entry has no
        // `refusedHost` afterwards.
        const allowedHosts = [...(kept.allowedHosts ?? []), kept.refusedHost]
        return write(name, { ...kept, allowedHosts, refusedHost: undefined })
      }),
    async remove(pipelineId) {
      const name = demoSignInName(pipelineId)
      if (!name) return UNKNOWN_PIPELINE
      try {
        // Deletes without loading first, so an entry too damaged to read can be removed as well.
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

/**
 * Passes on only whether an entry exists and its refused host, which keeps the user and password
 * out of the answer.
 */
function savedAnswer(kept: KeptDemoSignIn | undefined): DemoSignInAnswer {
  return { ok: true, saved: kept !== undefined, refusedHost: kept?.refusedHost }
}

function refused(message: string): DemoSignInAnswer {
  return { ok: false, message }
}
