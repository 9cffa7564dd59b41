import type { BridgeHost, Remove } from '../runtime/runtime.ts'

/**
 * One operation of a family: it sends its arguments as they are and gives the handler's answer.
 * `Answer` is what the handler's own module promises; nothing is tested on the way.
 */
export function operation<Args extends readonly unknown[], Answer>(host: BridgeHost, channel: string) {
  return (...args: Args) => host.invoke(channel, ...args) as Promise<Answer>
}

/** Hears what the main process pushes on a channel, for as long as the callback is not removed. */
export function listener<Message>(host: BridgeHost, channel: string) {
  return (callback: (message: Message) => void): Remove =>
    host.listen(channel, message => callback(message as Message))
}
