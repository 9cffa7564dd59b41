/**
 * Stands in for ElevenLabs and Higgsfield: an own process that speaks their protocol, sells narrations, music and plates,
 * keeps its books, and misbehaves on request. `start-paid-tool.ts` starts it.
 */
import { randomUUID } from 'node:crypto'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { fieldsOf, isText, parsedJson, recordsIn } from '@vellora/records/core/parsed.ts'

export type SellingTool = 'elevenlabs' | 'higgsfield'

/** Something that was sold. It costs what it says, whether or not the buyer ever heard of it. */
export type Sale = {
  readonly id: string
  readonly tool: SellingTool
  readonly prompt: string
  readonly credits: number
  readonly at: number
}

/**
 * What a call meets: `lost`, `late`, `twice` and `broken` come after its work, so that an order is charged; `refused`,
 * `unpaid`, `unoffered` and `busy` come before it.
 */
export type Fault = 'lost' | 'late' | 'twice' | 'broken' | 'refused' | 'unpaid' | 'unoffered' | 'busy'

export type Order =
  | { readonly do: 'fail'; readonly call: string; readonly fault: Fault }
  | { readonly do: 'go away'; readonly ms: number }
  | { readonly do: 'tell sales' }

export type Told = { readonly address: string } | { readonly sales: readonly Sale[] }

type Fields = Readonly<Record<string, unknown>>
type Answer = { readonly structuredContent: unknown } | { readonly isError: true; readonly content: unknown }

const PLATE_CREDITS = 1.5
const MUSIC_CREDITS = 900
const WORK_MS = 40
const LATE_MS = 1500
const FILE_BYTES = 64 * 1024
const TYPES: Readonly<Record<SellingTool, string>> = { elevenlabs: 'audio/mpeg', higgsfield: 'image/png' }
const REFUSALS = {
  refused: 'Not today.',
  unpaid: 'Not enough credits.',
  unoffered: 'Music is not included in your plan.',
}

const sales: Sale[] = []
/** The prompt of each music node, by its flow. */
const musicNodes = new Map<unknown, unknown>()
const faults: { readonly call: string; readonly fault: Fault }[] = []
let balance = 1_000_000
let isAwayUntil = 0

const CALLS: Readonly<Record<string, (args: Fields) => unknown>> = {
  creative_generate_speech: ({ prompt, estimate_only: isPriceOnly }) => {
    const credits = String(prompt).length
    if (isPriceOnly === true) return { estimate: { credits, estimated_runtime_seconds: 1 } }
    const { id } = sell('elevenlabs', prompt, credits)
    return { flow_id: id, session_ids: [id] }
  },
  creative_add_flow_node: ({ prompt }) => {
    const flow = randomUUID()
    musicNodes.set(flow, prompt)
    return { flow_id: flow, node_ids: [randomUUID()] }
  },
  creative_run_flow_nodes: ({ flow_id: flow, estimate_only: isPriceOnly }) => {
    if (isPriceOnly === true) return { estimate: { credits: MUSIC_CREDITS, estimated_runtime_seconds: 1 } }
    const { id } = sell('elevenlabs', musicNodes.get(flow), MUSIC_CREDITS)
    return { flow_id: id, session_ids: [id] }
  },
  creative_get_flow_run_status: ({ flow_id: id }) => ({
    all_completed: isReady(id),
    has_failures: false,
    poll_after_seconds: 0,
    generations: isReady(id) ? [{ content_url: fileOf(id) }] : [],
  }),
  generate_image: () => ({ cost: { credits: PLATE_CREDITS } }),
  generate_image_batch: ({ requests }) => ({
    jobs: recordsIn(requests).map(({ index, params }) => ({
      index,
      job_id: sell('higgsfield', fieldsOf(params).prompt, PLATE_CREDITS).id,
    })),
  }),
  jobs_wait: ({ jobs }) => {
    const ids = recordsIn(jobs).map(({ job_id: id }) => id)
    return {
      all_terminal: ids.every(isReady),
      poll_after_seconds: 0,
      jobs: ids.map(id => ({ job_id: id, status: 'completed', result_url: fileOf(id) })),
    }
  },
  balance: () => ({ credits: balance }),
  show_generations: () => ({
    generations: sales
      .filter(({ tool }) => tool === 'higgsfield')
      .map(({ id, prompt, at }) => ({ id, status: 'completed', params: { prompt }, created_at: at })),
  }),
}

