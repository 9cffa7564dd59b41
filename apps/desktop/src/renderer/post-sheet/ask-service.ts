import { t } from '@vellora/records/core/words.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { answered } from '../kit/state/reader.ts'

/** A call that throws is answered as a failure. */
export function askService<Value>(
  call: () => Promise<WindowCallAnswer<Value>>,
): Promise<WindowCallAnswer<Value>> {
  return answered(call, value => t('Vellora could not ask the online service: {problem}', { problem: value }))
}
