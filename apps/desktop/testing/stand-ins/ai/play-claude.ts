/*
 * Acts out one run of Claude Code. Sign-in commands are answered at once; any other run goes
 * through takeCall, which reads the prompt and settles both the answer and the fault to act out.
 * What follows is a stream of JSON events that share the call's session: init first, then a
 * refusal or the answer, with a result event last. The exit code is returned up the chain, so
 * output and code have to agree on whether the run failed.
 */
import { readFileSync } from 'node:fs'
import { aiBehaviour, type SignIn, setAiBehaviour } from './behaviour.ts'
import { isConversation, scripted } from './chat/conversation.ts'
import { playChat, type Stage } from './chat/play-chat.ts'
import { connectTools } from './chat/tool-client.ts'
import { clockTime, optionOf, print, type TakenCall, takeCall } from './take-call.ts'

const STATUS: Readonly<Record<SignIn, object>> = {
  subscription: {
    loggedIn: true,
    authMethod: 'claude.ai',
    email: 'noa@example.com',
    subscriptionType: 'pro',
  },
  api_key: { loggedIn: true, authMethod: 'api_key', apiKeySource: 'ANTHROPIC_API_KEY' },
  signed_out: { loggedIn: false, authMethod: 'none' },
}
const USAGE = {
  input_tokens: 1200,
  output_tokens: 340,
  cache_read_input_tokens: 800,
  cache_creation_input_tokens: 0,
}

type Emit = (event: object) => void

/** Prints what Claude Code prints for these arguments, and returns its exit code. */
export async function playClaude(args: readonly string[], folder: string | undefined): Promise<number> {
  const signIn = aiBehaviour(folder).claude
  if (args[0] === 'auth') return args[1] === 'login' ? logIn(folder) : printStatus(signIn)

  const schema = optionOf(args, '--json-schema')
  const systemFile = optionOf(args, '--system-prompt-file')
  const resume = optionOf(args, '--resume')
  const call = await takeCall({
    account: 'claude',
    args,
    folder,
    resume,
    ...(schema && { schema: JSON.parse(schema) }),
    ...(systemFile && { system: readFileSync(systemFile, 'utf8') }),
  })
  // Without --resume the prompt is whatever stdin held, even nothing, so this is reached only for
  // a session that no earlier call has.
  if (!call) {
    console.error(`No conversation found with session ID: ${resume}`)
    return 1
  }

  const emit: Emit = event => print({ ...event, session_id: call.session })
  const apiKeySource = signIn === 'api_key' ? 'ANTHROPIC_API_KEY' : 'none'
  const toolsFile = optionOf(args, '--mcp-config')
  // A failed connection gives undefined instead of throwing, so the run goes on without tools and
  // init reports the server as failed.
  const tools = toolsFile ? await connectTools(toolsFile) : undefined
  const servers = toolsFile ? [{ name: 'vellora', status: tools ? 'connected' : 'failed' }] : []
  emit({ type: 'system', subtype: 'init', apiKeySource, mcp_servers: servers })
  if (call.fault === 'busy') {
    emit({ type: 'system', subtype: 'api_retry', attempt: 1, max_retries: 10, retry_delay_ms: 569 })
  }
  await call.think()
  // Being signed out comes before the call's own fault, so no rate limit event is printed then.
  // Both are looked at after thinking, so a refusal takes as long as an answer.
  const refusal = signIn === 'signed_out' ? 'Not logged in · Please run /login' : refusalOf(call, args, emit)
  if (refusal) {
    // The subtype stays "success" even here: is_error and the exit code carry the failure.
    emit({ type: 'result', subtype: 'success', is_error: true, result: refusal })
    return 1
  }

  // A step's answer is printed whole, as text here and as an object in structured_output. Without
  // a schema, reply streams events through emit first, and the result repeats its last words.
  const result = schema
    ? JSON.stringify(call.answer)
    : await reply(call.answer, { tools, folder, print: emit })
  emit({ type: 'assistant', message: { role: 'assistant', content: [{ type: 'text', text: result }] } })
  const structured = schema && { structured_output: call.answer }
  // Counted from the start of the process, so loading and thinking are included.
  const duration = Math.round(performance.now())
  emit({
    type: 'result',
    subtype: 'success',
    is_error: false,
    result,
    ...structured,
    usage: USAGE,
    duration_ms: duration,
  })
  return call.fault === 'error_after_answer' ? 1 : 0
}

function printStatus(signIn: SignIn): number {
  console.log(JSON.stringify(STATUS[signIn], null, 2))
  return signIn === 'signed_out' ? 1 : 0
}

function logIn(folder: string | undefined): number {
  if (folder) setAiBehaviour(folder, { claude: 'subscription' })
  return 0
}

/**
 * Also prints the rate limit event, which therefore comes before the result that carries the
 * returned text.
 */
function refusalOf({ fault, resetsAt }: TakenCall, args: readonly string[], emit: Emit): string | undefined {
  if (fault === 'refused_model') {
    return `There's an issue with the selected model (${optionOf(args, '--model')}). It may not exist or you may not have access to it.`
  }
  if (fault !== 'limit') return undefined
  // The event has seconds where resetsAt has milliseconds: 1700000000400 becomes 1700000000.
  const info = { status: 'rejected', rateLimitType: 'five_hour', resetsAt: Math.round(resetsAt / 1000) }
  emit({ type: 'rate_limit_event', rate_limit_info: info })
  // Turns "2:54 PM" into "2:54pm".
  return `You've hit your 5-hour limit · resets ${clockTime(resetsAt).replace(' ', '').toLowerCase()}`
}

/** Streams the answer to a chat turn or a one-shot question, and returns its last words. */
async function reply(answer: unknown, stage: Stage): Promise<string> {
  // An answer that is no conversation becomes a script of one saying, without a wait between
  // words. For a conversation, a chat set in the folder's behaviour replaces the answer.
  if (!isConversation(answer)) return playChat(scripted([{ say: String(answer) }]), { ...stage, wordMs: 0 })
  const { chat, wordMs } = aiBehaviour(stage.folder)
  return playChat(chat ? scripted(chat) : answer, { ...stage, wordMs })
}
