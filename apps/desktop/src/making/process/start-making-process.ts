import { fileURLToPath } from 'node:url'
import type { ProcessCalls, UtilityProcess } from '../../runtime/runtime.ts'

const ENTRY = fileURLToPath(new URL('worker-entry.js', import.meta.url))

export function startMakingProcess(processes: Pick<ProcessCalls, 'startUtility'>): UtilityProcess {
  return processes.startUtility(ENTRY, 'Vellora making')
}
