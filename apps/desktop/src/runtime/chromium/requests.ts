/*
 * Keeps one answer for each channel in a map. Handling a channel again replaces its earlier
 * answer, and asking on a channel that has none rejects.
 */
import type { RequestCalls, Sender } from '../runtime.ts'

export type Requests = RequestCalls & {
  readonly answer: (sender: Sender, channel: string, args: readonly unknown[]) => Promise<unknown>
}

export function createRequests(): Requests {
  const answers = new Map<string, Parameters<RequestCalls['handle']>[1]>()
  return {
    handle: (channel, answer) => answers.set(channel, answer),
    async answer(sender, channel, args) {
      const answer = answers.get(channel)
      if (!answer) throw new Error(`Nothing answers ${channel}.`)
      return answer(sender, ...args)
    },
  }
}
