import type { Readable, Writable } from 'node:stream'
import { type Fields, fieldsOf, filledText, isText, parsedJson } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../base/worded-error.ts'

export type DevtoolsPipe = {
  /** Without a session the command goes to the browser itself. */
  readonly send: (method: string, params?: Fields, sessionId?: string) => Promise<Fields>
  /** Fails every waiting command with the reason, and refuses those to come. */
  readonly close: (reason: Error) => void
  readonly isOpen: () => boolean
}

type Waiting = { readonly resolve: (result: Fields) => void; readonly reject: (error: Error) => void }

export const BROWSER_CLOSED = 'The browser has been closed.'
const COMMAND_TIMEOUT_MS = 60_000

/** The DevTools protocol over a browser's two pipes: JSON messages, each ended by a zero byte. */
export function devtoolsPipe(
  toBrowser: Writable,
  fromBrowser: Readable,
  onEvent: (method: string, params: Fields) => void,
): DevtoolsPipe {
  const waiting = new Map<unknown, Waiting>()
  let isOpen = true
  let lastId = 0
  let unfinished: Buffer[] = []

  fromBrowser.on('data', (data: Buffer) => {
    let start = 0
    for (let end = data.indexOf(0); end !== -1; end = data.indexOf(0, start)) {
      const text = Buffer.concat([...unfinished, data.subarray(start, end)]).toString()
      unfinished = []
      start = end + 1
      handleMessage(fieldsOf(parsedJson(text)))
    }
    unfinished.push(data.subarray(start))
  })

  function handleMessage({ id, method, params, result, error }: Fields) {
    if (isText(method)) onEvent(method, fieldsOf(params))
    else if (error === undefined) waiting.get(id)?.resolve(fieldsOf(result))
    else {
      const refusal = filledText(fieldsOf(error).message) ?? 'The browser refused a command.'
      waiting.get(id)?.reject(new Error(refusal))
    }
  }

  async function send(method: string, params: Fields = {}, sessionId?: string): Promise<Fields> {
    if (!isOpen) throw new Error(BROWSER_CLOSED)
    const id = ++lastId
    const answer = Promise.withResolvers<Fields>()
    const timer = setTimeout(
      () =>
        answer.reject(new WordedError(sentence('The browser did not answer {method} in 60 s.', { method }))),
      COMMAND_TIMEOUT_MS,
    )
    waiting.set(id, answer)
    toBrowser.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    try {
      return await answer.promise
    } finally {
      clearTimeout(timer)
      waiting.delete(id)
    }
  }

  function close(reason: Error) {
    isOpen = false
    for (const { reject } of waiting.values()) reject(reason)
  }

  return { send, close, isOpen: () => isOpen }
}
