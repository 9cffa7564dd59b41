/*
 * Runs a fetching fixture in a child process against one local server that plays both web server
 * and proxy, and notes in `asked` which part each request met.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import { connect } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { runFixture } from './fixtures/run.ts'

test('requests go through the proxy of this computer, but not those to itself', async () => {
  const asked: string[] = []
  const server = createServer((request, response) => {
    asked.push(`served ${request.headers.host}`)
    response.end('hello')
  })
  const port = await new Promise<number>(done => {
    server.listen(0, '127.0.0.1', () => done(Object(server.address()).port))
  })
  server.on('connect', (request, socket) => {
    asked.push(`proxied ${request.url}`)
    // The tunnel leads back to this same server whatever host was asked for, so a proxied request
    // is noted twice: first as proxied, then as served.
    const onward = connect(port, '127.0.0.1', () => socket.write('HTTP/1.1 200 OK\r\n\r\n'))
    socket.pipe(onward).pipe(socket)
  })
  vi.stubEnv('http_proxy', `127.0.0.1:${port}`)
  // The person's own exceptions must not displace those for this computer, or the second request
  // would be proxied too.
  vi.stubEnv('NO_PROXY', 'other.example')
  onTestFinished(async () => {
    vi.unstubAllEnvs()
    server.closeAllConnections()
    server.close()
    await once(server, 'close')
  })

  const run = runFixture('fetch.ts', ['http://vellora.example/', `http://127.0.0.1:${port}/`])
  expect(await run.ended).toBe(0)
  expect(run.lines).toEqual(['hello', 'hello'])
  expect(asked).toEqual(['proxied vellora.example:80', 'served vellora.example', `served 127.0.0.1:${port}`])
})
