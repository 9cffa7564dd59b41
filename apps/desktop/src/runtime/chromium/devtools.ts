import type { Readable, Writable } from 'node:stream'
import { createListeners, type Remove } from '../../base/listeners.ts'
import type { Commands, Events } from './protocol.ts'

/** The browser itself, or one page of it. */
export type DevToolsSession = {
  readonly ask: <Name extends keyof Commands>(
    name: Name,
    params: Commands[Name]['params'],
  ) => Promise<Commands[Name]['answer']>
  /** Fire and forget, for commands that may fail because the page or the browser is closing. */
  readonly send: <Name extends keyof Commands>(name: Name, params: Commands[Name]['params']) => void
  readonly on: <Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void) => Remove
}

export type DevTools = DevToolsSession & {
  readonly session: (sessionId: string) => DevToolsSession
  /** The pipe broke: the browser has ended, or will now. */
  readonly onEnd: (listener: () => void) => Remove
}

/** Typed `never` because only the method's name decides the payload's type. Payloads are not validated. */
type Message = {
  readonly id?: number
  readonly method?: string
  readonly sessionId?: string
  readonly params: never
  readonly result: never
  readonly error?: { readonly message: string }
}
type PendingCommand = {
  readonly name: string
  readonly resolve: (result: never) => void
  readonly reject: (error: Error) => void
}
type ListenersByEvent = Map<string, Set<(event: never) => void>>

const BROWSER = ''

/** Speaks to a browser over the pipe that it was started with. */
export function openDevTools(toBrowser: Writable, fromBrowser: Readable): DevTools {
  const pending = new Map<number, PendingCommand>()
  const sessions = new Map<string, ListenersByEvent>()
  const end = createListeners()
  let isOpen = true
  let lastId = 0

  function session(sessionId: string): DevToolsSession {
    const byEvent: ListenersByEvent = new Map()
    sessions.set(sessionId, byEvent)
    const ask: DevToolsSession['ask'] = (name, params) =>
      new Promise((resolve, reject) => {
        if (!isOpen) throw hasEnded(name)
        lastId += 1
        pending.set(lastId, { name, resolve, reject })
        const address = sessionId === BROWSER ? {} : { sessionId }
        toBrowser.write(`${JSON.stringify({ id: lastId, method: name, params, ...address })}\0`)
      })
    return {
      ask,
      send: (name, params) => void ask(name, params).catch(() => {}),
      on(name, listener) {
        const listeners = byEvent.get(name) ?? new Set()
        byEvent.set(name, listeners)
        listeners.add(listener)
        return () => listeners.delete(listener)
      },
    }
  }

  function dispatch({ id, method, sessionId, params, result, error }: Message) {
    if (method) {
      for (const listener of [...(sessions.get(sessionId ?? BROWSER)?.get(method) ?? [])]) listener(params)
    } else if (id !== undefined) {
      const waiting = pending.get(id)
      pending.delete(id)
      if (error) waiting?.reject(new Error(`${waiting.name}: ${error.message}`))
      else waiting?.resolve(result)
    }
  }

  function close() {
    if (!isOpen) return
    isOpen = false
    for (const { name, reject } of pending.values()) reject(hasEnded(name))
    end.emit()
  }

  const browser = session(BROWSER)
  browser.on('Target.detachedFromTarget', ({ sessionId }) => sessions.delete(sessionId))
  readMessages(fromBrowser, text => {
    try {
      dispatch(JSON.parse(text))
    } catch (error) {
      // A listener that throws must not lose the other messages of this chunk.
      console.error(error)
    }
  })
  fromBrowser.on('close', close).on('error', close)
  toBrowser.on('error', close)
  return { ...browser, session, onEnd: end.add }
}

function hasEnded(name: string): Error {
  return new Error(`${name}: the browser has ended.`)
}

/** Each message ends in a zero byte and may come in pieces, which are joined before they are decoded. */
function readMessages(stream: Readable, onMessage: (text: string) => void) {
  let pieces: Buffer[] = []
  stream.on('data', (data: Buffer) => {
    let start = 0
    for (let end = data.indexOf(0); end !== -1; end = data.indexOf(0, start)) {
      pieces.push(data.subarray(start, end))
      onMessage(Buffer.concat(pieces).toString('utf8'))
      pieces = []
      start = end + 1
    }
    if (start < data.length) pieces.push(data.subarray(start))
  })
}
