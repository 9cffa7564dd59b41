/*
 * Opens a session with an outside tool over HTTP and turns its answers into plain values or worded
 * errors. A message passes from `request` through `deliver`, `send` and `post`; its answer comes
 * back through `resultOf` and, for a tool call, `toolAnswer`. The handshake must run first,
 * because the session id and protocol version it yields go into the headers of later messages. The
 * second argument of `callError` tells callers whether the work may have been done, and it also
 * decides whether a retry is advised unless the extras say so.
 */
import { shortened } from '@vellora/records/core/cut-text.ts'
import { isNumber, isRecord, isText, jsonText, parsedJson, recordsIn } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { isRateLimit } from '@vellora/records/making/ai/rate-limit.ts'
import { troubleOf, troubleSentence } from '../session/failure-sentences.ts'
import { secureAddress } from '../session/secure-address.ts'
import type { ToolAccountRecord } from './accounts.ts'
import { callError } from './mcp-errors.ts'
import { eventStreamMessages } from './mcp-messages.ts'
import { failureText, markTurnedAway } from './sign-in-errors.ts'
import type { TokenSource } from './sign-in-renewal.ts'

/**
 * Offered in the handshake, and used for the later headers too when the tool's answer names no
 * version.
 */
const PROTOCOL_VERSION = '2025-06-18'
/** For the answer to be there whole. */
const REQUEST_TIMEOUT_MS = 30_000
/**
 * `close` does not listen to `stop`, so this limit alone bounds it.
 */
const CLOSE_TIMEOUT_MS = 5000
/** The answers of an address at which there is no tool any more. */
const ADDRESS_CLOSED = [404, 410, 451]
const SHOWN_MAX = 300

/** An open session with an outside tool. */
export type McpConnection = {
  readonly callTool: (tool: string, args: Readonly<Record<string, unknown>>) => Promise<unknown>
  /** Never fails, and may be called after any failure. */
  readonly close: () => Promise<void>
}

type Message = {
  readonly method: string
  readonly params?: Readonly<Record<string, unknown>>
  readonly id?: number
}

type Account = Pick<ToolAccountRecord, 'name' | 'mcpUrl'>

