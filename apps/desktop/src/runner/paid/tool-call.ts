import { sentence, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseToolStep, type ToolCall } from '@vellora/records/steps/tools/tool-step.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import type { CredentialVault } from '../../session/credential-store.ts'
import type { ToolAccountRecord } from '../../tool-accounts/accounts.ts'
import { currentSignIn } from '../../tool-accounts/sign-in-renewal.ts'
import {
  canBeRenewed,
  SIGN_IN_MARGIN_MS,
  type StoredSignIn,
  signInHasEnded,
} from '../../tool-accounts/stored-sign-in.ts'
import { costToolOf, ToolPaused } from '../step-failures.ts'

/** What a sign-in has to outlast a job's time limit by. */
export const SIGN_IN_SLACK_MS = 60_000

type CallTo<Tool, Action> = Extract<ToolCall, { readonly tool: Tool; readonly action: Action }>

/** What a step asks of the tool that its runner calls. */
export function toolCall<
  Tool extends ToolCall['tool'],
  Action extends Extract<ToolCall, { readonly tool: Tool }>['action'],
>(step: Step, tool: Tool, action?: Action): CallTo<Tool, Action> {
  const named = sentence('Step "{id}"', { id: step.id })
  const read = parseToolStep(step)
  if (!read.ok) throw new PermanentStepFailure(sentences(named, ...read.problems))
  const call = read.value
  if (isCallTo(call, tool, action)) return call
  throw new PermanentStepFailure(
    call.tool === tool
      ? sentence('Step "{id}" calls {tool} to {action}, which is not {wanted}.', {
          id: step.id,
          tool,
          action: call.action,
          wanted: String(action),
        })
      : sentence('Step "{id}" calls {other}, which is not a call to {tool}.', {
          id: step.id,
          other: call.tool,
          tool,
        }),
  )
}

/** The sign-in with which a tool may be called, good for at least so long. */
export async function usableSignIn(
  account: ToolAccountRecord,
  store: CredentialVault,
  { marginMs, now = Date.now }: { readonly marginMs: number; readonly now?: () => number },
): Promise<StoredSignIn> {
  const margin = Math.max(marginMs, SIGN_IN_MARGIN_MS)
  const signIn = await currentSignIn(account, store, { marginMs: margin, now })
  const { name } = account
  if (!signIn) {
    const why = sentence('Vellora is not signed in to {name}. Sign in to {name} first.', { name })
    throw signInNeeded(account, why, true)
  }
  if (signInHasEnded(signIn, now(), margin) && !canBeRenewed(signIn)) {
    throw signInNeeded(
      account,
      sentence(
        "Vellora's sign-in to {name} has expired or ends too soon to wait for the job. Sign in to {name} again.",
        { name },
      ),
      false,
    )
  }
  return signIn
}

function isCallTo<Tool, Action>(
  call: ToolCall,
  tool: Tool,
  action: Action | undefined,
): call is CallTo<Tool, Action> {
  return call.tool === tool && (action === undefined || call.action === action)
}

function signInNeeded({ id }: ToolAccountRecord, why: Wording, notConnected: boolean): Error {
  const tool = costToolOf(id)
  return tool ? new ToolPaused(why, 'sign_in', tool, { notConnected }) : new PermanentStepFailure(why)
}
