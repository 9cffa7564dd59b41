import type { WindowCallAnswer } from '@vellora/records/core/window-call.ts'
import {
  MAC_ACCESS_CHANNELS,
  type SystemSettingsPane,
  UNSAVED_CHANNELS,
  type UnsavedAnswer,
  type UnsavedQuestion,
} from '../main/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { listener, operation } from './frame.ts'

/** Changes the window holds that are not saved. The main process asks before the window may go. */
export const unsavedApi = (host: BridgeHost) => {
  const onQuestion = listener<UnsavedQuestion>(host, UNSAVED_CHANNELS.ask)
  const answer = operation<[id: number, answer: UnsavedAnswer], void>(host, UNSAVED_CHANNELS.answer)
  let listening = 0

  // A page that asks nobody about unsaved changes never holds a close or a quit up.
  onQuestion(({ id }) => {
    if (listening === 0) void answer(id, 'nothing').catch(() => {})
  })

  return {
    onAsk: (callback: (question: UnsavedQuestion) => void) => {
      const stopHearing = onQuestion(callback)
      let heard = true
      listening++
      return () => {
        if (!heard) return
        heard = false
        listening--
        stopHearing()
      }
    },
    answer,
  }
}

/** What Settings and the Library need on macOS only. */
export const macAccessApi = (host: BridgeHost) => ({
  loginItemNeedsApproval: operation<[], WindowCallAnswer<boolean>>(
    host,
    MAC_ACCESS_CHANNELS.loginItemNeedsApproval,
  ),
  openSystemSettings: operation<[pane: SystemSettingsPane], WindowCallAnswer<null>>(
    host,
    MAC_ACCESS_CHANNELS.openSystemSettings,
  ),
})
