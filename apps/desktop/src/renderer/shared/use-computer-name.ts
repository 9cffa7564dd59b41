import { usePushed } from '../kit/state/use-pushed.ts'

/** This Computer's name at the online service; empty until it is known. */
export function useComputerName(): string {
  const { state: read, onChange } = window.vellora.session
  const session = usePushed({ read, onChange })
  return session?.phase === 'signed_in' ? session.computer.name : ''
}
