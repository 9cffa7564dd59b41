import { once } from 'node:events'
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import { onTestFinished } from 'vitest'
import type { SourceDependencies } from '../library-cache/online-asker.ts'
import { onlineService } from './online-service.ts'

export type TestCall = {
  /** "GET /session" */
  readonly route: string
  readonly headers: IncomingHttpHeaders
  readonly text: string
}

export type TestAnswer = {
  readonly status: number
  readonly json?: unknown
  readonly headers?: Readonly<Record<string, string>>
}

export type TestService = {
  readonly address: string
  readonly calls: readonly TestCall[]
  readonly stop: () => Promise<void>
}

/** A service on this computer that answers as a test says; it ends with the test. */
export async function startTestService(
  answer: (
    call: TestCall,
    response: ServerResponse,
  ) => TestAnswer | undefined | Promise<TestAnswer | undefined>,
  port = 0,
): Promise<TestService> {
  const calls: TestCall[] = []
  const server = createServer(async (request, response) => {
    const chunks: Buffer[] = []
    for await (const chunk of request) chunks.push(chunk)
    const call = {
      route: `${request.method} ${request.url}`,
      headers: request.headers,
      text: Buffer.concat(chunks).toString(),
    }
    calls.push(call)
    const answered = await answer(call, response)
    if (!answered) return
    response.writeHead(answered.status, answered.headers)
    response.end(answered.json === undefined ? undefined : JSON.stringify(answered.json))
  })

  async function stop() {
    if (!server.listening) return
    server.closeAllConnections()
    server.close()
    await once(server, 'close')
  }

  server.listen(port, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(stop)
  const bound = server.address()
  return { address: `http://127.0.0.1:${typeof bound === 'object' && bound?.port}`, calls, stop }
}

/** What a source is made from by somebody who is signed in to a service. */
export function signedInAt(baseUrl: string, token = 'abc'): SourceDependencies {
  return { service: onlineService({ baseUrl, timeoutMs: 5000 }), vault: { get: async () => token } }
}
