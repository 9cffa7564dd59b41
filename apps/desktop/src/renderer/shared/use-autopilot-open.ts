import { useRead } from '../kit/state/use-read.ts'

/** Autopilot is named only once the online service says that it is open. */
export function useAutopilotOpen(): boolean {
  const read = useRead(() => window.vellora.autopilot.isOpen(), 'autopilot-open', {
    refreshOnFocus: true,
    remember: 'autopilot-open',
  })
  return read.phase === 'ready' && read.value
}
