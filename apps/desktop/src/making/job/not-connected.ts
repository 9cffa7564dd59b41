import { COST_TOOLS, type CostTool } from '@vellora/records/costs/cost-tools.ts'
import type { SecretStore } from '../../session/chunked-credential-store.ts'
import { loadHeygenKey } from '../../tool-accounts/heygen-key.ts'
import { isConnected } from '../../tool-accounts/sign-in.ts'

/** The paid tools that have no sign-in here at all. One that has ended still counts: its step pauses for it. */
export async function toolsNotConnected(
  store: Pick<SecretStore, 'get'>,
  log: (line: string) => void,
): Promise<readonly CostTool[]> {
  const missing: CostTool[] = []
  for (const id of COST_TOOLS) {
    try {
      if (!(await isToolConnected(id, store))) missing.push(id)
    } catch {
      log(
        `The sign-in to ${id} could not be read from the vault, so Vellora cannot tell whether it is connected.`,
      )
    }
  }
  return missing
}

export async function isToolConnected(id: CostTool, store: Pick<SecretStore, 'get'>): Promise<boolean> {
  return Boolean(await (id === 'heygen' ? loadHeygenKey(store) : isConnected({ id }, store)))
}
