/*
 * Serves the agent's tools over HTTP as JSON-RPC messages. A request passes the header checks, has
 * its body read and parsed, and is dispatched by method; the outcome is then sent under the
 * request's id. During a slow tool call, progress notices may already have opened an event stream,
 * so `response.headersSent` is the shared state that decides how the final answer, or a failure,
 * is written.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import {
  AGENT_TOOL_INSTRUCTIONS,
  AGENT_TOOL_SERVER,
  type AgentTool,
} from '@vellora/records/agent/tools/agent-tools.ts'
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'
import { type Fields, fieldsOf, isOneOf, parsedJson } from '@vellora/records/core/parsed.ts'
import type { ToolCallContext, ToolRun } from './tool-run.ts'

export const MCP_PATH = '/mcp'
/** The newest first. */
const MCP_REVISIONS = ['2025-11-25', '2025-06-18'] as const
/**
 * A body of exactly 1,000,000 bytes still passes; one more byte is refused.
 */
export const REQUEST_MAX_BYTES = 1_000_000

const METHOD_NOT_FOUND = -32601
const INVALID_PARAMS = -32602

export type ToolAnswerer = (name: string, args: unknown, context: ToolCallContext) => Promise<ToolAnswer>

export type McpSettings = {
  readonly answer: ToolAnswerer
  readonly tools: readonly AgentTool[]
  readonly version: string
  /** The interval of the notices that keep a long call from being given up. */
  readonly progressEveryMs: number
  readonly runOf: (token: string) => ToolRun | undefined
}

type Asked = {
  readonly request: IncomingMessage
  readonly response: ServerResponse
  readonly run: ToolRun
  readonly params: Fields
}

/**
 * Spread into the reply beside the id, so a reply holds either `result` or `error`.
 */
type Outcome =
  { readonly result: unknown } | { readonly error: { readonly code: number; readonly message: string } }

/** Answers one HTTP request of the Model Context Protocol. It never rejects. */
export async function answerMcpRequest(
  settings: McpSettings,
  request: IncomingMessage,
  response: ServerResponse,
) {
  try {
    await answerRequest(settings, request, response)
  } catch {
    // Once the headers are out the status can no longer change, so the stream is just ended.
    if (response.headersSent) response.end()
    else refuse(response, 500, 'Vellora could not answer.')
  }
}

async function answerRequest(settings: McpSettings, request: IncomingMessage, response: ServerResponse) {
  const { headers, method, url = '' } = request
  // These checks need only the request line and headers, so the body is not read until they have
  // all passed. Browsers add `Origin` to the POST requests of web pages, and its mere presence is
  // enough to be refused.
  if (headers.origin !== undefined) return refuse(response, 403, 'Not for web pages.')
  // The query is ignored: `/mcp?x=1` matches as well.
  if (url.split('?')[0] !== MCP_PATH) return refuse(response, 404, 'Not here.')
  const run = settings.runOf(/^Bearer (\S+)$/.exec(headers.authorization ?? '')?.[1] ?? '')
  if (!run) return refuse(response, 401, "Not a run of Vellora's.")
  if (method !== 'POST') return void response.writeHead(405, { Allow: 'POST' }).end()
  if (!headers['content-type']?.includes('application/json')) {
    return refuse(response, 415, 'Content-Type must be application/json.')
  }
  const body = await readBody(request)
  // Part of the body is still unread, so the connection cannot serve another request. The header
  // must be set before `refuse` writes the head.
  if (body === undefined) return refuse(response.setHeader('Connection', 'close'), 413, 'Too large.')
  const parsed = parsedJson(body)
  if (parsed === undefined) return refuse(response, 400, 'Not JSON.')
  const message = fieldsOf(parsed)
  if (message.jsonrpc !== '2.0' || typeof message.method !== 'string') {
    return refuse(response, 400, 'Not a JSON-RPC 2.0 message.')
  }
  // In JSON-RPC a message without an id is a notification and gets no reply. An id of `null` still
  // counts as present here.
  if (!Object.hasOwn(message, 'id')) return void response.writeHead(202).end()

  const asked = { request, response, run, params: fieldsOf(message.params) }
  reply(response, { id: message.id, ...(await outcomeOf(settings, message.method, asked)) })
}

