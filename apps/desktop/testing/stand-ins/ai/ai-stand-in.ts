import { join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { CliLaunch } from '../../../src/programs/ai-cli-places.ts'

export type AiStandInOptions = {
  /**
   * Where the stand-in reads how to behave (`behaviour.ts`) and notes its calls (`calls.ts`). Without one,
   * Claude Code is signed in and answers well, and Codex is signed out.
   */
  readonly folder?: string
}

/**
 * Names the stand-in for both AI Accounts: one that is left out would be looked for on this machine. It runs as it was
 * last built, like the Vellora that is given this.
 */
export function aiStandInEnvironment(options: AiStandInOptions = {}): {
  readonly VELLORA_FAKE_AI_CLIS: string
} {
  return { VELLORA_FAKE_AI_CLIS: JSON.stringify(launches('built-program.js', options)) }
}

export function aiStandInLaunches(options?: AiStandInOptions): Record<AiAccount, CliLaunch> {
  return launches('program.ts', options)
}

function launches(program: string, { folder = '' }: AiStandInOptions = {}): Record<AiAccount, CliLaunch> {
  const launch = (account: AiAccount) => ({
    command: process.execPath,
    args: [join(import.meta.dirname, program), account, `--stand-in-folder=${folder}`],
  })
  return { claude: launch('claude'), codex: launch('codex') }
}
