import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import { putLoginItemIntoEffect } from '../shell/login-item.ts'

/** Returns a function that applies this Computer's settings: all at the first call, then only what changed. */
export function settingsIntoEffect(
  runtime: Pick<DesktopRuntime, 'application' | 'login' | 'paths' | 'theme'>,
  warn: (line: string) => void,
) {
  return async ({ look, startWithWindows }: ComputerSettings, before?: ComputerSettings): Promise<void> => {
    runtime.theme.set(look)
    if (startWithWindows === before?.startWithWindows) return
    await putLoginItemIntoEffect(runtime, { startWithWindows, justChosen: before !== undefined }, warn)
  }
}
