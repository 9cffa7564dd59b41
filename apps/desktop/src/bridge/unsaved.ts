import { UNSAVED_CHANNELS, type UnsavedQuestion } from '../main/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family } from './frame.ts'

/** Changes the window holds that are not saved. The main process asks before the window may go. */
export const unsavedApi = (host: BridgeHost) => {
  const { answer, onQuestion } = family(host, UNSAVED_CHANNELS, { onQuestion: UNSAVED_CHANNELS.ask })
  let listening = 0

  // A page that asks nobody about unsaved changes never holds a close or a quit up.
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
