import { join } from 'node:path'
import { BUILD_FULL_FOLDER } from '@vellora/records/builds/build-folder.ts'
import type { BuildEvent } from '@vellora/records/builds/build-wait.ts'
import { COST_TOOLS, type CostTool } from '@vellora/records/costs/cost-tools.ts'
import { hasOpenOrder } from '@vellora/records/making/step-orders.ts'
import type { Remove } from '../base/listeners.ts'
import { readJournal } from '../runner/journal-file.ts'

/** The Member's sign-ins to the paid tools, on this Computer. */
export type ToolSignIns = {
  readonly signedIn: (tool: CostTool) => Promise<boolean>
  readonly onChange: (listener: () => void) => Remove
}

/**
 * Waits for the sign-in to every tool that a run ordered from and has yet to collect from. Without it the winner would
 * be made in full with free tools, and what was paid for would be lost.
 */
export async function waitToCollect(
  folder: string,
  { signedIn, onChange }: ToolSignIns,
  signal: AbortSignal,
  tell: (event: BuildEvent) => void,
): Promise<void> {
  const journal = await readJournal(join(folder, BUILD_FULL_FOLDER)).catch(() => undefined)
  const owing = COST_TOOLS.filter(tool => journal && hasOpenOrder(journal, tool))
  while (!signal.aborted) {
    const { promise: changed, resolve } = Promise.withResolvers<void>()
    const goOn = () => resolve()
    const unfollow = onChange(goOn)
    signal.addEventListener('abort', goOn)
    const areIn = await Promise.all(owing.map(tool => signedIn(tool).catch(() => false)))
    const tool = owing[areIn.indexOf(false)]
    if (tool) {
      tell({ kind: 'waiting', why: 'signed_out', tool })
      await changed
    }
    unfollow()
    signal.removeEventListener('abort', goOn)
    if (!tool) break
  }
  tell({ kind: 'carrying_on' })
}
