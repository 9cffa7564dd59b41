import { setTimeout as sleep } from 'node:timers/promises'
import { Server } from '@modelcontextprotocol/sdk/server/index.js'
import { StreamableHTTPServerTransport } from '@modelcontextprotocol/sdk/server/streamableHttp.js'
import {
  CallToolRequestSchema,
  type CallToolResult,
  ListToolsRequestSchema,
} from '@modelcontextprotocol/sdk/types.js'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { type Fields, fieldsOf } from '@vellora/records/core/parsed.ts'
import type { RequestHandler } from 'express'
import { Refusal } from './books.ts'
import { type Fault, LATE_MS, type McpTools, type Shop } from './shop.ts'

const REFUSALS: Readonly<Partial<Record<Fault, string>>> = {
  refused: 'Not today.',
  unpaid: 'Not enough credits.',
  unoffered: 'Music is not included in your plan.',
}
const STATUSES: Readonly<Partial<Record<Fault, number>>> = {
  busy: 503,
  rate_limited: 429,
  closed: 404,
  signed_out: 401,
}

/** Serves tools through the official SDK. Only the faults that a sound server cannot play go around it. */
export function mcpEndpoint(name: string, tools: McpTools, { arrives }: Shop): RequestHandler {
  return async (request, response) => {
    const { id, method, params } = fieldsOf(request.body)
    const call = fieldsOf(params)
    // ElevenLabs is asked the price with the call that orders.
    const asked = fieldsOf(call.arguments).estimate_only === true ? 'price' : String(call.name)
    const fault = method === 'tools/call' ? arrives(asked) : undefined
    const status = fault && STATUSES[fault]
    if (status) return void response.sendStatus(status)
    if (fault === 'lost' || fault === 'broken' || fault === 'twice') {
      const event = `data: ${JSON.stringify({ jsonrpc: '2.0', id, result: resultOf(tools, call) })}\n\n`
      if (fault === 'lost') response.destroy()
      else if (fault === 'broken') response.sendStatus(500)
      else response.type('text/event-stream').send(event.repeat(2))
      return
    }
    const server = toolServer(name, tools, fault)
    const transport = new StreamableHTTPServerTransport({})
    response.on('close', () => void server.close())
    await server.connect(transport)
    await transport.handleRequest(request, response, request.body)
  }
}

function toolServer(name: string, tools: McpTools, fault: Fault | undefined): Server {
  const server = new Server({ name, version: '1' }, { capabilities: { tools: {} } })
  server.setRequestHandler(ListToolsRequestSchema, () => ({
    tools: Object.keys(tools).map(name => ({ name, inputSchema: { type: 'object' } })),
  }))
  server.setRequestHandler(CallToolRequestSchema, async ({ params }) => {
    const refusal = fault && REFUSALS[fault]
    const result = refusal ? refused(refusal) : resultOf(tools, params)
    if (fault === 'late') await sleep(LATE_MS)
    return result
  })
  return server
}

function resultOf(tools: McpTools, { name, arguments: args }: Fields): CallToolResult {
  const tool = ownValue(tools, String(name))
  if (!tool) return refused(`Unknown tool: ${name}`)
  try {
    return { content: [], structuredContent: fieldsOf(tool(fieldsOf(args))) }
  } catch (error) {
    if (error instanceof Refusal) return refused(error.message)
    throw error
  }
}

function refused(text: string): CallToolResult {
  return { isError: true, content: [{ type: 'text', text }] }
}
