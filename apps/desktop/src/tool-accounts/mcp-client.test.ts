/*
 * Tests the MCP client against a local service that opens sessions and leaves the answer to a tool
 * call to each test. The tests look at the requests that arrive, and at the marks on errors that
 * say whether a call may have run and whether it can be repeated. The last test gives the event
 * stream parser a text directly, without a service.
 */
import { expect, test } from 'vitest'
import { startTestService, type TestAnswer, type TestCall } from '../session/fixtures/test-service.ts'
import { connectToMcp } from './mcp-client.ts'
import { eventStreamMessages } from './mcp-messages.ts'

/**
 * Gets the parsed message, to echo its ID, and the raw call, to look at headers such as the token.
 */
type Answer = (message: { readonly id?: number; readonly method: string }, call: TestCall) => TestAnswer

/** A tool that opens sessions, and answers calls as a test says. */
async function startTool(answer: Answer) {
  const service = await startTestService(call => {
    // Closing a session sends no JSON, so it must be answered before the body is parsed.
    if (call.route.startsWith('DELETE')) return { status: 200 }
    const message = JSON.parse(call.text)
    // Opening a session succeeds with any token. The renewal test relies on that: its old token is
    // refused only at the tool call.
    if (message.method === 'initialize') {
      const headers = { 'mcp-session-id': 's1', 'content-type': 'application/json' }
      return { status: 200, headers, json: { id: message.id, result: {} } }
    }
    // A message without an ID is a notification and expects no result, so it gets a bare 202.
    return message.id === undefined ? { status: 202 } : answer(message, call)
  })
  return { service, account: { name: 'Higgsfield', mcpUrl: `${service.address}/mcp` } }
}

/**
 * The list also holds an entry with ID 99, so the client has to pick out the answer to its own
 * call.
 */
const result =
  (value: unknown): Answer =>
  ({ id }) => ({ status: 200, json: [{ id: 99 }, { id, result: value }] })
const refusal =
  (error: unknown): Answer =>
  ({ id }) => ({ status: 200, json: { id, error } })
const said = (text: string, isError = false) => ({ isError, content: [{ type: 'text', text }] })

test('a session is opened, used and closed by its id', async () => {
  const { service, account } = await startTool(result({ structuredContent: { credits: 5 }, ...said('{}') }))
  const mcp = await connectToMcp(account, 'token')
  // The structured content is returned, although the text beside it is valid JSON too.
  expect(await mcp.callTool('balance', {})).toEqual({ credits: 5 })
  await mcp.close()
  // The four requests are the opening, the notification after it, the tool call and the close. The
  // first has no session ID because the service hands it out in its answer.
  expect(service.calls.map(({ route, headers }) => [route.split(' ')[0], headers['mcp-session-id']])).toEqual(
    [
      ['POST', undefined],
      ['POST', 's1'],
      ['POST', 's1'],
      ['DELETE', 's1'],
    ],
  )
  expect(service.calls[2]?.headers['mcp-protocol-version']).toBe('2025-06-18')
})

// The marks turn on how far the call got. A 429 or wrong arguments (-32602) mean it did not run,
// while a 503, a missing answer or a server fault (-32000) leave that open. A tool error that
// speaks of a rate limit can be repeated and is not taken as a refusal.
test.each([
  ['a busy tool', () => ({ status: 503 }), { mayHaveRun: true, retryable: true }],
  ['a rate limit', () => ({ status: 429 }), { mayHaveRun: false, retryable: true }],
  ['a closed address', () => ({ status: 410 }), { mayHaveRun: false, retryable: false, turnedAway: true }],
  ['a refused sign-in', () => ({ status: 403 }), { mayHaveRun: false, signInRefused: true }],
  ['no answer to the call', () => ({ status: 200, json: { id: 7 } }), { mayHaveRun: true, retryable: true }],
  ['no JSON', result(said('Hello')), { mayHaveRun: true, retryable: true }],
  ["a server's own fault", refusal({ code: -32000, message: 'Oops' }), { mayHaveRun: true, retryable: true }],
  ['wrong arguments', refusal({ code: -32602, message: 'Which?' }), { mayHaveRun: false, said: 'Which?' }],
  [
    'a refusal',
    result(said('No credits.', true)),
    { mayHaveRun: false, refusedByTool: true, said: 'No credits.' },
  ],
  [
    'a tool that is asked too often',
    result(said('Rate limit', true)),
    { retryable: true, refusedByTool: false },
  ],
] satisfies [string, Answer, object][])(
  '%s says whether the call may have been charged',
  async (_, answer, marks) => {
    const { account } = await startTool(answer)
    const mcp = await connectToMcp(account, 'token')
    await expect(mcp.callTool('generate_image_batch', {})).rejects.toMatchObject(marks)
  },
)

test('a failure that quotes the request does not pass the token on', async () => {
  // The service sends the authorization header back as its error body, as a careless server might.
  const { account } = await startTool((_, { headers }) => ({ status: 400, json: headers.authorization }))
  const mcp = await connectToMcp(account, 'secret')
  await expect(mcp.callTool('balance', {})).rejects.toMatchObject({
    detail: expect.stringMatching(/"Bearer \[token\]"$/),
  })
})

test('a refused token is renewed and the call sent once more', async () => {
  // Only the renewed token is accepted, so the call can succeed only on its second sending.
  const { account, service } = await startTool((message, call) =>
    call.headers.authorization === 'Bearer new' ? result(said('[1]'))(message, call) : { status: 401 },
  )
  const renew = async () => 'new'
  const mcp = await connectToMcp(account, { current: async () => 'old', renew })
  // There is no structured content here, so the text "[1]" is parsed as JSON.
  expect(await mcp.callTool('balance', {})).toEqual([1])
  // Renewal hands back the same token. Sending it again would fail in the same way, so the client
  // gives up after one request.
  const stuck = await connectToMcp(account, { current: async () => 'old', renew: async () => 'old' })
  // Counted after the session is open, so that only the tool call is measured.
  const before = service.calls.length
  await expect(stuck.callTool('balance', {})).rejects.toMatchObject({ signInRefused: true })
  expect(service.calls.length - before).toBe(1)

  // Without a token nothing can be sent, so the call cannot have run and may be tried again.
  const noToken = () => Promise.reject(new Error('The keyring is locked.'))
  await expect(connectToMcp(account, { current: noToken, renew })).rejects.toMatchObject({
    mayHaveRun: false,
    retryable: true,
  })
})

test('the messages of an event stream are found among all else', () => {
  // Mixes both kinds of line ending, a comment, an event name, a message spread over two data
  // lines and one that is not JSON. The character U+2028 must stay inside its message and not
  // count as a line break.
  const stream =
    ': hello\n\nevent: message\r\ndata:{"a":\r\ndata: 1}\r\n\r\ndata: no\n\ndata: {"b": "2\u2028"}\n\n'
  expect(eventStreamMessages(stream)).toEqual([{ a: 1 }, { b: '2\u2028' }])
})
