import type { PressedPopUp } from './channels.ts'
import type { PopUp } from './pop-up-keeper.ts'

/** Holds the pop-up pressed last until a window takes it, so that only one window opens what it is about. */
export type PopUpPresses = {
  readonly press: (popUp: PopUp) => void
  readonly take: () => PressedPopUp | null
}

export function createPopUpPresses(told: () => void): PopUpPresses {
  let pressed: PressedPopUp | null = null
  return {
    press({ id, pageId, postId }) {
      pressed = { notificationId: id, pageId, postId }
      told()
    },
    take() {
      const taken = pressed
      pressed = null
      return taken
    },
  }
}
