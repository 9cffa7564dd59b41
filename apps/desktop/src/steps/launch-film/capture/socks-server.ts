import { once } from 'node:events'
import { createServer, type Socket } from 'node:net'
import { pipeline } from 'node:stream/promises'

/** Connects to a host, as the browser names it. `gone` ends the try. */
type Reach = (host: string, port: number, gone: AbortSignal) => Promise<Socket>

const VERSION = 5
const NAMED_HOST = 3
const ANSWERS = { connected: 0, failed: 1, otherKindOfHost: 8 }

/** A SOCKS proxy for a browser of ours: each of its connections is one that `reach` made. */
export async function startSocksServer(reach: Reach) {
  const server = createServer(socket => void serve(socket, reach).catch(() => socket.destroy()))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return {
    address: `socks5://127.0.0.1:${Object(server.address()).port}`,
    /** Its connections end with the browser. */
    close: () => void server.close(),
  }
}

async function serve(socket: Socket, reach: Reach): Promise<void> {
  const gone = new AbortController()
  socket.once('close', () => gone.abort()).on('error', () => {})
  const take = (size: number) => takeFrom(socket, size, gone.signal)
  const answer = (code: number) => socket.write(Uint8Array.of(VERSION, code, 0, 1, 0, 0, 0, 0, 0, 0))

  const [, methods = 0] = await take(2)
  await take(methods)
  socket.write(Uint8Array.of(VERSION, 0))
  const [, , , kind, length = 0] = await take(5)
  if (kind !== NAMED_HOST) {
    answer(ANSWERS.otherKindOfHost)
    return void socket.end()
  }
  const host = (await take(length)).toString()
  const port = (await take(2)).readUInt16BE()
  const onward = await reach(host, port, gone.signal).catch(() => undefined)
  answer(onward ? ANSWERS.connected : ANSWERS.failed)
  if (!onward) return void socket.end()
  onward.on('error', () => {})
  await pipeline(socket, onward, socket)
}

/**
 * A socket with fewer bytes than it is asked for says again at once that it is readable, and nothing else gets a turn. So
 * all there is is read, and what is too much put back.
 */
async function takeFrom(socket: Socket, size: number, gone: AbortSignal): Promise<Buffer> {
  let got = Buffer.alloc(0)
  while (got.length < size) {
    const piece: Buffer | null = socket.read()
    if (piece) got = Buffer.concat([got, piece])
    else await once(socket, 'readable', { signal: gone })
  }
  if (got.length > size) socket.unshift(got.subarray(size))
  return got.subarray(0, size)
}
