import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { createServer as createDoor, type Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { isRecord } from '@vellora/records/core/parsed.ts'

const KEEPS_CONNECTIONS_MS = 15 * 60_000

/** Callers speak at once. A browser may open a connection before it has a question, but keeps that for less. */
const SAYS_SOMETHING_WITHIN_MS = 2 * MINUTE_MS

/** The first byte of whoever wants to speak TLS. */
const TLS_HANDSHAKE = 0x16

/**
 * The service's one port. Velloras come by TLS and know its certificate, so that nobody who takes the port later passes
 * for it. A browser would refuse that certificate, and opens the links in mails by plain http.
 */
export type Door = {
  readonly port: number
  readonly isOpen: () => boolean
  readonly onRequest: (answer: (request: IncomingMessage, response: ServerResponse) => void) => void
  readonly onUpgrade: (answer: (request: IncomingMessage, socket: Duplex, head: Buffer) => void) => void
  /** Lets the answers under way end first. */
  readonly close: () => Promise<void>
}

/** Takes a free port of this machine, and nobody else's calls: a service is for this computer alone. */
export async function openDoor(port: number, certificate: string): Promise<Door> {
  // Far longer than a caller keeps a connection, or a busy service closes it under the next request.
  const options = { keepAliveTimeout: KEEPS_CONNECTIONS_MS }
  const plain = createServer(options)
  const secure = createSecureServer({ ...options, key: certificate, cert: certificate })
  const servers = [plain, secure]
  /** Those that have said nothing yet. */
  const silent = new Set<Socket>()

  const door = createDoor(socket => {
    silent.add(socket)
    const tooLong = setTimeout(() => socket.destroy(), SAYS_SOMETHING_WITHIN_MS)
    const hasSpoken = () => {
      clearTimeout(tooLong)
      silent.delete(socket)
    }
    socket.on('error', () => socket.destroy())
    socket.on('close', hasSpoken)
    socket.once('data', first => {
      hasSpoken()
      socket.pause().unshift(first)
      const server = first[0] === TLS_HANDSHAKE ? secure : plain
      server.emit('connection', socket)
      process.nextTick(() => socket.resume())
    })
  })
  await new Promise<void>((resolve, reject) => {
    door.once('error', error => reject(portTrouble(error, port)))
    door.listen(port, '127.0.0.1', resolve)
  })
  const taken = door.address()
  // From then on Node knows which of a server's connections are idle.
  for (const server of servers) server.emit('listening')

  return {
    port: isRecord(taken) ? Number(taken.port) : port,
    isOpen: () => door.listening,
    onRequest(answer) {
      for (const server of servers) server.on('request', answer)
    },
    onUpgrade(answer) {
      for (const server of servers) server.on('upgrade', answer)
    },
    async close() {
      const closed = new Promise(resolve => door.close(resolve))
      for (const socket of silent) socket.destroy()
      for (const server of servers) server.closeIdleConnections()
      const hurry = setTimeout(() => {
        for (const server of servers) server.closeAllConnections()
      }, 1000)
      await closed
      clearTimeout(hurry)
    },
  }
}

function portTrouble(error: Error, port: number): Error {
  const isTaken = isRecord(error) && error.code === 'EADDRINUSE'
  return isTaken
    ? new Error(`Port ${port} is in use: another program answers there.`, { cause: error })
    : error
}
