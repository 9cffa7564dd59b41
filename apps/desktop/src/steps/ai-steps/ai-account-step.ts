import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import type { AiStepOptions } from './ai-cli-step.ts'
import { claudeAiStep } from './claude-step.ts'
import { type CodexStepOptions, codexAiStep } from './codex-step.ts'

export type AiAccountStepOptions = {
  readonly account: AiAccount
  readonly claude?: AiStepOptions
  readonly codex?: CodexStepOptions
  /** The folder of the motion presets. */
  readonly presets?: string | undefined
}

/** The runner of a job's AI Account. Make it once a job: it remembers where it found the program. */
export function aiAccountStep({ account, claude, codex, presets }: AiAccountStepOptions): StepExecutor {
  return account === 'claude' ? claudeAiStep({ ...claude, presets }) : codexAiStep({ ...codex, presets })
}