/** Opens a session with a tool. Every failure says whether the call may have run, and so may have been charged. */
export async function connectToMcp(
  account: Account,
  access: string | TokenSource,
  stop: AbortSignal = new AbortController().signal,
): Promise<McpConnection> {
  const { name } = account
  const address = secureAddress(account, 'MCP address', account.mcpUrl)
  // A fixed token has nothing to renew it with: `renew` gives `undefined`, so `send` hands back
  // the 401 and `deliver` turns it into an error.
  const tokens =
    typeof access === 'string' ? { current: async () => access, renew: async () => undefined } : access
  let sessionId: string | undefined
  let protocolVersion: string | undefined
  // The token of the latest post, kept so that `close` can sign its request without asking for a
  // token again.
  let lastToken = ''
  // Raised before use: the handshake is 1 and the first tool call 2. Calls that overlap thus have
  // ids of their own.
  let lastId = 0

  // A function, because the values change during the session. The handshake goes out with neither
  // session id nor version, as both are still unset.
  const headers = () => ({
    authorization: `Bearer ${lastToken}`,
    ...(sessionId !== undefined && { 'mcp-session-id': sessionId }),
    ...(protocolVersion !== undefined && { 'mcp-protocol-version': protocolVersion }),
  })

  // Makes one attempt. The token is set and the headers are built with no `await` between, so
  // overlapping posts cannot swap tokens.
  async function post(message: Message, token: string): Promise<Answer> {
    lastToken = token
    // The timer starts anew with each post, so a resend after a 401 has the full 30 seconds again.
    const signal = AbortSignal.any([stop, AbortSignal.timeout(REQUEST_TIMEOUT_MS)])
    try {
      const response = await fetch(address, {
        method: 'POST',
        headers: {
          'content-type': 'application/json',
          accept: 'application/json, text/event-stream',
          ...headers(),
        },
        body: JSON.stringify({
          jsonrpc: '2.0',
          method: message.method,
          params: message.params,
          id: message.id,
        }),
        redirect: 'error',
        signal,
      })
      // Read inside the `try`, so an answer that breaks off halfway counts as no answer.
      const text = await response.text()
      // A failure's text goes to the log and the Post, and a gateway may quote the request in it.
      return { response, text: response.ok ? text : text.replaceAll(token, '[token]') }
    } catch (cause) {
      // The request may have arrived before the connection failed, hence `true`.
      throw callError(
        sentence(
          "Vellora could not reach {name}. Check this computer's internet connection, then try again.",
          {
            name,
          },
        ),
        true,
        { detail: `Vellora got no answer from ${name} to ${message.method}: ${failureText(cause)}`, cause },
      )
    }
  }

  // Builds a handler for `catch`. The message was not sent yet, or was answered with 401, so the
  // call did not run; `retryable` has to be given because it would otherwise follow that `false`.
  function notRenewed(before: string, { method }: Message) {
    return (cause: unknown): never => {
      const detail = `${before} ${method}, and the sign-in could not be renewed: ${failureText(cause)}`
      const form = 'Vellora could not renew its sign-in to {name} just now. Try again in a moment.'
      throw callError(sentence(form, { name }), false, { retryable: true, detail, cause })
    }
  }

  /** Sends a message, once more when the tool refused a token that could be renewed. */
  async function send(message: Message): Promise<Answer> {
    const token = await tokens.current().catch(notRenewed('A new token was needed for', message))
    const answer = await post(message, token)
    if (answer.response.status !== 401) return answer
    const renewed = await tokens.renew(token).catch(notRenewed(`${name} answered 401 to`, message))
    // Without a different token a resend would be pointless, so the first 401 stands. After a
    // resend the second answer is final, even if it is another 401.
    return renewed === undefined || renewed === token ? answer : post(message, renewed)
  }

  /** Sends a message, and fails unless the tool took it. */
  async function deliver(message: Message): Promise<Answer> {
    const answer = await send(message)
    if (!answer.response.ok) throw statusError(name, message.method, answer)
    // The first session id received is kept; a later header does not replace it.
    sessionId ??= answer.response.headers.get('mcp-session-id') ?? undefined
    return answer
  }

  async function request(method: string, params: Readonly<Record<string, unknown>>): Promise<unknown> {
    lastId += 1
    const id = lastId
    return resultOf(name, method, id, await deliver({ method, params, id }))
  }

  const opened = await request('initialize', {
    protocolVersion: PROTOCOL_VERSION,
    capabilities: {},
    clientInfo: { name: 'Vellora', version: '0' },
  })
  protocolVersion =
    isRecord(opened) && isText(opened.protocolVersion) ? opened.protocolVersion : PROTOCOL_VERSION
  // Has no id, and `JSON.stringify` leaves out undefined fields, so it goes as a notification.
  // Just its status is checked, as no result is due.
  await deliver({ method: 'notifications/initialized' })

  return {
    callTool: async (tool, args) =>
      toolAnswer(name, tool, await request('tools/call', { name: tool, arguments: args })),
    async close() {
      if (sessionId === undefined) return
      const signal = AbortSignal.timeout(CLOSE_TIMEOUT_MS)
      // Uses the last token as it is, without renewal. The body is cancelled because nobody reads
      // it, and a failure or timeout is swallowed to keep the promise made on `close`.
      await fetch(address, { method: 'DELETE', headers: headers(), redirect: 'error', signal })
        .then(response => response.body?.cancel())
        .catch(() => {})
    },
  }
}

type Answer = { readonly response: Response; readonly text: string }

/**
 * Sorts by status: 403 means the call did not run and the sign-in was refused, 404 that it did not
 * run and the address is closed, 500 that it may have run. `retryable` is set here from
 * `troubleOf`, so a 500 is not retryable merely because it may have run.
 */
