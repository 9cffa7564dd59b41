/*
 * Plays the model for both tools from one script held in memory. A test calls `play`, lets a tool
 * ask at `address`, and then reads `asked`. The path tells the tools apart: /v1/messages is
 * answered with Claude's events, /v1/responses with Codex's. A script holds until the next `play`,
 * so a repeated request meets the same script.
 */
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { zstdDecompressSync } from 'node:zlib'

/** What the model does when it is asked. */
export type Script =
  /** `calls` are made first, one a request. */
  | { readonly answer: unknown; readonly calls?: readonly ToolUse[] }
  | { readonly limitUntil: number }
  | { readonly status: number }

type ToolUse = { readonly name: string; readonly input: unknown }

export type ScriptedModel = {
  readonly address: string
  /** Holds from now on, and forgets what was asked before. */
  readonly play: (script: Script) => void
  /** The bodies of the requests since then, joined. */
  readonly asked: () => string
  readonly stop: () => void
}

type Event = { readonly type: string; readonly [field: string]: unknown }

/** Answers Claude Code's and Codex's requests on the loopback. */
export async function startScriptedModel(): Promise<ScriptedModel> {
  // Before the first `play`, a question is refused with a 500.
  let script: Script = { status: 500 }
  let asked = ''
  const server = createServer(async (request, response) => {
    const path = request.url?.split('?')[0]
    // Collected as bytes, because a body packed with zstd has to be unpacked before it can become
    // text.
    const bytes = await buffer(request)
    const body = (
      request.headers['content-encoding'] === 'zstd' ? zstdDecompressSync(bytes) : bytes
    ).toString()
    if (path === '/v1/models') return void response.end('{"models":[]}')
    // Returns before the body is added, so `asked` holds only what was put to the model.
    if (path !== '/v1/messages' && path !== '/v1/responses') return void response.writeHead(404).end()
    asked += body
    if ('status' in script) refuse(response, script.status)
    else if ('limitUntil' in script) refuseAtLimit(response, Math.round(script.limitUntil / 1000))
    else if (path === '/v1/responses') stream(response, codexEvents(script.answer))
    else stream(response, claudeEvents(nextStep(script, body)))
  })
  // Refuses a change to WebSocket, which leaves plain HTTP as the way to ask.
  server.on('upgrade', (_, socket) =>
    socket.end('HTTP/1.1 426 Upgrade Required\r\ncontent-length: 0\r\n\r\n'),
  )
  // Port 0 lets the system choose a free one, so the address is known only after "listening".
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const bound = server.address()
  return {
    address: `http://127.0.0.1:${typeof bound === 'object' && bound?.port}`,
    play(next) {
      script = next
      asked = ''
    },
    asked: () => asked,
    // Closing stops new connections. Those kept open are ended too, or they could hold the process
    // up.
    stop: () => server.close().closeAllConnections(),
  }
}

function refuse(response: ServerResponse, status: number): void {
  const type = status === 401 ? 'authentication_error' : 'not_found_error'
  response.writeHead(status, { 'content-type': 'application/json' })
  response.end(JSON.stringify({ type: 'error', error: { type, message: 'Scripted.' } }))
}

/**
 * States one limit in two ways, in Claude's headers and in Codex's body, so that one answer serves
 * both. The time is in seconds.
 */
function refuseAtLimit(response: ServerResponse, resetsAt: number): void {
  response.writeHead(429, {
    'content-type': 'application/json',
    'anthropic-ratelimit-unified-status': 'rejected',
    'anthropic-ratelimit-unified-reset': resetsAt,
    'anthropic-ratelimit-unified-representative-claim': 'five_hour',
  })
  response.end(JSON.stringify({ error: { type: 'usage_limit_reached', resets_at: resetsAt } }))
}

function stream(response: ServerResponse, events: readonly Event[]): void {
  response.writeHead(200, { 'content-type': 'text/event-stream' })
  // The blank line ends an event. All of them go out in one piece.
  response.end(events.map(event => `event: ${event.type}\ndata: ${JSON.stringify(event)}\n\n`).join(''))
}

/** A text is a chat's reply; any other value is a step's answer. */
function nextStep(
  { answer, calls = [] }: Extract<Script, { answer: unknown }>,
  request: string,
): string | ToolUse {
  // Keeps no counter, as the request carries the conversation so far with its tool results. With
  // three calls, 0, 1 and 2 results lead to the next call; at 3 there is none left, and the answer
  // is given.
  const answered = request.match(/"type":"tool_result"/g)?.length ?? 0
  return (
    calls[answered] ?? (typeof answer === 'string' ? answer : { name: 'StructuredOutput', input: answer })
  )
}

function claudeEvents(step: string | ToolUse): readonly Event[] {
  const isText = typeof step === 'string'
  const usage = { input_tokens: 1000, output_tokens: 50 }
  const block = isText
    ? { type: 'text', text: '' }
    : { type: 'tool_use', id: `toolu_${randomUUID()}`, name: step.name, input: {} }
  // A tool's input travels as JSON text in the delta, so its block above starts with an empty
  // input.
  const delta = isText
    ? { type: 'text_delta', text: step }
    : { type: 'input_json_delta', partial_json: JSON.stringify(step.input) }
  return [
    { type: 'message_start', message: { id: `msg_${randomUUID()}`, role: 'assistant', content: [], usage } },
    { type: 'content_block_start', index: 0, content_block: block },
    { type: 'content_block_delta', index: 0, delta },
    { type: 'content_block_stop', index: 0 },
    { type: 'message_delta', delta: { stop_reason: isText ? 'end_turn' : 'tool_use' }, usage },
    { type: 'message_stop' },
  ]
}

/**
 * Sends the answer as JSON text, whatever its type. A script's `calls` are not used here.
 */
function codexEvents(answer: unknown): readonly Event[] {
  const content = [{ type: 'output_text', text: JSON.stringify(answer) }]
  // The 50 output tokens, the same as for Claude, are what the trial of the token count expects.
  const usage = { input_tokens: 1000, output_tokens: 50, total_tokens: 1050 }
  return [
    { type: 'response.created', response: { id: 'resp_1' } },
    { type: 'response.output_item.done', item: { type: 'message', id: 'msg_1', role: 'assistant', content } },
    { type: 'response.completed', response: { id: 'resp_1', usage } },
  ]
}
