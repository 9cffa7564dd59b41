/*
 * Turns an account into an open terminal that runs the tool's own sign-in. The program is located
 * first, then started in the way the platform needs: a console on Windows, a temporary script
 * handed to Terminal on macOS. It resolves once the start has succeeded, which says nothing about
 * whether the sign-in was completed.
 */
import { AI_SIGN_IN_ARGUMENTS } from '@vellora/records/accounts/ai-account-status.ts'
import { AI_ACCOUNT_NAMES, AI_APP_NAMES, type AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { CLAUDE_BILLING_VARIABLES } from '@vellora/records/making/ai/claude-cli.ts'
import { CODEX_BILLING_VARIABLES } from '@vellora/records/making/ai/codex-cli.ts'
import { WordedError } from '../base/worded-error.ts'
import type { CliPrograms } from './cli-programs.ts'
import { macTerminalScript, startDetached, windowsTerminal, writeCommandFile } from './sign-in-terminal.ts'

export type SignInOpenerDeps = {
  readonly programs: CliPrograms
  readonly platform?: NodeJS.Platform
  /** A stand-in is started directly, without a terminal. */
  readonly isStandIn: (account: AiAccount) => boolean
  readonly start?: typeof startDetached
  readonly writeScript?: typeof writeCommandFile
}

const BILLING_VARIABLES: Readonly<Record<AiAccount, readonly string[]>> = {
  claude: CLAUDE_BILLING_VARIABLES,
  codex: CODEX_BILLING_VARIABLES,
}

/** Opens a tool's own sign-in in a terminal. It rejects with a sentence for the Member. */
export function signInOpener({
  programs,
  platform = process.platform,
  isStandIn,
  start = startDetached,
  writeScript = writeCommandFile,
}: SignInOpenerDeps): (account: AiAccount) => Promise<void> {
  return async account => {
    const program = await programs.locate(account)
    if (!program.ok) {
      const install = sentence('Install {app} first, then check again.', { app: AI_APP_NAMES[account] })
      // A `could_not_check` status brings its own reason; `not_installed` has none and gets the
      // install sentence.
      throw new WordedError('reason' in program.status ? program.status.reason : install)
    }
    // The launch's own arguments go first, since they belong to its command: `['x.js']` gives
    // `x.js auth login --claudeai` for Claude.
    const args = [...program.args, ...AI_SIGN_IN_ARGUMENTS[account]]
    const env = programs.environment(account)
    if (isStandIn(account)) return start({ file: program.file, args }, env)

    const title = `Sign in to ${AI_ACCOUNT_NAMES[account]}`
    if (platform === 'win32') return start(windowsTerminal(title, program.file, args), env)
    if (platform !== 'darwin') {
      throw new WordedError(
        'Vellora cannot open the sign in on this kind of computer. Run it yourself in a terminal, then check again.',
      )
    }
    // Built outside the `try`, so its sentence about an unusable path reaches the Member instead
    // of the general one below.
    const script = macTerminalScript(title, program.file, args, BILLING_VARIABLES[account])
    try {
      const file = await writeScript(script)
      // `checked` makes the start wait for `open` to end, so a non-zero exit code is reported and
      // not taken for an opened Terminal.
      await start({ file: 'open', args: ['-b', 'com.apple.Terminal', file], checked: true }, env)
    } catch (cause) {
      throw new Error(
        'Vellora could not open Terminal for the sign in. Run it yourself in a terminal, then check again.',
        { cause },
      )
    }
  }
}
