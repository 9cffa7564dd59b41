import { randomUUID } from 'node:crypto'
import { mkdir, mkdtemp, realpath, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { readCodexUse } from '@vellora/records/making/ai/ai-use.ts'
import {
  codexArguments,
  codexEnvironment,
  codexNeedsTheMaker,
  codexSessionGone,
  codexSessionId,
  codexUsageLimit,
  readCodexAnswer,
} from '@vellora/records/making/ai/codex-cli.ts'
import type { AiStep } from '@vellora/records/recipes/ai-step.ts'
import { strictSchema } from '@vellora/records/recipes/strict-schema.ts'
import { discard } from '../../files/move-and-remove.ts'
import { AI_CLI_PLACES } from '../../programs/ai-cli-places.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import type { AiCli, PreparedRun, PrepareTools } from './ai-cli.ts'
import { type AiStepOptions, aiCliStep } from './ai-cli-step.ts'
import { codexProgram } from './codex-program.ts'
import { proveLoginIsThePlan, proveReadsConfined, SENTINEL_FILE } from './codex-proofs.ts'
import { copyReads } from './codex-reads.ts'

export type CodexStepOptions = AiStepOptions & { readonly sandboxCheckTimeoutMs?: number }

const SANDBOX_CHECK_TIMEOUT_MS = 60_000

export function codexAiStep({
  sandboxCheckTimeoutMs = SANDBOX_CHECK_TIMEOUT_MS,
  platform = process.platform,
  ...options
}: CodexStepOptions = {}): StepExecutor {
  return aiCliStep(codexCli(sandboxCheckTimeoutMs, platform), { ...options, platform })
}

export function codexCli(sandboxCheckTimeoutMs: number, platform: NodeJS.Platform): AiCli {
  return {
    name: 'Codex',
    account: 'codex',
    ...AI_CLI_PLACES.codex,
    notInstalled: 'Is Codex installed and signed in on this computer?',
    notFound:
      'Codex does not seem to be installed on this computer. Codex steps are off for now in any case, until Codex can hold its reading to one folder, which Vellora needs to be sure the AI reads only what the step gives it: use Claude as the AI Account.',
    environment: codexEnvironment,
    startPath: async file => (await codexProgram(file, platform)).startPath,
    prepare: (step, tools) => prepareRun(step, tools, sandboxCheckTimeoutMs, platform),
    needsTheMaker: codexNeedsTheMaker,
    readAnswer: (stdout, step) => readCodexAnswer(stdout, step.schema),
    usageLimit: codexUsageLimit,
    sessionId: codexSessionId,
    sessionGone: codexSessionGone,
    readUse: readCodexUse,
  }
}

/** Codex works on copies in a folder of its own, and only once its sign-in and its sandbox are proven. */
async function prepareRun(
  step: AiStep,
  tools: PrepareTools,
  sandboxCheckTimeoutMs: number,
  platform: NodeJS.Platform,
): Promise<PreparedRun> {
  const root = await mkdtemp(join(await realpath(tmpdir()), 'vellora-codex-'))
  const cleanUp = () => discard(root)
  const stepFolder = join(root, 'step')
  const schemaFile = join(root, 'schema.json')
  const token = randomUUID()
  try {
    await mkdir(stepFolder)
    await copyReads(tools.postFolder, tools.inputs, stepFolder)
    await writeFile(schemaFile, JSON.stringify(strictSchema(step.schema)))
    await writeFile(join(root, SENTINEL_FILE), token)
    const readFolders = [...tools.readFolders, ...(await codexProgram(tools.program.file, platform)).folders]
    await proveLoginIsThePlan(tools, stepFolder, platform)
    await proveReadsConfined(stepFolder, token, { ...tools, readFolders }, sandboxCheckTimeoutMs, platform)
    const args = codexArguments(step, { schemaFile, stepFolder, readFolders, platform, resume: tools.resume })
    return { args, cwd: stepFolder, cleanUp }
  } catch (error) {
    await cleanUp()
    throw error
  }
}
