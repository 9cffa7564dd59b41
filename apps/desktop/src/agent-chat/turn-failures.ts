/*
 * Turns the ways a Claude turn can be blocked, fail to start or end badly into a `TurnFailure`, a
 * translated sentence with an optional mark on the AI Account. Before sending, the known account
 * status decides; after a run, the program's raw output does, and both paths share one wording for
 * a signed-out account. The functions keep no state and only build the value, so stopping a run or
 * showing the words is up to the caller.
 */
import type { AiAccountStatus } from '@vellora/records/accounts/ai-account-status.ts'
import { modelNameOf } from '@vellora/records/accounts/ai-accounts.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { claudeIsSignedOut, claudeRefusesTheModel } from '@vellora/records/making/ai/claude-cli.ts'
import { howLong } from '../base/how-long.ts'
import { lastWords } from '../programs/run-program.ts'

export type TurnFailure = {
  /** One sentence for the Member. */
  readonly words: string
  /** Set when the AI Account itself is the cause. */
  readonly account?: 'signed_out' | 'missing' | 'not_allowed'
}

/** Why no message is sent to an account with this status; `undefined` when it is connected. */
export function claudeChatBlocked(status: AiAccountStatus): TurnFailure | undefined {
  switch (status.state) {
    case 'connected':
      return undefined
    case 'signed_out':
      return signedOut()
    case 'not_installed':
      return {
        words: t(
          'Claude Code is not installed on this Computer. Open Connections, choose Claude and see how to get it.',
        ),
        account: 'missing',
      }
    case 'not_allowed':
      return {
        words: t('{reason} The message was not sent.', { reason: status.reason }),
        account: 'not_allowed',
      }
    // `account` stays unset here: a check that could not be made does not show that the account is
    // at fault.
    case 'could_not_check':
      return {
        words: t(
          'Vellora could not check that Claude Code is signed in, so the message was not sent. {reason}',
          {
            reason: status.reason,
          },
        ),
      }
  }
}

export function claudeChatNotStarted(why: string, isNotFound: boolean): TurnFailure {
  // Trimmed because the reason is set into the middle of a sentence, where a trailing line break
  // would split it.
  const reason = why.trim()
  if (!isNotFound) return { words: t('Claude could not be started: {reason}', { reason }) }
  return {
    words: t('Claude could not be started: {reason} Is Claude Code installed on this Computer?', { reason }),
    account: 'missing',
  }
}

export function claudeChatApiKey(source: string): TurnFailure {
  return {
    words: t(
      'Claude Code is using an API key ({source}), which would bill that and not your Claude subscription. Vellora stopped it before it answered. Sign in to Claude with your subscription in Connections.',
      { source },
    ),
    account: 'not_allowed',
  }
}

/** Words the last thing that Claude Code said before it gave up. */
export function claudeChatFailure(output: string, model?: string): TurnFailure {
  // The order matters. Both known causes are tested before the fallback that quotes the output,
  // and output matching both is reported as signed out.
  if (claudeIsSignedOut(output)) return signedOut()
  if (claudeRefusesTheModel(output)) {
    // Without a model there is no name to look up, so a general phrase fills `{named}`.
    const named = model ? modelNameOf('claude', model) : t('the Model it chose for this chat')
    return {
      words: t(
        'Claude Code did not accept {named}. It may not be on your Claude plan. Pick another Model with the button under the box, then try again.',
        { named },
      ),
    }
  }
  const reason = lastWords(output)
  // Output that yields no last words is reported as a missing reply, so the sentence never ends at
  // its colon.
  return reason ? { words: t('Claude stopped: {reason}', { reason }) } : noReply()
}

export function noReply(): TurnFailure {
  return { words: t('Claude finished without a reply.') }
}

export function tookTooLong(limitMs: number): TurnFailure {
  const minutes = limitMs / MINUTE_MS
  // Five times `MINUTE_MS` gives 5 and the words "5 minutes". One and a half times gives 1.5,
  // which is no whole number and goes to `howLong`, as does a limit below one minute.
  const time =
    Number.isInteger(minutes) && minutes >= 1
      ? tn(minutes, '{count} minute', '{count} minutes')
      : howLong(limitMs)
  return { words: t('Claude had not answered after {time}, so Vellora stopped it.', { time }) }
}

export function programNotFound(): TurnFailure {
  return { words: t('Claude Code could not be found on this Computer.'), account: 'missing' }
}

export function noWorkFolder(): TurnFailure {
  return {
    words: t(
      'Vellora could not make the folder the agent works in on this Computer. The disk may be full. Try again.',
    ),
  }
}

export function toolsNotOpened(): TurnFailure {
  return { words: t('Vellora could not start its own tools for the agent. Try again.') }
}

export function toolsNotReached(): TurnFailure {
  return {
    words: t(
      "Claude could not reach Vellora's own tools, so Vellora stopped it before it answered. Try again.",
    ),
  }
}

function signedOut(): TurnFailure {
  return {
    words: t(
      'Claude is not signed in on this Computer. Open Connections, choose Claude and press Sign in, then send the message again.',
    ),
    account: 'signed_out',
  }
}
