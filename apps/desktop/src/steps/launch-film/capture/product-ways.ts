import { sentence } from '@vellora/records/core/sentence.ts'
import type { DemoSignIn } from '@vellora/records/launch-film/demo-sign-in.ts'
import type { ProductAddress } from '@vellora/records/launch-film/product-address.ts'
import { removeSecrets } from '@vellora/records/launch-film/remove-secrets.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { KeptDemoSignIn } from '../../../demo-sign-in/demo-sign-in.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { AiUsageWait, AnswerRefused } from '../../../runner/step-failures.ts'
import type { Clean } from './capture-problem.ts'
import { isOnOwnNetwork } from './own-network.ts'

type Browsing = {
  /** A browser program to try before all others. */
  readonly browser?: string | undefined
  /** How long a sign-in may take, and a control to appear, in milliseconds. */
  readonly patience?: { readonly signIn?: number; readonly find?: number } | undefined
}

export type CaptureOptions = Browsing & {
  readonly ai: StepExecutor
  /** Reads the Pipeline's demo sign-in. */
  readonly signIn: (signal: AbortSignal) => Promise<KeptDemoSignIn | undefined>
  readonly onRefusedHost?: OnRefusedHost
}

/** Called with a site that asked for the demo sign-in and does not get it. */
type OnRefusedHost = (host: string) => Promise<void>

export type ProductWays = Browsing & {
  readonly address: ProductAddress
  readonly signIn?: KeptDemoSignIn | undefined
  readonly onRefusedHost?: OnRefusedHost | undefined
  /** What its pages may reach of this computer's own network. */
  readonly ownHosts: readonly string[]
  readonly signal: AbortSignal
}

/**
 * Any Editor can change the Recipe's address. So a sign-in that was saved for another site counts as none, and a page
 * that only this computer can reach is opened only where its person saved one for it.
 */
export async function productWays(
  { signIn: readSignIn, browser, patience, onRefusedHost }: CaptureOptions,
  address: ProductAddress,
  signal: AbortSignal,
): Promise<ProductWays> {
  const kept = await readSignIn(signal).catch(() => {
    signal.throwIfAborted()
    throw new Error("Vellora could not read the demo sign-in from this computer's password store.")
  })
  if (kept?.host !== address.host && (await isOnOwnNetwork(address.url))) {
    throw new PermanentStepFailure(
      sentence(
        "{host} is on this computer or its own network, and a Recipe may be another Member's. So Vellora opens it only once a demo sign-in is saved for it on this computer, under the web address on the Screens step. Any will do when the product asks for none.",
        { host: address.host },
      ),
    )
  }
  const signIn = kept?.host === undefined || kept.host === address.host ? kept : undefined
  const ownHosts = [signIn?.host, ...(signIn?.allowedHosts ?? [])].filter(host => host !== undefined)
  return { address, signIn, onRefusedHost, ownHosts, signal, browser, patience }
}

export function signInRemover(signIn: DemoSignIn | undefined): Clean {
  return text => removeSecrets(text, signIn ? [signIn.user, signIn.password] : [])
}

/** The failure without the demo sign-in in its words. What it means for the Post stays the same. */
export function withoutSignIn(error: unknown, signIn?: DemoSignIn): unknown {
  if (!(error instanceof Error)) return error
  const clean = signInRemover(signIn)
  const message = clean(error.message)
  if (message === error.message) return error
  if (error instanceof AiUsageWait) return new AiUsageWait(message, error)
  if (error instanceof AnswerRefused) return new AnswerRefused(message, error.problems.map(clean))
  return error instanceof PermanentStepFailure ? new PermanentStepFailure(message) : new Error(message)
}
