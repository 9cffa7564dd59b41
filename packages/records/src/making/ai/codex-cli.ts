import { fieldsOf, isText, parsedJson, unreadable } from '../../core/parsed.ts'
import type { AiStep } from '../../recipes/ai-step.ts'
import type { StepSchema } from '../../recipes/answer-schema.ts'
import { withoutNullOptionals } from '../../recipes/strict-schema.ts'
import {
  type AiAnswer,
  type Environment,
  eventsOf,
  type GivenEnvironment,
  isSessionId,
  variablesWhere,
} from './ai-cli.ts'
import { readResetTime, type UsageLimit } from './ai-usage-limits.ts'

export const CODEX_HINT = 'Sign in to Codex again'

/** The profile that holds what the AI may read to its folders. */
export const CODEX_PERMISSION_PROFILE = 'vellora_step'

/** With one of these, a call would be billed to an API key, not to the subscription. */
export const CODEX_BILLING_VARIABLES = ['CODEX_API_KEY', 'OPENAI_API_KEY', 'OPENAI_BASE_URL'] as const

/** All that Codex is given: a secret in any other variable is not for it. */
const ENVIRONMENT_ALLOWED: readonly string[] = [
  // To find and start programs.
  ...['PATH', 'PATHEXT', 'SYSTEMROOT', 'WINDIR', 'SYSTEMDRIVE', 'COMSPEC', 'PROGRAMDATA', 'PROGRAMFILES'],
  ...['PROGRAMFILES(X86)', 'PROGRAMW6432', 'COMMONPROGRAMFILES', 'COMMONPROGRAMFILES(X86)'],
  ...['COMMONPROGRAMW6432', 'ALLUSERSPROFILE', 'PUBLIC', 'OS'],
  ...['PROCESSOR_ARCHITECTURE', 'NUMBER_OF_PROCESSORS'],
  // The Maker's folders, name and language.
  ...['TEMP', 'TMP', 'TMPDIR', 'USERPROFILE', 'HOME', 'HOMEDRIVE', 'HOMEPATH', 'APPDATA', 'LOCALAPPDATA'],
  ...['XDG_CONFIG_HOME', 'XDG_DATA_HOME', 'XDG_CACHE_HOME', 'XDG_RUNTIME_DIR'],
  ...['USERNAME', 'USERDOMAIN', 'USER', 'LOGNAME', 'COMPUTERNAME', 'LANG', 'LC_ALL'],
  // Its own sign-in.
  'CODEX_HOME',
  // To get out of a company's network.
  ...['HTTP_PROXY', 'HTTPS_PROXY', 'ALL_PROXY', 'NO_PROXY', 'SSL_CERT_FILE', 'SSL_CERT_DIR'],
]

const SESSION_GONE =
  /no (?:rollout|recorded session|recorded thread|session|conversation|thread)[^.\r\n]{0,40}found|(?:session|thread|rollout)[^.\r\n]{0,40}not found/i
const SIGNED_OUT = /not (?:logged|signed) in|run .?codex login|sign in again|401 unauthorized/i
const MODEL_REFUSED =
  /(?:unknown|invalid|unsupported) model|model[^.\r\n]{0,80}(?:not supported|not available|does not exist|not found)|model_not_found/i
const USAGE_LIMIT = /(?:hit|reached) your (?:[\w-]+ ){0,3}limit|usage[ _]limit[ _](?:reached|exceeded)/i

const FAILED_WITHOUT_MESSAGE = 'the turn failed'

/** What a call may read besides its step's folder, and the system that it runs on. */
type Sandbox = {
  readonly stepFolder: string
  readonly readFolders?: readonly string[]
  readonly platform: string
}

/** The arguments of one call; its prompt goes to standard input. */
export function codexArguments(
  { model, effort }: Pick<AiStep, 'model' | 'effort'>,
  { schemaFile, resume, ...sandbox }: Sandbox & { readonly schemaFile: string; readonly resume?: string },
): readonly string[] {
  return [
    ...['exec', '--json', '--output-schema', schemaFile],
    ...codexSandboxArguments(sandbox),
    ...['--skip-git-repo-check', '--ignore-user-config', '--ignore-rules'],
    ...setting('web_search', tomlText('disabled')),
    ...(model ? [`--model=${model}`] : []),
    ...(effort ? setting('model_reasoning_effort', tomlText(effort)) : []),
    ...(isSessionId(resume) ? ['resume', resume] : []),
    '-',
  ]
}

