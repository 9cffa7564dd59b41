/*
 * Runs the paid tool as a child process and steers it by messages. The start waits for the first
 * message, which must carry the address, before it returns the controls. Faults and absences are
 * sent without waiting for an answer.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import type { Fault, Order, Sale, Told } from './paid-tool.ts'

/** A paid tool of this computer, with everybody's money in its own process. */
export type PaidToolStandIn = {
  readonly address: string
  /** The next call of this name goes wrong. */
  readonly fail: (call: string, fault: Fault) => void
  readonly goAway: (ms: number) => void
  readonly sales: () => Promise<readonly Sale[]>
  readonly stop: () => Promise<void>
}

export async function startPaidTool(): Promise<PaidToolStandIn> {
  const tool = fork(join(import.meta.dirname, 'paid-tool.ts'), {
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  })
  const order = (what: Order) => void tool.send(what)
  // Takes whatever message comes next, since messages carry no number to match them with a
  // question. Ask for sales one call at a time.
  const told = async (): Promise<Told> => {
    const [message] = await once(tool, 'message')
    return message
  }
  const ready = await told()
  if (!('address' in ready)) throw new Error('The paid tool did not say where it is.')

  return {
    address: ready.address,
    fail: (call, fault) => order({ do: 'fail', call, fault }),
    goAway: ms => order({ do: 'go away', ms }),
    async sales() {
      order({ do: 'tell sales' })
      const answer = await told()
      return 'sales' in answer ? answer.sales : []
    },
    // Closing the channel sends no signal; this then waits until the child has ended by itself.
    async stop() {
      tool.disconnect()
      await once(tool, 'exit')
    },
  }
}
