import {
  type Call,
  type CallsOf,
  type ChannelTable,
  callsOf,
  type WindowCall,
} from '@vellora/records/window/window-call.ts'

/** Its arguments are `unknown` whatever the table says: the window is not trusted. */
export type WindowHandler<Answer = unknown> = (...args: readonly unknown[]) => Answer | Promise<Answer>

/** Handlers by the channels they answer. */
export type WindowHandlers = ReadonlyMap<string, WindowHandler>

export type HandlerOf<Channel> =
  Channel extends Call<readonly unknown[], infer Answer> ? WindowHandler<Answer> : never

/** Pairs each call of a table with its handler. A missing handler or a wrong answer does not compile. */
export function handlersOf<Table extends ChannelTable>(
  table: Table,
  handlers: NoInfer<{ readonly [Verb in keyof CallsOf<Table>]: HandlerOf<CallsOf<Table>[Verb]> }>,
): WindowHandlers {
  return new Map(callsOf(table).map(([verb, channel]) => [channel, Reflect.get(handlers, verb)]))
}

/** Calls handlers directly: no sender to check, and refusals stay in English. */
export function callerOf(handlers: WindowHandlers): WindowCall {
  return async <Answer>(channel: Call<readonly unknown[], Answer>, ...args: readonly unknown[]) => {
    const handler = handlers.get(channel)
    if (!handler) throw new Error(`Nothing answers ${channel} in this build of Vellora.`)
    // `handlersOf` has checked the handler against this channel's signature.
    return (await handler(...args)) as Answer
  }
}