const server = createServer((request, response) => {
  void serve(request, response).catch(() => response.destroy())
})
server.on('connection', socket => {
  if (Date.now() < isAwayUntil) socket.destroy()
})
server.listen(0, '127.0.0.1', () => tell({ address: addressOf() }))
process.on('disconnect', () => process.exit())
process.on('message', (order: Order) => {
  if (order.do === 'fail') faults.push(order)
  if (order.do === 'tell sales') tell({ sales })
  if (order.do === 'go away') {
    isAwayUntil = Date.now() + order.ms
    server.closeAllConnections()
  }
})

async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const [, place, id] = (request.url ?? '').split('/')
  if (place === 'files') return sendFile(id, response)
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  const message = fieldsOf(parsedJson(Buffer.concat(chunks).toString()))
  if (message.id === undefined) return void response.writeHead(202).end()
  if (message.method === 'initialize') {
    response.setHeader('mcp-session-id', randomUUID())
    return answer(response, message.id, { protocolVersion: '2025-06-18' })
  }
  const { name, arguments: args } = fieldsOf(message.params)
  await call(response, message.id, String(name), fieldsOf(args))
}

async function call(response: ServerResponse, id: unknown, name: string, args: Fields): Promise<void> {
  // ElevenLabs is asked the price with the call that orders.
  const asked = args.estimate_only === true ? 'price' : name
  const place = faults.findIndex(fault => fault.call === asked)
  const fault = place < 0 ? undefined : faults.splice(place, 1)[0]?.fault
  if (fault === 'busy') return void response.writeHead(503).end()
  if (fault === 'refused' || fault === 'unpaid' || fault === 'unoffered') {
    return answer(response, id, { isError: true, content: [{ type: 'text', text: REFUSALS[fault] }] })
  }
  const result = { structuredContent: CALLS[name]?.(args) ?? null }
  if (fault === 'lost') return void response.destroy()
  if (fault === 'broken') return void response.writeHead(500).end()
  if (fault === 'late') await new Promise(resolve => setTimeout(resolve, LATE_MS))
  answer(response, id, result, fault === 'twice' ? 2 : 1)
}

function answer(response: ServerResponse, id: unknown, result: Answer | Fields, times = 1): void {
  const message = `data: ${JSON.stringify({ jsonrpc: '2.0', id, result })}\n\n`
  response.writeHead(200, { 'content-type': 'text/event-stream' }).end(message.repeat(times))
}

function sendFile(id: string | undefined, response: ServerResponse): void {
  const sale = sales.find(sold => sold.id === id)
  if (!sale) return void response.writeHead(404).end()
  response.writeHead(200, { 'content-type': TYPES[sale.tool] }).end(sale.id.padEnd(FILE_BYTES, '.'))
}

function sell(tool: SellingTool, prompt: unknown, credits: number): Sale {
  const sale = { id: randomUUID(), tool, prompt: isText(prompt) ? prompt : '', credits, at: Date.now() }
  sales.push(sale)
  if (tool === 'higgsfield') balance -= credits
  return sale
}

function isReady(id: unknown): boolean {
  const sale = sales.find(sold => sold.id === id)
  return sale !== undefined && Date.now() >= sale.at + WORK_MS
}

function fileOf(id: unknown): string {
  return `${addressOf()}/files/${id}`
}

function addressOf(): string {
  const bound = server.address()
  return `http://127.0.0.1:${typeof bound === 'object' && bound ? bound.port : 0}`
}

function tell(told: Told): void {
  process.send?.(told)
}