async function outcomeOf(settings: McpSettings, method: string, asked: Asked): Promise<Outcome> {
  const { protocolVersion } = asked.params
  switch (method) {
    case 'initialize':
      // A client asking for `2025-06-18` gets it back; an unknown or absent revision gets the
      // first in the list, `2025-11-25`.
      return {
        result: {
          protocolVersion: isOneOf(MCP_REVISIONS, protocolVersion) ? protocolVersion : MCP_REVISIONS[0],
          capabilities: { tools: { listChanged: false } },
          serverInfo: { name: AGENT_TOOL_SERVER, title: 'Vellora', version: settings.version },
          instructions: AGENT_TOOL_INSTRUCTIONS,
        },
      }
    case 'ping':
      return { result: {} }
    case 'tools/list':
      return { result: { tools: settings.tools } }
    case 'tools/call':
      return callTool(settings, asked)
    default:
      return { error: { code: METHOD_NOT_FOUND, message: `No method ${method}.` } }
  }
}

async function callTool({ tools, answer, progressEveryMs }: McpSettings, asked: Asked): Promise<Outcome> {
  const { response, run, params } = asked
  const tool = tools.find(({ name }) => name === params.name)
  // An unknown name is a protocol error, whereas a tool that ran and failed answers with a result
  // whose `isError` is set.
  if (!tool) return { error: { code: INVALID_PARAMS, message: `Unknown tool: ${String(params.name)}` } }

  const callerGone = new AbortController()
  // `close` also comes after a normal answer. Only when the response had not finished does it mean
  // that the caller left, and then the tool is told through the signal.
  response.once('close', () => response.writableFinished || callerGone.abort())
  const notices = startProgressNotices(asked, progressEveryMs)
  try {
    const { text, isError } = await answer(
      tool.name,
      params.arguments ?? {},
      run.contextFor(callerGone.signal),
    )
    return { result: { content: [{ type: 'text', text }], isError } }
  } finally {
    // Runs on failure too, or the interval would go on writing to the response. Without an
    // interval this does nothing.
    clearInterval(notices)
  }
}

/** The answer becomes an event stream only with the first notice, so a quick call gets plain JSON. */
function startProgressNotices(
  { request, response, params }: Asked,
  everyMs: number,
): NodeJS.Timeout | undefined {
  const { progressToken } = fieldsOf(params._meta)
  const hasToken = typeof progressToken === 'string' || typeof progressToken === 'number'
  // Notices need both a token to refer to and a client that accepts event streams.
  if (!hasToken || !request.headers.accept?.includes('text/event-stream')) return undefined
  let progress = 0
  return setInterval(() => {
    if (response.destroyed) return
    // The first notice commits the response to status 200 and an event stream, so even an error
    // must now arrive as an event.
    if (!response.headersSent) writeHead(response, 'text/event-stream')
    // The count rises by one with each notice: 1, 2, 3.
    const notice = {
      progressToken,
      progress: ++progress,
      message: "Waiting for the Member on Vellora's card.",
    }
    response.write(eventOf({ method: 'notifications/progress', params: notice }))
  }, everyMs)
}

function reply(response: ServerResponse, message: object): void {
  // The caller may have left while the tool was working, and then there is nobody to write to.
  if (response.destroyed) return
  if (response.headersSent) response.end(eventOf(message))
  else writeHead(response, 'application/json').end(jsonRpc(message))
}

function refuse(response: ServerResponse, status: number, text: string): void {
  response.writeHead(status, { 'Content-Type': 'text/plain' }).end(text)
}

function writeHead(response: ServerResponse, type: string): ServerResponse {
  return response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-store' })
}

function eventOf(message: object): string {
  // The empty line ends the event. `JSON.stringify` escapes line breaks inside strings, so the
  // data stays on one line.
  return `event: message\ndata: ${jsonRpc(message)}\n\n`
}

function jsonRpc(message: object): string {
  return JSON.stringify({ jsonrpc: '2.0', ...message })
}

/** `undefined` as soon as the body is too large; the request is left open for the refusal. */
async function readBody(request: IncomingMessage): Promise<string | undefined> {
  const chunks: Buffer[] = []
  let size = 0
  // Leaving the loop early would by default destroy the request, and the 413 answer could not be
  // sent.
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    size += chunk.length
    if (size > REQUEST_MAX_BYTES) return undefined
    chunks.push(chunk)
  }
  // Decoded only after joining, so a character split between two chunks stays whole.
  return Buffer.concat(chunks).toString('utf8')
}
