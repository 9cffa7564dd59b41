import { fieldsOf, isNumber, isRecord, isText, jsonText, typedText, unreadable } from '../../core/parsed.ts'
import type { AiStep } from '../../recipes/ai-step.ts'
import {
  type AiAnswer,
  type AiEvent,
  type Environment,
  eventsOf,
  type GivenEnvironment,
  isSessionId,
  withoutVariables,
} from './ai-cli.ts'
import { readResetTime, type UsageLimit } from './ai-usage-limits.ts'

export const CLAUDE_HINT = 'Sign in to Claude Code again'

/** With one of these, a call would be billed to an API key or a cloud account, not to the subscription. */
export const CLAUDE_BILLING_VARIABLES = [
  'ANTHROPIC_API_KEY',
  'ANTHROPIC_AUTH_TOKEN',
  'CLAUDE_CODE_OAUTH_TOKEN',
  'CLAUDE_CODE_OAUTH_REFRESH_TOKEN',
  'ANTHROPIC_BASE_URL',
  'CLAUDE_CODE_USE_BEDROCK',
  'CLAUDE_CODE_USE_VERTEX',
  'CLAUDE_CODE_USE_FOUNDRY',
  'AWS_BEARER_TOKEN_BEDROCK',
  'ANTHROPIC_FOUNDRY_API_KEY',
  'CLAUDE_CODE_USE_MANTLE',
  'CLAUDE_CODE_USE_ANTHROPIC_AWS',
] as const

const SIGNED_OUT =
  /not logged in|please run \/login|login expired|invalid api key|oauth token (?:has )?expired|oauth session (?:has )?expired|failed to authenticate|authentication_error/i
const MODEL_REFUSED =
  /issue with the selected model|model[^.\r\n]{0,60}(?:may not exist|not found|does not exist)/i
const USAGE_LIMIT =
  /(?:hit|reached) your (?:[\w-]+ ){0,3}limit|(?:usage|session|weekly|monthly|5-hour|five-hour|opus|sonnet)[ -]limit(?: has been)? reached|out of (?:extra )?usage/i

/** The arguments of one call; its prompt goes to standard input. */
export function claudeArguments(
  { schema, model, effort }: Pick<AiStep, 'schema' | 'model' | 'effort'>,
  { resume, readFolders = [] }: { readonly resume?: string; readonly readFolders?: readonly string[] } = {},
): readonly string[] {
  return [
    '-p',
    ...(isSessionId(resume) ? [`--resume=${resume}`] : []),
    ...['--output-format', 'stream-json', '--verbose'],
    ...['--json-schema', schemaArgument(schema)],
    ...['--tools', 'Read', '--strict-mcp-config', '--restricted'],
    ...readFolders.map(folder => `--add-dir=${folder}`),
    ...(model ? [`--model=${model}`] : []),
    ...(effort ? [`--effort=${effort}`] : []),
  ]
}

export function claudeEnvironment(environment: GivenEnvironment): Environment {
  return withoutVariables(environment, CLAUDE_BILLING_VARIABLES)
}

/** Reads the answer from all that the tool wrote. */
export function readClaudeAnswer(output: string): AiAnswer {
  const last = eventsOf(output).findLast(({ type }) => type === 'result')
  if (!last) return unreadable('Claude finished without an answer.')
  const { is_error: isError, subtype, result } = last
  if (isError === true || subtype !== 'success') {
    return unreadable(`Claude stopped: ${[result, subtype].find(isText) ?? jsonText(subtype)}`)
  }
  return Object.hasOwn(last, 'structured_output')
    ? { ok: true, value: last.structured_output }
    : {
        ...unreadable("Claude answered, but not in the structured form the step's schema asks for."),
        said: typedText(result),
      }
}

export function claudeSessionId(output: string): string | undefined {
  return eventsOf(output)
    .map(event => event.session_id)
    .findLast(isSessionId)
}

/** Whether the session to carry on no longer exists. */
export function claudeSessionGone(words: string): boolean {
  return /no conversation found/i.test(words)
}

export function claudeIsSignedOut(words: string): boolean {
  return SIGNED_OUT.test(words)
}

export function claudeRefusesTheModel(words: string): boolean {
  return MODEL_REFUSED.test(words)
}

/** What only the Maker can mend, as a sentence that says how. */
export function claudeNeedsTheMaker(words: string): string | undefined {
  if (claudeIsSignedOut(words)) return `${CLAUDE_HINT} (start "claude" and use /login) and make again.`
  return claudeRefusesTheModel(words)
    ? "Claude Code does not take the Model this step names: change the step's Model in the Recipe."
    : undefined
}

/** The usage limit that ended a call, told by the tool's words or by its events. */
export function claudeUsageLimit(words: string, output: string, now: number): UsageLimit | undefined {
  const refusal = eventsOf(output).flatMap(usageRefusal).at(-1)
  if (!refusal && !USAGE_LIMIT.test(words)) return undefined
  // The event is exact; the words drop the seconds and may be in another time zone.
  const resetsAt = refusal?.resetsAt ?? readResetTime(words, now)
  return resetsAt === undefined ? {} : { resetsAt }
}

/** Claude Code refuses to start on a `$schema` that names a draft it does not know, such as 2020-12. */
function schemaArgument(schema: AiStep['schema']): string {
  return JSON.stringify({ ...schema, $schema: undefined })
}

function usageRefusal({ type, rate_limit_info: info }: AiEvent): readonly UsageLimit[] {
  if (type !== 'rate_limit_event' || !isRecord(info) || info.status !== 'rejected') return []
  const { resetsAt } = fieldsOf(info)
  return [isNumber(resetsAt) ? { resetsAt: resetsAt * 1000 } : {}]
}
