import { join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'

export type AiStandInOptions = {
  /**
   * Where the stand-in reads how to behave (`behaviour.ts`) and notes the calls it gets. Without one,
   * Claude Code is signed in and answers well, and Codex is signed out.
   */
  readonly folder?: string
}

/** Names the stand-in for both AI Accounts: one that is left out would be looked for on this machine. */
export function aiStandInEnvironment({ folder = '' }: AiStandInOptions = {}): {
  readonly VELLORA_FAKE_AI_CLIS: string
} {
  const launch = (account: AiAccount) => ({
    command: process.execPath,
    args: [join(import.meta.dirname, 'program.ts'), account, `--stand-in-folder=${folder}`],
  })
  return { VELLORA_FAKE_AI_CLIS: JSON.stringify({ claude: launch('claude'), codex: launch('codex') }) }
}
