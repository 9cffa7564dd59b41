import type { ApplicationCalls } from '../../runtime/runtime.ts'

/** Tests and developers run with a window that nobody sees or hears. */
export const QUIET_WINDOW_SWITCH = 'vellora-quiet-window'

export function staysUnseen({ isPackaged, hasSwitch }: ApplicationCalls): boolean {
  return !isPackaged && hasSwitch(QUIET_WINDOW_SWITCH)
}
