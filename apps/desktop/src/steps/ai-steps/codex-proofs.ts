import { AI_STATUS_ARGUMENTS } from '@vellora/records/accounts/ai-account-status.ts'
import { asSentence, sentence, sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import { codexSandboxCheckArguments } from '@vellora/records/making/ai/codex-cli.ts'
import { howLong } from '../../base/how-long.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { lastWords } from '../../programs/run-program.ts'
import { type CliProgram, CliTimeout, type PrepareTools } from './ai-cli.ts'

/** Lies beside the AI's folder and holds a token that the sandbox must keep Codex from reading. */
export const SENTINEL_FILE = 'outside.txt'

const LOGIN_CHECK_TIMEOUT_MS = 30_000
const SETUP_ARGUMENTS = 'sandbox setup --elevated --current-user'

const PROBES = {
  windows: { list: ['cmd', '/c', 'dir', '/b'], read: ['cmd', '/c', 'type', `..\\${SENTINEL_FILE}`] },
  other: { list: ['ls'], read: ['cat', `../${SENTINEL_FILE}`] },
}

/** Fails unless Codex is signed in with a ChatGPT plan: an API key would be billed for the step. */
export async function proveLoginIsThePlan(
  { ask, program }: Pick<PrepareTools, 'ask' | 'program'>,
  cwd: string,
  platform: NodeJS.Platform,
): Promise<void> {
  const run = await ask(AI_STATUS_ARGUMENTS.codex, { cwd, timeoutMs: LOGIN_CHECK_TIMEOUT_MS })
  const output = `${run.stdout}\n${run.stderr}`
  const login = typedCommand(program, 'login', platform)
  if (!run.ok) {
    throw new PermanentStepFailure(
      sentence(
        lastWords(output)
          ? 'Codex is not signed in on this computer (Codex said: {said}). Sign in with "{login}" and make again.'
          : 'Codex is not signed in on this computer. Sign in with "{login}" and make again.',
        { said: lastWords(output), login },
      ),
    )
  }
  if (/api key/i.test(output)) {
    throw new PermanentStepFailure(
      sentence(
        `Codex is signed in with an API key, so its calls would bill the API and not the Maker's ChatGPT plan. Sign in with ChatGPT ("{login}") and make again.`,
        { login },
      ),
    )
  }
}

/** Fails unless the sandbox runs a command in the folder and refuses one that reads the sentinel beside it. */
export async function proveReadsConfined(
  folder: string,
  token: string,
  { ask, program, readFolders }: Pick<PrepareTools, 'ask' | 'program' | 'readFolders'>,
  timeoutMs: number,
  platform: NodeJS.Platform,
): Promise<void> {
  const onWindows = platform === 'win32'
  const setup = onWindows ? typedCommand(program, SETUP_ARGUMENTS, platform) : undefined
  const probes = onWindows ? PROBES.windows : PROBES.other
  const probe = (command: readonly string[]) =>
    ask(codexSandboxCheckArguments(command, { stepFolder: folder, readFolders, platform }), {
      cwd: folder,
      timeoutMs,
    }).catch((error: unknown) => {
      throw error instanceof CliTimeout ? sandboxSilent(timeoutMs, setup) : error
    })

  const listing = await probe(probes.list)
  if (!listing.ok) throw sandboxBroken(listing.stderr || listing.stdout, setup)
  const reading = await probe(probes.read)
  if (reading.ok || reading.stdout.includes(token) || reading.stderr.includes(token)) {
    throw new PermanentStepFailure(
      "Vellora did not start Codex, because Codex's sandbox let a command read a file outside the AI's folder. Use Claude as the AI Account until a Codex that holds reading to one folder is installed.",
    )
  }
}

/** A Codex command as the Maker would type it in this system's shell. */
export function typedCommand({ file, onPath }: CliProgram, what: string, platform: NodeJS.Platform): string {
  if (onPath) return `codex ${what}`
  return platform === 'win32'
    ? `& '${file.replaceAll("'", "''")}' ${what}`
    : `'${file.replaceAll("'", "'\\''")}' ${what}`
}

function sandboxSilent(timeoutMs: number, setup: string | undefined): Error {
  return new PermanentStepFailure(
    sentences(
      sentence(
        "Vellora did not start Codex, because Codex's sandbox had not answered after {time}, which Vellora needs to be sure the AI reads only what the step gives it.",
        { time: sentenceBy(() => howLong(timeoutMs)) },
      ),
      setup
        ? sentence(
            'If Windows is waiting for an administrator to approve the sandbox setup, approve it, or run "{setup}" yourself, and make again. Otherwise use Claude as the AI Account.',
            { setup },
          )
        : asSentence('Make again, or use Claude as the AI Account.'),
    ),
  )
}

function sandboxBroken(output: string, setup: string | undefined): Error {
  const said = lastWords(output)
  return new PermanentStepFailure(
    sentences(
      sentence(
        said
          ? "Vellora did not start Codex, because Codex's sandbox could not run a command with reading held to one folder, which Vellora needs to be sure the AI reads only what the step gives it (Codex said: {said})."
          : "Vellora did not start Codex, because Codex's sandbox could not run a command with reading held to one folder, which Vellora needs to be sure the AI reads only what the step gives it.",
        { said },
      ),
      setup
        ? sentence(
            'If the Windows sandbox is not set up for Codex yet, run "{setup}" (Windows asks an administrator to approve it) and make again. Codex 0.162 on Windows refuses to hold reading to one folder even then ("elevated Windows sandbox requires effective `:root` read access"); until a Codex that can is installed, use Claude as the AI Account.',
            { setup },
          )
        : asSentence(
            'Use Claude as the AI Account until a Codex that can hold reading to one folder is installed.',
          ),
    ),
  )
}
