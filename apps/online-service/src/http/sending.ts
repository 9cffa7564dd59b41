import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import type { Answer } from './answer.ts'

type Range = { readonly start: number; readonly end: number }

export async function send(
  request: IncomingMessage,
  response: ServerResponse,
  answer: Answer,
): Promise<void> {
  if (answer.file !== undefined) return sendFile(request, response, answer.file, answer)
  const body = answer.json === undefined ? answer.bytes : JSON.stringify(answer.json)
  const type = answer.json === undefined ? answer.type : 'application/json; charset=utf-8'
  response.writeHead(answer.status, {
    ...(type && { 'content-type': type }),
    ...(answer.status !== 204 && { 'content-length': Buffer.byteLength(body ?? '') }),
    ...answer.headers,
  })
  response.end(body)
}

async function sendFile(request: IncomingMessage, response: ServerResponse, path: string, answer: Answer) {
  const { size } = await stat(path)
  const range = readRange(request.headers.range, size)
  const head = { 'content-type': answer.type, 'accept-ranges': 'bytes', ...answer.headers }
  if (range === 'outside') {
    response.writeHead(416, { ...head, 'content-length': 0, 'content-range': `bytes */${size}` })
    response.end()
    return
  }
  const { start, end } = range ?? { start: 0, end: size - 1 }
  response.writeHead(range ? 206 : 200, {
    ...head,
    'content-length': end - start + 1,
    ...(range && { 'content-range': `bytes ${start}-${end}/${size}` }),
  })
  if (size === 0) response.end()
  else await pipeline(createReadStream(path, { start, end }), response)
}

/** One range of bytes; anything else that is asked for gets the whole file, as HTTP allows. */
function readRange(header: string | undefined, size: number): Range | 'outside' | undefined {
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (from === '' && to === '') return undefined
  const start = from === '' ? Math.max(0, size - Number(to)) : Number(from)
  const end = from === '' || to === '' ? size - 1 : Math.min(Number(to), size - 1)
  if (from !== '' && to !== '' && Number(to) < start) return undefined
  return start > end ? 'outside' : { start, end }
}
