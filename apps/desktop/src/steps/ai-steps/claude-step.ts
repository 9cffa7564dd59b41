import { readClaudeUse } from '@vellora/records/making/ai/ai-use.ts'
import {
  claudeArguments,
  claudeEnvironment,
  claudeNeedsTheMaker,
  claudeSessionGone,
  claudeSessionId,
  claudeUsageLimit,
  readClaudeAnswer,
} from '@vellora/records/making/ai/claude-cli.ts'
import { AI_CLI_PLACES } from '../../programs/ai-cli-places.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import type { AiCli } from './ai-cli.ts'
import { type AiStepOptions, aiCliStep } from './ai-cli-step.ts'

export const CLAUDE: AiCli = {
  name: 'Claude',
  account: 'claude',
  ...AI_CLI_PLACES.claude,
  notInstalled: 'Is Claude Code installed and signed in on this computer?',
  environment: claudeEnvironment,
  prepare: async (step, { resume, readFolders }) => ({
    args: claudeArguments(step, { resume, readFolders }),
  }),
  needsTheMaker: claudeNeedsTheMaker,
  readAnswer: readClaudeAnswer,
  usageLimit: claudeUsageLimit,
  sessionId: claudeSessionId,
  sessionGone: claudeSessionGone,
  readUse: readClaudeUse,
}

export function claudeAiStep(options: AiStepOptions = {}): StepExecutor {
  return aiCliStep(CLAUDE, options)
}
