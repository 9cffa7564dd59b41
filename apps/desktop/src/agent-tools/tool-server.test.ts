/*
 * Tests the tool server over real HTTP, partly with the official MCP client and partly with raw
 * requests that a well-behaved client would not send. `serving` starts a server in a temporary
 * folder, opens one run and takes the address and token from the config file, just as the agent
 * has to. `waitingAnswerer` holds calls open, so that the tests can look at the clock, the
 * progress notices and the aborting while a call is in flight. Servers and clients are closed when
 * their test finishes.
 */
import { existsSync } from 'node:fs'
import { chmod, mkdtemp, readFile, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Client } from '@modelcontextprotocol/sdk/client/index.js'
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js'
import { AGENT_TOOLS } from '@vellora/records/agent/tools/agent-tools.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_FILE_MODES } from '../../testing/system-gaps.ts'
import { REQUEST_MAX_BYTES, type ToolAnswerer } from './mcp-requests.ts'
import type { ToolCallContext } from './tool-run.ts'
import { agentToolServer } from './tool-server.ts'

/**
 * An `id` of null still makes this a request that is answered with 200. The notification in the
 * table below has no `id` at all and gets 202.
 */
const PING = JSON.stringify({ jsonrpc: '2.0', id: null, method: 'ping' })
const CALL = JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'tools/call', params: { name: 'help' } })

type Sent = { path?: string; method?: string; headers?: object; body?: string | null; signal?: AbortSignal }

async function serving(answer: ToolAnswerer = async () => ({ text: '', isError: false })) {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-tools-'))
  // The folder is loosened on purpose: `mkdtemp` makes it private already, so without this line
  // the later check for 0o700 would prove nothing about the server.
  await chmod(folder, 0o755)
  const server = agentToolServer({ answer, folder, progressEveryMs: 10 })
  // Registered before the run is opened, so the server is closed even when opening fails.
  onTestFinished(server.close)
  const run = await server.open({ pageId: 'p1', memberMessage: 'm1' })
  const { url, headers } = JSON.parse(await readFile(run.configFile, 'utf8')).mcpServers.vellora

  // `sent.headers` is spread last, so a test can replace the token or the content type. The
  // default body stands in for `undefined` but not for null, which lets the GET go out without a
  // body, as `fetch` demands.
  const send = ({ path = '/mcp', method = 'POST', body = PING, signal, ...sent }: Sent = {}) =>
    fetch(new URL(path, url), {
      method,
      body,
      signal,
      headers: { ...headers, 'Content-Type': 'application/json; charset=utf-8', ...sent.headers },
    })

  async function connect() {
    const client = new Client({ name: 'test', version: '1' })
    await client.connect(new StreamableHTTPClientTransport(new URL(url), { requestInit: { headers } }))
    onTestFinished(() => client.close())
    return client
  }
  return { server, folder, run, send, connect }
}

/** Answers when the test says so, or when the call is aborted. */
function waitingAnswerer() {
  const calls: { readonly context: ToolCallContext; readonly finish: () => void }[] = []
  const answer: ToolAnswerer = async (_name, _args, context) => {
    const release = context.waitForMember()
    await new Promise<void>(finish => {
      calls.push({ context, finish })
      // An aborted call finishes too. Otherwise the answer would stay pending for ever and the
      // response to an ended run would never be sent.
      context.signal.addEventListener('abort', () => finish())
    })
    release()
    // The second release must do nothing. With two calls waiting, a release that counted twice
    // would take the count from 2 to 0 and start the clock while the other call still waits.
    release()
    return { text: 'Pressed.', isError: false }
  }
  return { calls, answer }
}

test("the official SDK's client lists the tools and calls one", async () => {
  const { connect } = await serving(async (name, args, { pageId, memberMessage }) => ({
    text: JSON.stringify([name, args, pageId, memberMessage]),
    isError: false,
  }))
  const client = await connect()
  expect((await client.listTools()).tools).toEqual(AGENT_TOOLS)
  expect(await client.callTool({ name: 'stats', arguments: { days: 7 } })).toEqual({
    content: [{ type: 'text', text: '["stats",{"days":7},"p1","m1"]' }],
    isError: false,
  })
  await expect(client.callTool({ name: 'shell' })).rejects.toThrow('Unknown tool: shell')
  await expect(client.listPrompts()).rejects.toThrow('No method prompts/list.')
})

