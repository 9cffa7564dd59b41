import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import { type KitFilePin, pin } from '../../src/first-use/kit-records.ts'

export type FileSite = {
  readonly url: string
  /** The bytes that each request asked for: "bytes=5-", or "all". */
  readonly asked: string[]
  /** How the next requests are answered in place of well, each by one of these. */
  readonly oddly: RequestListener[]
  readonly stop: () => Promise<void>
}

/** A site on this computer with one file, under any address, that knows how to send the rest of it. */
export async function startFileSite(content: Uint8Array): Promise<FileSite> {
  const asked: string[] = []
  const oddly: RequestListener[] = []
  const server = createServer((request, response) => {
    const { range } = request.headers
    asked.push(range ?? 'all')
    const odd = oddly.shift()
    if (odd) return odd(request, response)
    const start = Number(/^bytes=(\d+)-$/.exec(range ?? '')?.[1] ?? 0)
    response.writeHead(range ? 206 : 200, {
      'content-length': content.length - start,
      ...(range && { 'content-range': `bytes ${start}-${content.length - 1}/${content.length}` }),
    })
    response.end(content.subarray(start))
  })
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = Object(server.address())
  return {
    url: `http://127.0.0.1:${port}/file`,
    asked,
    oddly,
    async stop() {
      server.closeAllConnections()
      server.close()
      await once(server, 'close')
    },
  }
}

export function pinOf(content: Uint8Array, url: string, name = 'models/voice.bin'): KitFilePin {
  return pin(name, url, createHash('sha256').update(content).digest('hex'), content.length)
}
