import { AGENT_SYSTEM_PROMPT } from '@vellora/records/agent/chat/agent-prompt.ts'
import {
  AGENT_TOOL_SERVER,
  AGENT_TOOL_WAIT_MAX_MS,
  AGENT_TOOLS_ALLOWED,
  ASK_TO_DO_TOOL,
} from '@vellora/records/agent/tools/agent-tools.ts'
import { fieldsOf, isOneOf, isText, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import {
  type AiEvent,
  type Environment,
  eventIn,
  withoutVariables,
} from '@vellora/records/making/ai/ai-cli.ts'
import type { WordsEvent } from './agent-words.ts'

export type ChatEvent =
  | WordsEvent
  | { readonly kind: 'api_key'; readonly source: string }
  | { readonly kind: 'tools_failed'; readonly status: string }
  | { readonly kind: 'failed'; readonly said: string }
  | { readonly kind: 'done'; readonly text: string }

type ChatChoices = {
  readonly model?: string | undefined
  readonly effort?: string | undefined
  readonly system?: string
  readonly systemFile?: string
  readonly toolsFile?: string | undefined
}

const AGENT_TOOL_START_MS = 30_000
const ASKS_TOOL = `mcp__${AGENT_TOOL_SERVER}__${ASK_TO_DO_TOOL}`
const CLAUDE_API_KEY_SOURCES = ['ANTHROPIC_API_KEY', 'apiKeyHelper', '/login managed key']
const CLAUDE_MCP_USABLE = ['connected', 'pending']
const CLAUDE_CHAT_WAIT_VARIABLES = [
  'MCP_TOOL_TIMEOUT',
  'CLAUDE_CODE_MCP_AUTO_BACKGROUND_MS',
  'CLAUDE_AUTO_BACKGROUND_TASKS',
  'MCP_TIMEOUT',
  'MCP_CONNECTION_NONBLOCKING',
  'CLAUDE_CODE_MCP_STARTUP_WAIT_MS',
]

/** The arguments of one turn. The agent gets none of Claude Code's own tools: no files, shell or web. */
export function claudeChatArguments({
  model,
  effort,
  system = AGENT_SYSTEM_PROMPT,
  systemFile,
  toolsFile,
}: ChatChoices = {}): readonly string[] {
  return [
    ...['-p', '--output-format', 'stream-json', '--verbose', '--include-partial-messages'],
    ...['--tools', '', '--strict-mcp-config'],
    ...(toolsFile ? [`--mcp-config=${toolsFile}`, `--allowedTools=${AGENT_TOOLS_ALLOWED}`] : []),
    ...['--restricted', '--no-session-persistence'],
    ...(systemFile ? [`--system-prompt-file=${systemFile}`] : ['--system-prompt', system]),
    ...(model ? [`--model=${model}`] : []),
    ...(effort ? [`--effort=${effort}`] : []),
  ]
}

/** Lets a tool call stay in the foreground for as long as a card may wait for the Member. */
export function claudeChatEnvironment(env: Environment): Environment {
  return {
    ...withoutVariables(env, CLAUDE_CHAT_WAIT_VARIABLES),
    MCP_TOOL_TIMEOUT: String(AGENT_TOOL_WAIT_MAX_MS),
    CLAUDE_CODE_MCP_AUTO_BACKGROUND_MS: '0',
    MCP_TIMEOUT: String(AGENT_TOOL_START_MS),
  }
}

export function readClaudeChatLine(line: string): ChatEvent | undefined {
  const event = eventIn(line)
  if (event?.type === 'system' && event.subtype === 'init') return readStartUp(event)
  if (event?.type === 'stream_event') return readStreamed(fieldsOf(event.event))
  return event?.type === 'result' ? readResult(event) : undefined
}

function readStartUp({ apiKeySource: source, mcp_servers: servers }: AiEvent): ChatEvent | undefined {
  if (isOneOf(CLAUDE_API_KEY_SOURCES, source)) return { kind: 'api_key', source }
  const failed = recordsIn(servers).find(
    ({ name, status }) => name === AGENT_TOOL_SERVER && !isOneOf(CLAUDE_MCP_USABLE, status),
  )
  return failed && { kind: 'tools_failed', status: String(failed.status) }
}

function readStreamed({ type, content_block: block, delta }: AiEvent): WordsEvent | undefined {
  if (type === 'message_start') return { kind: 'step' }
  if (type === 'message_stop') return { kind: 'step_end' }
  if (type === 'content_block_start' && typedText(fieldsOf(block).type).endsWith('tool_use')) {
    return { kind: 'tool_call', asks: fieldsOf(block).name === ASKS_TOOL }
  }
  const { type: deltaType, text } = fieldsOf(delta)
  const isWords = type === 'content_block_delta' && deltaType === 'text_delta' && typeof text === 'string'
  return isWords ? { kind: 'text', text } : undefined
}

function readResult({ is_error: isError, subtype, result }: AiEvent): ChatEvent {
  return isError !== true && subtype === 'success' && typeof result === 'string'
    ? { kind: 'done', text: result }
    : { kind: 'failed', said: isText(result) ? result : String(subtype) }
}