export function codexSandboxArguments({
  stepFolder,
  readFolders = [],
  platform,
}: Sandbox): readonly string[] {
  // A table with the same key twice is none.
  const readable = new Set([':minimal', stepFolder, ...readFolders])
  const access = Array.from(readable, folder => `${tomlText(folder)}=${tomlText('read')}`)
  return [
    ...(platform === 'win32' ? setting('windows.sandbox', tomlText('elevated')) : []),
    ...setting('default_permissions', tomlText(CODEX_PERMISSION_PROFILE)),
    ...setting(`permissions.${CODEX_PERMISSION_PROFILE}.filesystem`, `{${access.join(', ')}}`),
  ]
}

/** The arguments that run a command in the sandbox, to see that it holds. */
export function codexSandboxCheckArguments(command: readonly string[], sandbox: Sandbox): readonly string[] {
  return [
    'sandbox',
    ...codexSandboxArguments(sandbox),
    ...['-P', CODEX_PERMISSION_PROFILE, '-C', sandbox.stepFolder, '--'],
    ...command,
  ]
}

export function codexEnvironment(environment: GivenEnvironment): Environment {
  return variablesWhere(environment, name => ENVIRONMENT_ALLOWED.includes(name))
}

/** Reads the answer from all that the tool wrote. With the step's own schema, it loses the strict form's nulls. */
export function readCodexAnswer(output: string, schema?: StepSchema): AiAnswer {
  const { answer, failure, error } = outcomeOf(output)
  if (failure !== undefined) return unreadable(`Codex stopped: ${failure}`)
  if (answer === undefined) {
    return unreadable(
      error === undefined
        ? 'Codex finished without an answer.'
        : `Codex finished without an answer (${error}).`,
    )
  }
  const value = parsedJson(answer)
  if (value === undefined) {
    return {
      ...unreadable("Codex answered, but not in the JSON form the step's schema asks for."),
      said: answer,
    }
  }
  return { ok: true, value: schema ? withoutNullOptionals(value, schema) : value }
}

export function codexSessionId(output: string): string | undefined {
  return eventsOf(output)
    .filter(({ type }) => type === 'thread.started')
    .map(event => event.thread_id)
    .find(isSessionId)
}

/** Whether the session to carry on no longer exists. */
export function codexSessionGone(words: string): boolean {
  return SESSION_GONE.test(words)
}

export function codexIsSignedOut(words: string): boolean {
  return SIGNED_OUT.test(words)
}

/** What only the Maker can mend, as a sentence that says how. */
export function codexNeedsTheMaker(words: string, output: string): string | undefined {
  const verdict = verdictOf(words, output)
  if (codexIsSignedOut(verdict)) return `${CODEX_HINT} ("codex login") and make again.`
  return MODEL_REFUSED.test(verdict)
    ? "Codex does not take the Model this step names: change the step's Model in the Recipe."
    : undefined
}

export function codexUsageLimit(words: string, output: string, now: number): UsageLimit | undefined {
  const verdict = verdictOf(words, output)
  if (!USAGE_LIMIT.test(verdict)) return undefined
  const resetsAt = readResetTime(verdict, now)
  return resetsAt === undefined ? {} : { resetsAt }
}

/** A failed turn's own message decides alone: Codex also logs harmless errors, such as a 404 for its model list. */
function verdictOf(words: string, output: string): string {
  const { failure } = outcomeOf(output)
  return failure === undefined || failure === FAILED_WITHOUT_MESSAGE ? words : failure
}

/** The last that the events say of the answer, of a failed turn and of an error. */
function outcomeOf(output: string) {
  let answer: string | undefined
  let failure: string | undefined
  let error: string | undefined
  for (const event of eventsOf(output)) {
    if (event.type === 'item.completed') {
      const { type, text } = fieldsOf(event.item)
      if (type === 'agent_message' && typeof text === 'string') answer = text
    } else if (event.type === 'turn.failed') {
      const { message } = fieldsOf(event.error)
      failure = isText(message) ? message : FAILED_WITHOUT_MESSAGE
    } else if (event.type === 'error' && isText(event.message)) {
      error = event.message
    }
  }
  return { answer, failure, error }
}

function setting(name: string, value: string): readonly string[] {
  return ['-c', `${name}=${value}`]
}

function tomlText(text: string): string {
  return JSON.stringify(text)
}
