import {
  type Call,
  type CallsOf,
  type ChannelTable,
  callsOf,
  type Push,
} from '@vellora/records/window/window-call.ts'
import type { Remove } from '../base/listeners.ts'
import type { BridgeHost } from '../runtime/runtime.ts'

type Operation<Channel> =
  Channel extends Call<infer Args, infer Answer> ? (...args: Args) => Promise<Answer> : never

type Listener<Channel> =
  Channel extends Push<infer Message> ? (callback: (message: Message) => void) => Remove : never

type Family<Table, Pushes> = { readonly [Verb in keyof CallsOf<Table>]: Operation<CallsOf<Table>[Verb]> } & {
  readonly [Name in keyof Pushes]: Listener<Pushes[Name]>
}

/** An operation for each call of a table, and a listener for each of `pushes`, under the name given there. */
export function family<
  Table extends ChannelTable,
  Pushes extends Record<string, Push<unknown>> = Record<never, never>,
>(host: BridgeHost, table: Table, pushes?: Pushes): Family<Table, Pushes> {
  return Object.fromEntries([
    ...callsOf(table).map(([verb, channel]) => [verb, (...args: unknown[]) => host.invoke(channel, ...args)]),
    ...Object.entries(pushes ?? {}).map(([name, channel]) => [name, listener(host, channel)]),
  ])
}

/** Subscribes to a push. Its message is trusted to have the table's type: the main process is typed from the same table. */
export function listener<Message>(host: BridgeHost, channel: Push<Message>) {
  return (callback: (message: Message) => void): Remove =>
    host.listen(channel, message => callback(message as Message))
}

/** Subscribes to a push whose callback gets no argument. */
export function signal(host: BridgeHost, channel: Push<unknown>) {
  return (callback: () => void): Remove => host.listen(channel, () => callback())
}