test.each<[string, Sent, number]>([
  ['a web page that has the token', { headers: { Origin: 'https://evil.example' } }, 403],
  ['another path', { path: '/mcp/' }, 404],
  ['no token', { headers: { Authorization: '' } }, 401],
  ['a guessed token', { headers: { Authorization: `Bearer ${'a'.repeat(43)}` } }, 401],
  ['a GET', { method: 'GET', body: null }, 405],
  ['a form', { headers: { 'Content-Type': 'text/plain' } }, 415],
  ['the largest body', { body: PING.padEnd(REQUEST_MAX_BYTES) }, 200],
  ['one byte more', { body: PING.padEnd(REQUEST_MAX_BYTES + 1) }, 413],
  ['broken JSON', { body: '{' }, 400],
  ['a batch', { body: `[${PING}]` }, 400],
  ['a notification', { body: '{"jsonrpc":"2.0","method":"tools/call","params":{"name":"help"}}' }, 202],
  ['a query after the path', { path: '/mcp?x=1' }, 200],
])('%s', async (_, sent, status) => {
  const answer = vi.fn<ToolAnswerer>()
  const { send } = await serving(answer)
  // Requests that should be refused carry a real tool call by default, so one that slipped through
  // would reach `answer` and fail the next check. A row's own body still wins, because `sent` is
  // spread later. The guessed token has 43 characters, the length of 32 bytes in base64url, so its
  // length does not give it away.
  expect((await send({ ...(status >= 400 && { body: CALL }), ...sent })).status).toBe(status)
  expect(answer).not.toHaveBeenCalled()
})

test('calls that wait for the Member stop the clock once, and are kept alive with notices', async () => {
  const { calls, answer } = waitingAnswerer()
  const { run, connect } = await serving(answer)
  const states: boolean[] = []
  run.onWaiting(isWaiting => states.push(isWaiting))
  const client = await connect()
  const notices: number[] = []
  const first = client.callTool({ name: 'ask_to_do' }, undefined, {
    onprogress: ({ progress }) => notices.push(progress),
  })
  // Notices keep coming every 10 ms, so only the first two are compared.
  await expect.poll(() => notices.slice(0, 2)).toEqual([1, 2])
  const second = client.callTool({ name: 'ask_to_do' })
  // Both calls have to be waiting before the first one finishes; otherwise the count could touch
  // zero in between and `states` would hold an extra pair.
  await expect.poll(() => calls.length).toBe(2)

  calls[0]?.finish()
  expect(await first).toMatchObject({ content: [{ text: 'Pressed.' }] })
  expect(states).toEqual([true])
  calls[1]?.finish()
  await second
  expect(states).toEqual([true, false])
})

test("a call is aborted when its caller goes away or its run ends, and the run's token dies with it", async () => {
  const { calls, answer } = waitingAnswerer()
  const { server, folder, run, send } = await serving(answer)
  // The mask drops the file type bits and leaves the permissions.
  const modes = await Promise.all([folder, run.configFile].map(async path => (await stat(path)).mode & 0o777))
  if (!NO_FILE_MODES) expect(modes).toEqual([0o700, 0o600])

  const caller = new AbortController()
  // Aborting makes this `fetch` reject, and the empty catch keeps that from surfacing as an
  // unhandled rejection.
  send({ body: CALL, signal: caller.signal }).catch(() => {})
  await expect.poll(() => calls.length).toBe(1)
  caller.abort()
  await expect.poll(() => calls[0]?.context.signal.aborted).toBe(true)

  const waiting = send({ body: CALL })
  await expect.poll(() => calls.length).toBe(2)
  // This second run is never ended by the test, so `close` below still has an open run to deal
  // with.
  await server.open()
  await run.end()
  expect((await waiting).status).toBe(200)
  expect(calls[1]?.context.show({ kind: 'refusal', why: 'unknown', sentence: 'No.' })).toBe(false)
  // The 401 shows that the server is still listening and that only the token has gone. After
  // `close`, the request fails to connect at all.
  expect([(await send()).status, existsSync(run.configFile)]).toEqual([401, false])

  await server.close()
  expect(existsSync(folder)).toBe(false)
  await expect(send()).rejects.toThrow()
})

test('a tool learns that its block found no room beside the reply', async () => {
  // The letters a to f fill the six places, g finds no room and gives 0, and the second a gives 1
  // because an equal block already stands there. That makes 11111101.
  const { run, connect } = await serving(async (_name, _args, { show }) => ({
    text: [...'abcdefga'].map(sentence => Number(show({ kind: 'refusal', why: 'rule', sentence }))).join(''),
    isError: false,
  }))
  expect(await (await connect()).callTool({ name: 'help' })).toMatchObject({
    content: [{ text: '11111101' }],
  })
  expect(run.notes().shown).toHaveLength(6)
})
