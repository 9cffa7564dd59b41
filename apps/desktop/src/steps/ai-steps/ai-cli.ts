import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { asSentence, type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { AiAnswer, Environment, GivenEnvironment } from '@vellora/records/making/ai/ai-cli.ts'
import type { UsageLimit } from '@vellora/records/making/ai/ai-usage-limits.ts'
import type { CallUse } from '@vellora/records/making/ai/ai-use.ts'
import type { AiStep } from '@vellora/records/recipes/ai-step.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { type CliPlaces, searchOptionsOf } from '../../programs/ai-cli-places.ts'
import { findProgram } from '../../programs/find-program.ts'
import {
  exitWording,
  type ProgramRun,
  type ProgramRunOptions,
  runProgram,
} from '../../programs/run-program.ts'

/** All that differs between the coding agents that can answer an AI step. */
export type AiCli = CliPlaces & {
  readonly name: string
  readonly account: AiAccount
  readonly notInstalled: string
  /** Said instead of `notInstalled` when there is no program at all. */
  readonly notFound?: string
  readonly environment: (env: GivenEnvironment) => Environment
  readonly startPath?: (file: string, platform: NodeJS.Platform) => Promise<string>
  readonly prepare: (step: AiStep, tools: PrepareTools) => Promise<PreparedRun>
  /** What only the Maker can mend, as a sentence that says how. */
  readonly needsTheMaker: (output: string, stdout: string) => string | undefined
  readonly readAnswer: (stdout: string, step: AiStep) => AiAnswer
  readonly usageLimit: (output: string, stdout: string, now: number) => UsageLimit | undefined
  readonly sessionId: (stdout: string) => string | undefined
  readonly sessionGone: (output: string) => boolean
  readonly readUse: (stdout: string) => CallUse
}

export type CliProgram = { readonly file: string; readonly onPath: boolean }

/** Asks the tool a short question, without a prompt. Rejects with `CliTimeout` when it takes too long. */
export type AskCli = (
  args: readonly string[],
  options: { readonly cwd: string; readonly timeoutMs: number },
) => Promise<CliRun>

export type PrepareTools = {
  readonly postFolder: string
  readonly inputs: readonly string[]
  readonly ask: AskCli
  readonly program: CliProgram
  /** Folders outside the Post's that the tool may read. */
  readonly readFolders: readonly string[]
  /** The session to carry on. */
  readonly resume?: string
}

export type PreparedRun = {
  readonly args: readonly string[]
  /** The Post's folder when left out. */
  readonly cwd?: string
  readonly cleanUp?: () => Promise<void>
}

export type CliRun = {
  /** It exited by itself, with code 0. */
  readonly ok: boolean
  readonly ended: Sentence
  readonly stdout: string
  readonly stderr: string
  readonly stopped: ProgramRun['stopped']
}

export class CliTimeout extends WordedError {
  override name = 'CliTimeout'
}

export async function runCli(
  command: string,
  args: readonly string[],
  prompt: string,
  cwd: string,
  env: Environment,
  options: Pick<ProgramRunOptions, 'timeoutMs' | 'signal' | 'onStdout'>,
): Promise<CliRun> {
  const { code, signal, stdout, stderr, stopped } = await runProgram(command, args, {
    ...options,
    cwd,
    env,
    input: prompt,
  })
  return {
    ok: code === 0 && !stopped,
    ended: exitWording(code, signal),
    stdout: stdout.toString(),
    stderr,
    stopped,
  }
}

/** The program to start for a tool. A command that names a folder is taken as it is. */
export async function programFor(
  cli: AiCli,
  command: string,
  platform: NodeJS.Platform,
  env: GivenEnvironment,
): Promise<CliProgram> {
  if (/[\\/]/.test(command)) return { file: command, onPath: false }
  const search = searchOptionsOf(cli, env, platform)
  const found = await findProgram(command, search)
  if (found.ok) return found

  const start = sentence('Could not start {name} ({command}): {problem}', {
    ...{ name: cli.name, command },
    problem: asSentence(found.problem),
  })
  if (found.shim)
    throw new PermanentStepFailure(sentences(start, cli.notInstalled, cli.installNative(command)))
  const roots = (search.appFolders ?? []).map(({ root }) => root).join(', ')
  const fileName = platform === 'win32' ? `${command}.exe` : command
  const notInApp = sentence(
    'There is no {file} in the folders the {name} app installs into ({folders}) either.',
    { file: fileName, name: cli.name, folders: roots },
  )
  const notFound = cli.notFound ?? cli.notInstalled
  throw new PermanentStepFailure(sentences(start, ...(roots ? [notInApp] : []), notFound))
}