function statusError(name: string, method: string, { response: { status }, text }: Answer): Error {
  if (status === 401 || status === 403) {
    const form = "{name} did not accept Vellora's sign-in. Sign in to {name} again."
    return callError(sentence(form, { name }), false, {
      signInRefused: true,
      detail: `${name} answered ${status} to ${method}`,
    })
  }
  const quoted = text.trim() === '' ? '' : `: ${shortened(text.trim(), SHOWN_MAX)}`
  const error = callError(troubleSentence(name, status), status >= 500 || status === 408, {
    retryable: troubleOf(status) === 'busy',
    detail: `${name} answered ${status} to ${method}${quoted}`,
  })
  return ADDRESS_CLOSED.includes(status) ? markTurnedAway(error) : error
}

/** The result of the one message that answers a request. */
function resultOf(name: string, method: string, id: number, { response, text }: Answer): unknown {
  const isStream = response.headers.get('content-type')?.includes('text/event-stream')
  // A stream gives a list, empty if it held no JSON, so an empty stream fails at the search for
  // the id and not as bad JSON.
  const body = isStream ? eventStreamMessages(text) : parsedJson(text)
  if (body === undefined) {
    const said = shortened(text, SHOWN_MAX)
    throw callError(
      sentence("{name}'s answer to {call} was not JSON: {said}", { name, call: method, said }),
      true,
    )
  }
  // Notices may come before the answer: of a progress message without id and `{id: 2, result}`,
  // request 2 takes the second.
  const answer = recordsIn(Array.isArray(body) ? body : [body]).find(message => message.id === id)
  if (!answer) {
    const form = '{name} ended its answer to {call} without answering it.'
    throw callError(sentence(form, { name, call: method }), true)
  }
  if (isRecord(answer.error)) throw refusalOf(name, method, answer.error)
  return answer.result
}

function refusalOf(name: string, method: string, error: Readonly<Record<string, unknown>>): Error {
  // An error without a text message is quoted whole, as JSON.
  const { code, message } = error
  const said = typeof message === 'string' ? message : jsonText(error)
  const wording = sentence('{name} refused {call}: {said}', { name, call: method, said })
  // The codes of a server's own faults, which may come after its work.
  if (isNumber(code) && (code === -32603 || (code >= -32099 && code <= -32000))) {
    return callError(wording, true)
  }
  if (isRateLimit(said)) return callError(wording, false, { retryable: true })
  return callError(wording, false, method === 'tools/call' ? { refusedByTool: true, said } : {})
}

/** What a tool answered: its structured content, else the JSON in its text. */
function toolAnswer(name: string, tool: string, result: unknown): unknown {
  if (!isRecord(result)) {
    throw callError(sentence("{name}'s answer from {call} was not a result.", { name, call: tool }), true)
  }
  const texts = recordsIn(result.content).flatMap(({ type, text }) =>
    type === 'text' && typeof text === 'string' ? [text] : [],
  )
  // Joined with spaces for people to read. The parse below joins with nothing, so that `{"a":` and
  // `1}` make `{"a":1}` again.
  const said = texts.join(' ').trim()
  if (result.isError === true) {
    const why = said === '' ? asSentence('it did not say why') : shortened(said, SHOWN_MAX)
    // A rate limit is about timing and not about the call itself, so it is not marked as the
    // tool's refusal.
    const extras = isRateLimit(said) ? { retryable: true } : { refusedByTool: true, said }
    throw callError(
      sentence('{name} could not run {call}: {said}', { name, call: tool, said: why }),
      false,
      extras,
    )
  }
  // Tested by presence, so a structured `null` is returned as the answer too.
  if (Object.hasOwn(result, 'structuredContent')) return result.structuredContent
  const answer = parsedJson(texts.join(''))
  if (answer !== undefined) return answer
  throw callError(
    sentence("{name}'s answer from {call} was not JSON: {said}", {
      name,
      call: tool,
      said: shortened(said, SHOWN_MAX),
    }),
    true,
  )
}
