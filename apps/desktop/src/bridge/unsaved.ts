import { UNSAVED_CHANNELS, type UnsavedQuestion } from '../main/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family } from './frame.ts'

/** Unsaved changes in the window. The main process asks about them before the window may close. */
export const unsavedApi = (host: BridgeHost) => {
  const { answer, onQuestion } = family(host, UNSAVED_CHANNELS, { onQuestion: UNSAVED_CHANNELS.ask })
  let listening = 0

  // A page that asks nobody about unsaved changes never delays a close or a quit.
  onQuestion(({ id }) => {
    if (listening === 0) void answer(id, 'nothing').catch(() => {})
  })

  return {
    onAsk: (callback: (question: UnsavedQuestion) => void) => {
      const unsubscribe = onQuestion(callback)
      let isListening = true
      listening++
      return () => {
        if (!isListening) return
        isListening = false
        listening--
        unsubscribe()
      }
    },
    answer,
  }
}
