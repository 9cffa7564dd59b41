import { AI_ACCOUNTS, type AiAccount, type AiDefaults } from '@vellora/records/accounts/ai-accounts.ts'
import { type AiChoice, newChatChoice } from '@vellora/records/agent/chat/agent-chat-choice.ts'
import type { Unanswered } from '../agent-chat/chat-deps.ts'
import type { AskClaude } from '../agent-chat/claude-turn.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'

/** For `t`. */
export const NO_ANSWER = 'The AI Account did not answer.'

/** A reply, or a sentence for the Member on why there is none. */
export type AccountAnswer =
  { readonly reply: string; readonly why?: undefined } | { readonly reply?: undefined; readonly why: string }

/** What came of a question that was not answered, or whose answer can't be used. */
export type AskFailed = { readonly ok: false; readonly problem: string } & Partial<Unanswered>

export type AskAccountDeps = {
  /** An account without an asker is never chosen. */
  readonly ask: Readonly<Partial<Record<AiAccount, AskClaude>>>
  readonly defaults: () => Promise<AiDefaults>
  /** For each ask. */
  readonly timeoutMs?: number
  readonly logger?: WarningLog
}

export type AccountQuestion = {
  readonly prompt: string
  readonly system: string
  /** Used unless the dependencies name another. */
  readonly timeoutMs: number
  /** The beginning of the log line for a thrown error. */
  readonly couldNot: string
  /** For a caller that has chosen the account already. */
  readonly choice?: AiChoice
}

/** Asks one question without tools. Never throws. */
export async function askAccount(deps: AskAccountDeps, question: AccountQuestion): Promise<AccountAnswer> {
  const { prompt, system } = question
  try {
    const { account, model, effort } = question.choice ?? (await chooseAccount(deps))
    const signal = AbortSignal.timeout(deps.timeoutMs ?? question.timeoutMs)
    const outcome = await deps.ask[account]?.({ prompt, system, model, effort, signal })
    if (outcome?.kind === 'reply') return { reply: outcome.text }
    return { why: outcome?.kind === 'failed' ? outcome.failure.words : NO_ANSWER }
  } catch (error) {
    warn(deps, `${question.couldNot}${describeFailure(error)}`)
    return { why: NO_ANSWER }
  }
}

export function unanswered(why: string): AskFailed {
  return { ok: false, problem: why, unanswered: why }
}

export async function chooseAccount({ ask, defaults }: AskAccountDeps): Promise<AiChoice> {
  return newChatChoice(
    await defaults(),
    AI_ACCOUNTS.filter(account => ask[account]),
  )
}

export function warn({ logger }: AskAccountDeps, line: string): void {
  createWarnings(logger).warn(line)
}
