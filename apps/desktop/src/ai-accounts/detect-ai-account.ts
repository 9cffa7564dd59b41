/*
 * Starts the account's tool with its status arguments in a scratch folder and turns the outcome
 * into a status. A tool that can't be located, started or heard in time gives a status as well, so
 * callers need a `catch` only for trouble outside the run, such as with the scratch folder.
 */
import {
  AI_STATUS_ARGUMENTS,
  type AiAccountStatus,
  readAiAccountStatus,
} from '@vellora/records/accounts/ai-account-status.ts'
import { AI_APP_NAMES, type AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { hasCode } from '../base/error-code.ts'
import { messageOf } from '../base/error-message.ts'
import { howLong } from '../base/how-long.ts'
import { inScratchFolder } from '../files/work-folders.ts'
import { runProgram } from '../programs/run-program.ts'
import type { CliPrograms } from './cli-programs.ts'

const STATUS_TIMEOUT_MS = 20_000

/** Asks an account's own tool which sign-in it holds. */
export async function detectAiAccount(
  account: AiAccount,
  programs: CliPrograms,
  timeoutMs = STATUS_TIMEOUT_MS,
): Promise<AiAccountStatus> {
  const program = await programs.locate(account)
  if (!program.ok) return program.status
  const app = AI_APP_NAMES[account]
  // Claude Code obeys the project settings of its working folder, and anybody may write to the shared /tmp.
  return inScratchFolder('vellora-ai-status-', async cwd => {
    try {
      const run = await runProgram(program.file, [...program.args, ...AI_STATUS_ARGUMENTS[account]], {
        cwd,
        env: programs.environment(account),
        signal: new AbortController().signal,
        timeoutMs,
      })
      // Has to come before the output is read: a run that was cut short says nothing about the
      // sign-in.
      if (run.stopped) {
        return {
          state: 'could_not_check',
          get reason() {
            const time = howLong(timeoutMs)
            return t('{app} had not answered after {time}, so Vellora stopped asking.', { app, time })
          },
        }
      }
      // A non-zero exit code is not a failure at this point. It goes to the reader together with
      // both outputs, which decides what it means.
      return readAiAccountStatus(account, {
        ok: run.code === 0,
        stdout: run.stdout.toString(),
        stderr: run.stderr,
      })
    } catch (error) {
      // Possible even after `locate` succeeded, since a launch named in `launches` is not checked
      // there and a found file can vanish before it starts.
      if (hasCode(error, 'ENOENT')) return { state: 'not_installed' }
      return {
        state: 'could_not_check',
        get reason() {
          return t('Vellora could not start {app}: {problem}', { app, problem: messageOf(error) })
        },
      }
    }
  })
}
